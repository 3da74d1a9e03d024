// The cameras of this computer. Only one of them can run at a time.
//
// Where there is none, TAVU_DRAWN_CAMERA=1 lets the program offer two that it draws itself, front and back, for trying
// it out.
#pragma once

#include "platform/MediaDevices.h"

#include <QCameraDevice>
#include <QMediaDevices>
#include <QVideoFrame>

#include <memory>

class CameraDevices : public QObject
{
    Q_OBJECT

public:
    CameraDevices();
    ~CameraDevices() override;

    QList<MediaDevice> list(); // the system's own choice first; opens none of them

    // Starts this camera, and stops another one that runs.
    void run(const QString &id);
    void stop();

Q_SIGNALS:
    void changed(); // a camera has come or gone, maybe the one that runs
    void pictured(const QVideoFrame &picture);
    void failed(); // the camera isn't there, can't be opened, or was pulled out

private:
    class Running;
    class Filming;
    class Drawing;

    Task<> start(QString id);

    QMediaDevices m_system;
    const bool m_isDrawn;
    // Both are read when they are first needed, and anew after a camera has come or gone.
    std::optional<QList<MediaDevice>> m_list;
    QList<QCameraDevice> m_openable;
    QString m_id; // the id of the camera that runs, or starts
    std::unique_ptr<Running> m_running;
    Scope m_starting;
};

// Finds the format that is closest to 1280x720 at 30 pictures a second. Formats with a plane for each part of the
// colour are preferred, as others have to be converted.
struct CameraFormat {
    QSize size;
    float rate; // pictures a second
    bool isInPlanes;
};
qsizetype bestFormat(const QList<CameraFormat> &formats);
