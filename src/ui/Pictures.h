// Pictures from the web: fetched once for all who want them, kept on disk, and decoded away from the interface in just
// the size in which they are shown.
#pragma once

#include "base/AppWide.h"
#include "base/Clock.h"

#include <QCache>
#include <QDir>
#include <QImage>
#include <QThreadPool>

class HttpClient;

// A picture as somebody wants to show it.
struct PictureWish {
    QString address = {}; // http or https; nothing else is ever opened
    QString asset = {};   // or one of the program's own files
    QSize size;           // in the screen's pixels
    bool cover = true;    // fills the size and is cut where it is too long; else it lies within
    double radius = 0;

    QString key() const;
};

class Pictures : public QObject, public AppWide<Pictures>
{
    Q_OBJECT

public:
    Pictures(HttpClient &http, Clock &clock, const QString &folder, QObject *parent = nullptr);

    // The picture when it was decoded a moment ago, else nothing.
    QImage atHand(const PictureWish &wish) const;

    // Nothing when it can't be had. A failed load is tried anew up to `retries` times, each time after a longer wait.
    Task<QImage> load(PictureWish wish, int retries = 0);

    // The next load fetches it again.
    void drop(const QString &address);

private:
    struct Download;

    Task<QImage> loadOnce(PictureWish wish);
    Task<QByteArray> bytes(QString address);
    Task<QByteArray> fetch(QString address);
    QString file(const QString &address) const;
    void tidyUp();

    HttpClient &m_http;
    Clock &m_clock;
    QDir m_folder;
    qint64 m_fetchedBytes = 0; // since the folder was tidied up
    QHash<QString, std::weak_ptr<Download>> m_downloads;
    QCache<QString, QImage> m_decoded;
    QThreadPool m_writer; // one thread: nothing is tidied away while it is written
};
