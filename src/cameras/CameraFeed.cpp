#include "CameraFeed.h"

#include "room/RoomController.h"

#include <QVideoFrame>

CameraFeed::CameraFeed(QObject *parent) : QObject(parent)
{
    connect(&RoomController::present(), &RoomController::sessionChanged, this, &CameraFeed::listen);
    listen();
}

void CameraFeed::setSink(QVideoSink *sink)
{
    m_sink = sink;
    Q_EMIT changed();
}

void CameraFeed::setSeen(bool seen)
{
    m_isSeen = seen;
    RoomController::present().watchedCameras()->setSeen(m_identity, seen);
    Q_EMIT changed();
}

// Connects to the present room. The connections to the one before ended when that was deleted.
void CameraFeed::listen()
{
    const RoomController &room = RoomController::present();
    connect(room.watchedCameras(), &WatchedCameras::pictured, this, &CameraFeed::show);
    connect(room.ownCamera(), &OwnCamera::pictured, this, [this](const QVideoFrame &picture) { show({}, picture); });
}

// The first picture is taken even while nobody sees the view, so that it isn't empty when it comes into sight.
void CameraFeed::show(const QString &identity, const QVideoFrame &picture)
{
    if (identity != m_identity || !m_sink || (m_hasPicture && !m_isSeen))
        return;
    m_sink->setVideoFrame(picture);
    if (!std::exchange(m_hasPicture, true))
        Q_EMIT changed();
}
