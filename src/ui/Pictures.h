// Pictures from the web: fetched once for all who want them, kept on disk, and decoded away from the interface in just
// the size in which they are shown. What nobody waits for any longer is given up.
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
    // Members name addresses, too, so nothing on this computer or in its own network is asked but the service.
    Pictures(HttpClient &http, Clock &clock, const QString &folder, const QUrl &service = {});
    ~Pictures() override;

    // The picture when it was decoded a moment ago, else nothing.
    QImage atHand(const PictureWish &wish) const;

    // Nothing when it can't be had. A failed load is tried anew up to `retries` times, each time after a longer wait.
    Task<QImage> load(PictureWish wish, int retries = 0);

    // Those that move. What load() answers of them is one frame.
    MovingPictures &moving() { return *m_moving; }

    // The file as it came, for those who read it themselves. Empty when it can't be had.
    Task<QByteArray> file(QString address);
    Task<QByteArray> file(PictureWish wish);
    Clock &clock() const { return m_clock; }

    // The next load fetches it again.
    void drop(const QString &address);

    // Of all pictures, as when the user signs out: private photos are among them.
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
    qint64 m_fetchedBytes = 0; // since the folder was tidied up
    SharedWork<QByteArray> m_files;
    SharedWork<QImage> m_images;
    QCache<QString, QImage> m_decoded;
    QThreadPool m_writer; // one thread: nothing is tidied away while it is written
    QThreadPool m_decoders;
    QThreadPool m_emojiPainter; // one thread: each has the font's pictures for itself
    const std::unique_ptr<MovingPictures> m_moving;
};
