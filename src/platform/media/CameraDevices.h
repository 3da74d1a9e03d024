// The cameras of this machine, of which one can run.
//
// Where there is none, TAVU_DRAWN_CAMERA=1 lets the program offer two that it draws itself, front and back, for trying
// it out.
#pragma once

#include "platform/MediaDevices.h"

#include <QMediaDevices>
#include <QVideoFrame>

#include <memory>

class CameraDevices : public QObject
{
    Q_OBJECT

public:
    CameraDevices();
    ~CameraDevices() override;

    QList<MediaDevice> list() const; // the system's own choice first

    // Takes the place of the one that ran, or goes on with it.
    void run(const QString &id);
    void stop();

Q_SIGNALS:
    void changed(); // one has come or gone, maybe the one that ran
    void pictured(const QVideoFrame &picture);
    void failed(); // it isn't there, can't be opened, or was pulled out

private:
    class Running;
    class Filming;
    class Drawing;

    QMediaDevices m_system;
    const bool m_isDrawn;
    QString m_id; // of what runs
    std::unique_ptr<Running> m_running;
};

// Of the formats that a camera has, the one that is closest to 1280x720 at 30 pictures a second. In planes, if it can
// be: others have to be converted.
struct CameraFormat {
    QSize size;
    float pictures; // a second
    bool isInPlanes;
};
qsizetype bestFormat(const QList<CameraFormat> &formats);
