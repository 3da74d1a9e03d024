// Pictures between the media engine and Qt.
#pragma once

#include "MediaEngine.h"

#include <QVideoFrame>

// The pictures of one member's camera. When they come faster than they are shown, only the newest counts.
class EnginePictures : public EngineStream, public std::enable_shared_from_this<EnginePictures>
{
public:
    // Both are called on the engine object's thread, maybe once more after the stream was detached. `refuse` is for
    // pictures of a size that no camera has: a few of them would fill the memory.
    EnginePictures(MediaEngine &engine, std::function<void(const QVideoFrame &)> show, std::function<void()> refuse);

    void take(const ProtoReader &frame) override;

private:
    void later(void (EnginePictures::*act)());
    void showNewest();
    void refuseAll() { m_refuse(); }

    MediaEngine &m_engine;
    const std::function<void(const QVideoFrame &)> m_show;
    const std::function<void()> m_refuse;
    std::mutex m_lock;
    QVideoFrame m_newest; // invalid when it was shown already
};

// Sends a picture of the own camera.
void capture(const MediaEngine &engine, quint64 source, const QVideoFrame &picture);
