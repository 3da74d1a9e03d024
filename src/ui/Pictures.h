// Pictures from the web. Each is fetched once for all who want it, kept on disk, and decoded in the background in just
// the size in which it is shown. Loading ends when nobody waits for it any more.
#pragma once

#include "base/AppWide.h"
#include "base/Clock.h"
#include "base/SharedWork.h"

#include <QCache>
#include <QDir>
#include <QImage>
#include <QThreadPool>
#include <QUrl>

class HttpClient;
class MovingPictures;

// A picture as somebody wants to show it.
struct PictureWish {
    QString address = {}; // http or https; nothing else is ever opened
    QString asset = {};   // or one of the program's own files
    QString emoji = {};   // or this one, drawn
    QSize size;           // in the screen's pixels
    bool cover = true;    // fills the size and is cut where it is too long; else it lies within
    double radius = 0;
    bool moves = false; // Lottie is read only for those who want that

    QString key() const;
};

class Pictures : public QObject, public AppWide<Pictures>
{
    Q_OBJECT

public:
    // Members can send addresses, too. So nothing on this computer or in its network is asked, except for the service.
    Pictures(HttpClient &http, Clock &clock, const QString &folder, const QUrl &service = {});
    ~Pictures() override;

    // The picture if it was decoded a moment ago, else null.
    QImage atHand(const PictureWish &wish) const;

    // Null when it can't be had. A load that fails is tried again up to `retries` times, each time after a longer wait.
    Task<QImage> load(PictureWish wish, int retries = 0);

    // Pictures that move. load() answers only one frame of them.
    MovingPictures &moving() { return *m_moving; }

    // The file as it came, for those who read it themselves. Empty when it can't be had.
    Task<QByteArray> file(QString address);
    Task<QByteArray> file(PictureWish wish);
    Clock &clock() const { return m_clock; } // also for items: the views make them, so nobody hands them one

    // The next load fetches it again.
    void drop(const QString &address);

    // Deletes all pictures, as when the user signs out: private photos are among them.
    void forgetAll();

private:
    Task<QImage> decoded(PictureWish wish);
    Task<QByteArray> fetched(QString address);
    QString place(const QString &address) const; // on disk
    void tidyUp();

    HttpClient &m_http;
    Clock &m_clock;
    const QUrl m_service;
    QDir m_folder;
    qint64 m_fetchedBytes = 0; // since old files were last deleted
    SharedWork<QByteArray> m_files;
    SharedWork<QImage> m_images;
    QCache<QString, QImage> m_decoded;
    QThreadPool m_writer; // one thread, so that no file is deleted while it is written
    QThreadPool m_decoders;
    QThreadPool m_emojiPainter; // one thread, as each keeps the font's pictures in memory for itself
    const std::unique_ptr<MovingPictures> m_moving;
};
