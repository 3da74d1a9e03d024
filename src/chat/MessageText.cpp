#include "MessageText.h"

#include "base/ChatText.h"

#include <QCursor>
#include <QPainter>
#include <QQuickWindow>
#include <QSGImageNode>
#include <QTextBoundaryFinder>

#include <cmath>

static constexpr double emojiScale = 1.28;
static constexpr double loneEmojiScale = 2;
static constexpr QChar isolate(0x2068), endOfIsolate(0x2069), chipMargin(0x202F);

// Teal, as for names everywhere in the chat
static constexpr QRgb chipColor = 0xFF009688;
static constexpr QRgb ownNameColor = 0xFF4DB6AC;

MessageText::MessageText(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    setAcceptHoverEvents(true);
    setAcceptedMouseButtons(Qt::LeftButton);
    connect(this, &MessageText::changed, this, &QQuickItem::polish);
}

void MessageText::componentComplete()
{
    QQuickItem::componentComplete();
    layOut(); // a list needs the row's height immediately
}

void MessageText::updatePolish()
{
    layOut();
}

// Each line runs from right to left. Marks around each sentence keep it in the direction of its first letter; otherwise
// the full stop of an English sentence would stand before it. Names have marks of their own, and links are ordered with
// the foreign words around them.
void MessageText::readRuns()
{
    QString text = isolate;
    QList<QTextLayout::FormatRange> formats;
    m_spans.clear();
    const auto add = [&](const MessageRun &run, const QString &drawn, const QTextCharFormat &format) {
        const int start = int(text.size());
        text += drawn;
        formats << QTextLayout::FormatRange{start, int(drawn.size()), format};
        // The marks aren't part of the span: at the end of a line they lie at its other side.
        const Span span{run, start + drawn.startsWith(isolate), int(text.size()) - drawn.endsWith(endOfIsolate)};
        if (run.kind != MessageRun::Letters && run.kind != MessageRun::Emoji)
            m_spans << span;
    };
    static const QString newLine = QString(endOfIsolate) + QChar(QChar::LineSeparator) + isolate;
    QTextCharFormat letters, emoji, link, name, ownName;
    letters.setForeground(m_color);
    emoji.setFont(m_font);
    emoji.setProperty(QTextFormat::FontPixelSize, m_font.pixelSize() * emojiScale);
    link.setForeground(m_linkColor);
    link.setFontUnderline(true);
    name.setFontWeight(QFont::Bold);
    name.setForeground(QColor::fromRgba(chipColor));
    ownName = name;
    ownName.setForeground(QColor::fromRgba(ownNameColor));

    if (m_largeEmoji && isSingleEmoji(m_text)) {
        emoji.setProperty(QTextFormat::FontPixelSize, m_font.pixelSize() * loneEmojiScale);
        add({MessageRun::Emoji, m_text.trimmed()}, m_text.trimmed(), emoji);
    } else {
        for (const MessageRun &run : buildMessageText(m_text, {m_ownName, m_knownNames, m_clickableLinks})) {
            if (run.kind == MessageRun::Letters || run.kind == MessageRun::Emoji) {
                add(run, QString(run.text).replace("\n", newLine), run.kind == MessageRun::Emoji ? emoji : letters);
            } else if (run.kind == MessageRun::Link) {
                add(run, isolate + run.text + endOfIsolate, link);
            } else {
                add(run, isolate + QString(chipMargin) + run.text + chipMargin + endOfIsolate,
                    run.kind == MessageRun::OwnName ? ownName : name);
            }
        }
    }
    m_layout.setText(text + endOfIsolate);
    m_layout.setFormats(formats);
}

// Lays out the text and returns its number of lines.
int MessageText::breakLines()
{
    double top = 0;
    m_layout.beginLayout();
    for (QTextLine line = m_layout.createLine(); line.isValid(); line = m_layout.createLine()) {
        line.setLineWidth(m_maximumWidth);
        line.setPosition({0, top});
        top += std::ceil(line.height());
    }
    m_layout.endLayout();
    return m_layout.lineCount();
}

void MessageText::layOut()
{
    if (!isComponentComplete() || m_maximumWidth <= 0)
        return;
    QTextOption option(Qt::AlignRight);
    option.setTextDirection(Qt::RightToLeft);
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    m_layout.setTextOption(option);
    m_layout.setFont(m_font);
    m_layout.setCacheEnabled(true);
    readRuns();

    if (breakLines() > m_maximumLines && m_maximumLines > 0) {
        const QTextLine last = m_layout.lineAt(m_maximumLines - 1);
        QString text = m_layout.text().left(last.textStart() + last.textLength());
        const QList<QTextLayout::FormatRange> formats = m_layout.formats();
        do {
            QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
            letters.toEnd();
            text.truncate(std::max<qsizetype>(letters.toPreviousBoundary(), 0));
            while (text.endsWith(endOfIsolate) || text.endsWith(QChar::LineSeparator))
                text.chop(1); // the ellipsis must stand inside the sentence's marks
            m_layout.setText(text + u'…');
            m_layout.setFormats(formats);
        } while (breakLines() > m_maximumLines && !text.isEmpty());
        m_spans.removeIf([&](const Span &span) { return span.start >= text.size(); });
    }

    double width = 0;
    for (int i = 0; i < m_layout.lineCount(); ++i)
        width = std::max(width, m_layout.lineAt(i).naturalTextWidth());
    width = std::min(std::ceil(width), m_maximumWidth);
    // The lines were aligned at the right end of the greatest width. They are moved to the width that is really needed.
    for (int i = 0; i < m_layout.lineCount(); ++i) {
        QTextLine line = m_layout.lineAt(i);
        const double shorter = m_alignment == Qt::AlignHCenter ? width - line.naturalTextWidth() : 0;
        line.setPosition({width - shorter / 2 - m_maximumWidth, line.y()});
    }
    setImplicitSize(width, m_layout.lineCount() ? m_layout.boundingRect().height() : 0);
    update();
}

QRectF MessageText::boxOf(const Span &span, const QTextLine &line) const
{
    const int start = std::max(span.start, line.textStart());
    const int end = std::min(span.end, line.textStart() + line.textLength());
    QRectF box;
    if (start < end) {
        for (const QGlyphRun &glyphs : line.glyphRuns(start, end - start))
            box |= glyphs.boundingRect();
    }
    return box.isEmpty() ? box : QRectF(box.x(), line.y(), box.width(), line.height());
}

void MessageText::itemChange(ItemChange change, const ItemChangeData &value)
{
    if (change == ItemDevicePixelRatioHasChanged)
        update();
    QQuickItem::itemChange(change, value);
}

// On a screen at 125 or 150 %, texts begin between two of its pixels. Each pixel of this picture is shown as one of the
// screen's nevertheless: smoothed between them, letters would be pale and blurred.
QSGNode *MessageText::updatePaintNode(QSGNode *node, UpdatePaintNodeData *)
{
    if (size().isEmpty()) {
        delete node;
        return nullptr;
    }
    const double ratio = window()->effectiveDevicePixelRatio();
    const double margin = std::ceil(m_font.pixelSize() / 4.); // Arabic marks are higher than the line
    const QSize pixels(std::ceil((width() + 2 * margin) * ratio), std::ceil((height() + 2 * margin) * ratio));
    QImage picture(pixels, QImage::Format_ARGB32_Premultiplied);
    picture.setDevicePixelRatio(ratio);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(margin, margin);
    paint(&painter);
    painter.end();

    auto *shown = static_cast<QSGImageNode *>(node);
    if (!shown) {
        shown = window()->createImageNode();
        shown->setOwnsTexture(true);
        shown->setFiltering(QSGTexture::Nearest);
    }
    shown->setTexture(window()->createTextureFromImage(picture, QQuickWindow::TextureHasAlphaChannel));
    shown->setSourceRect({{}, QSizeF(pixels)});
    // Just beside the middle between two pixels, where chance would decide for each which one is nearer.
    const double begin = 1 / 16. / ratio - margin;
    shown->setRect({{begin, begin}, QSizeF(pixels) / ratio});
    return shown;
}

void MessageText::paint(QPainter *painter) const
{
    painter->setPen(Qt::NoPen);
    for (const Span &span : m_spans) {
        if (span.run.kind == MessageRun::Link)
            continue;
        QColor fill = QColor::fromRgba(chipColor);
        fill.setAlphaF(span.run.kind == MessageRun::OwnName ? 0.25f : 0.12f);
        painter->setBrush(fill);
        for (int i = 0; i < m_layout.lineCount(); ++i)
            painter->drawRoundedRect(boxOf(span, m_layout.lineAt(i)).adjusted(0, 1, 0, -1), 4, 4);
    }
    painter->setPen(m_color);
    m_layout.draw(painter, {});
}

QString MessageText::linkAt(const QPointF &point) const
{
    for (const Span &span : m_spans) {
        for (int i = 0; span.run.kind == MessageRun::Link && i < m_layout.lineCount(); ++i) {
            if (boxOf(span, m_layout.lineAt(i)).contains(point))
                return span.run.text;
        }
    }
    return {};
}

void MessageText::hoverMoveEvent(QHoverEvent *event)
{
    if (linkAt(event->position()).isEmpty())
        unsetCursor();
    else
        setCursor(Qt::PointingHandCursor);
    event->ignore();
}

// Clicks beside a link are left to the row below.
void MessageText::mousePressEvent(QMouseEvent *event)
{
    m_pressedLink = linkAt(event->position());
    event->setAccepted(!m_pressedLink.isEmpty());
}

void MessageText::mouseReleaseEvent(QMouseEvent *event)
{
    if (!m_pressedLink.isEmpty() && linkAt(event->position()) == m_pressedLink)
        Q_EMIT linkActivated(m_pressedLink);
}
