/*
 * Loads one picture in the size that the item needs and paints it, fitted or cut to the item. A
 * new source goes through choose() and clear(), which drop the old picture and lead by way of
 * changed() to a polish; a new size or window asks for a polish too. updatePolish() compares the
 * wish with m_shown and, when they differ, takes the image at hand or loads it, then lets move()
 * play it if wanted. show() keeps the image for updatePaintNode(), which gives its texture to the
 * node.
 */
#include "Picture.h"

#include "MovingPictures.h"
#include "Sight.h"

#include <QQuickWindow>
#include <QSGImageNode>

namespace {

using Texture = std::shared_ptr<QSGTexture>;

// One texture for all items of a window that show the same image, so that equal pictures are drawn together. Called
// only while the interface's thread waits for the one that draws.
Texture sharedTexture(QQuickWindow &window, const QImage &image)
{
    // Holds weak references: the nodes keep a texture alive, and it goes with the last of them.
    static QHash<std::pair<QQuickWindow *, qint64>, std::weak_ptr<QSGTexture>> textures;
    const std::pair key(&window, image.cacheKey());
    if (const Texture texture = textures.value(key).lock())
        return texture;
    textures.removeIf([](const auto &entry) { return entry.value().expired(); });
    const Texture texture(window.createTextureFromImage(image, QQuickWindow::TextureCanUseAtlas));
    textures.insert(key, texture);
    return texture;
}

struct PictureNode : QSGNode {
    explicit PictureNode(QQuickWindow &window) : image(window.createImageNode())
    {
        image->setFiltering(QSGTexture::Linear);
        appendChildNode(image);
    }

    void show(QQuickWindow &window, const QImage &shown)
    {
        // Keeps the old texture until the node has the new one.
        const Texture before = std::exchange(texture, sharedTexture(window, shown));
        image->setTexture(texture.get());
    }

    QSGImageNode *const image; // deleted with its parent
    Texture texture;
};

} // namespace

Picture::Picture(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    // Properties without a setter emit changed() too, and so reach updatePolish(). Several changes
    // before a frame make one polish.
    connect(this, &Picture::changed, this, &QQuickItem::polish);
}

void Picture::choose(QString &source, const QString &value)
{
    if (source == value)
        return;
    source = value;
    clear();
}

void Picture::retry()
{
    Pictures::present().drop(m_address);
    // Also takes the status off Failed and empties m_shown, either of which could make
    // updatePolish() return early.
    clear();
}

QSize Picture::decodeSize(const QSizeF &size, double pixelRatio, int largest)
{
    constexpr double smallest = 48;
    const QSizeF pixels = size * pixelRatio;
    const double longest = std::max(pixels.width(), pixels.height());
    if (longest <= 0)
        return {};
    // At a ratio of 1, an item of 20 x 10 is decoded at 48 x 24, and one of 4000 x 1000 at 2048 x
    // 512 if 2048 is the largest. That must not be below 48, as std::clamp needs its bounds in
    // order. A side that rounds to 0 becomes 1.
    return (pixels * (std::clamp(longest, smallest, double(largest)) / longest)).toSize().expandedTo({1, 1});
}

// The old picture disappears at once: rows of lists are reused, and would show somebody else's for a moment.
void Picture::clear()
{
    // Ended first, so that a late answer can't bring the old picture back.
    m_loading.end();
    m_shown.clear();
    show({});
    setStatus(m_address.isEmpty() && m_asset.isEmpty() && m_emoji.isEmpty() ? Empty : Loading);
    Q_EMIT changed();
}

void Picture::componentComplete()
{
    QQuickItem::componentComplete();
    polish();
}

void Picture::geometryChange(const QRectF &now, const QRectF &before)
{
    QQuickItem::geometryChange(now, before);
    if (now.size() != before.size())
        polish();
}

void Picture::itemChange(ItemChange change, const ItemChangeData &data)
{
    if (change == ItemSceneChange && !data.window) {
        m_loading.end(); // an item without a window loads nothing; some are left over when the program ends
        // Forgotten, so that the polish on return to a window asks for the picture again.
        m_shown.clear();
    }
    if (change == ItemDevicePixelRatioHasChanged || change == ItemSceneChange)
        polish();
    QQuickItem::itemChange(change, data);
}

PictureWish Picture::wish() const
{
    const double ratio = window() ? window()->effectiveDevicePixelRatio() : 1;
    const QSize pixels = m_emoji.isEmpty() ? decodeSize(size(), ratio, m_largest) : (size() * ratio).toSize();
    // The radius is scaled from the item's units to the decoded pixels: 8 on an item 100 wide,
    // decoded at 200, becomes 16.
    return {
        .address = m_address,
        .asset = m_asset,
        .emoji = m_emoji,
        .size = pixels,
        .cover = m_cover,
        .radius = width() > 0 ? m_radius * pixels.width() / width() : 0,
        .moves = m_moves && m_emoji.isEmpty(),
    };
}

void Picture::updatePolish()
{
    if (m_status == Empty || m_status == Failed || size().isEmpty())
        return;
    const PictureWish wanted = wish();
    if (wanted.key() == m_shown)
        return;
    // Set before the load ends, so that polishes in the meantime don't start it over.
    m_shown = wanted.key();
    Pictures &pictures = Pictures::present();
    if (const QImage image = pictures.atHand(wanted); !image.isNull()) {
        m_loading.end();
        show(image);
        setStatus(Ready);
        if (m_moves)
            m_loading.run(move(wanted));
        return;
    }
    m_loading.restart([this, &pictures, wanted]() -> Task<> {
        const QImage image = co_await pictures.load(wanted, m_retries);
        if (!image.isNull())
            show(image);
        // After a resize, a failed load leaves the former image in place, while the status becomes
        // Failed, which holds until clear().
        setStatus(image.isNull() ? Failed : Ready);
        if (m_moves && m_status == Ready)
            co_await move(wanted);
    });
}

Task<> Picture::move(PictureWish wish)
{
    MovingPictures &pictures = Pictures::present().moving();
    if (pictures.isStill(wish))
        co_return;
    const std::shared_ptr<MovingPicture> moving = co_await pictures.open(wish);
    if (moving && moving->moves())
        reportNewMovement();
    while (moving && moving->moves()) {
        show(moving->present());
        co_await seen(this);
        const QImage frame = co_await moving->next();
        // The frame only tells whether to go on; what is shown comes from present() at the head of
        // the loop.
        if (frame.isNull())
            co_return;
    }
}

void Picture::show(const QImage &image)
{
    m_image = image;
    m_imageChanged = true;
    update();
}

void Picture::setStatus(Status status)
{
    if (m_status == status)
        return;
    m_status = status;
    Q_EMIT statusChanged();
}

QSGNode *Picture::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    if (m_image.isNull() || size().isEmpty()) {
        delete old;
        return nullptr;
    }
    auto *node = static_cast<PictureNode *>(old);
    if (!node) {
        node = new PictureNode(*window());
        // A fresh node has no texture yet, even when the image is an old one.
        m_imageChanged = true;
    }
    if (m_imageChanged) {
        node->show(*window(), m_image);
        m_imageChanged = false;
    }
    // While a resized item waits for the picture in its new size, the old one keeps its proportions.
    const QSizeF fitted =
        QSizeF(m_image.size()).scaled(size(), m_cover ? Qt::KeepAspectRatioByExpanding : Qt::KeepAspectRatio);
    const QRectF place(QPointF(width() - fitted.width(), height() - fitted.height()) / 2, fitted);
    // With `cover`, an image of 400 x 200 in an item of 100 x 100 is fitted to 200 x 100 and
    // placed at x = -50. The item shows the 100 x 100 in the middle, which at a scale of 2 is the
    // image's part from x = 100, 200 x 200 large.
    const QRectF seen = place & boundingRect();
    const double scale = m_image.width() / fitted.width();
    node->image->setRect(seen);
    node->image->setSourceRect(QRectF((seen.topLeft() - place.topLeft()) * scale, seen.size() * scale));
    return node;
}
