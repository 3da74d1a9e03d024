// Shows one picture from the web, one of the program's own, or an emoji.
#pragma once

#include "Pictures.h"

#include <QQuickItem>

class Picture : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString address READ address WRITE setAddress NOTIFY changed) // http or https
    Q_PROPERTY(QString asset READ asset WRITE setAsset NOTIFY changed)       // or a name below assets/
    Q_PROPERTY(QString emoji READ emoji WRITE setEmoji NOTIFY changed)       // or an emoji
    Q_PROPERTY(bool moves MEMBER m_moves NOTIFY changed) // plays Lottie, GIF and WebP while it can be seen
    // Fills the item and cuts what is too long; else the whole picture lies within.
    Q_PROPERTY(bool cover MEMBER m_cover NOTIFY changed)
    Q_PROPERTY(double radius MEMBER m_radius NOTIFY changed)
    Q_PROPERTY(int retries MEMBER m_retries NOTIFY changed) // of a failed load, each after a longer wait
    Q_PROPERTY(int largest MEMBER m_largest NOTIFY changed) // its longest side in memory, in pixels
    Q_PROPERTY(Status status READ status NOTIFY statusChanged)
    Q_PROPERTY(QSizeF paintedSize READ paintedSize NOTIFY statusChanged) // with `cover` off the item may be larger

public:
    enum Status { Empty, Loading, Ready, Failed };
    Q_ENUM(Status)

    explicit Picture(QQuickItem *parent = nullptr);

    QString address() const { return m_address; }
    void setAddress(const QString &address) { choose(m_address, address); }
    QString asset() const { return m_asset; }
    void setAsset(const QString &asset) { choose(m_asset, asset); }
    QString emoji() const { return m_emoji; }
    void setEmoji(const QString &emoji) { choose(m_emoji, emoji); }
    Status status() const { return m_status; }
    QSizeF paintedSize() const { return QSizeF(m_image.size()).scaled(size(), Qt::KeepAspectRatio); }

    // Fetches it again at once.
    Q_INVOKABLE void retry();

    // The pixels to decode for an item of that size.
    static QSize decodeSize(const QSizeF &size, double pixelRatio, int largest);

Q_SIGNALS:
    void changed();
    void statusChanged();

protected:
    void componentComplete() override;
    void geometryChange(const QRectF &now, const QRectF &before) override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    void updatePolish() override;
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

private:
    PictureWish wish() const;
    void choose(QString &source, const QString &value);
    void clear();
    void show(const QImage &image);
    Task<> move(PictureWish wish);
    void setStatus(Status status);

    QString m_address;
    QString m_asset;
    QString m_emoji;
    bool m_moves = false;
    bool m_cover = true;
    double m_radius = 0;
    int m_retries = 0;
    int m_largest = 2048;

    Status m_status = Empty;
    QString m_shown; // the wish's key
    QImage m_image;
    bool m_imageChanged = false;
    Scope m_loading;
};
