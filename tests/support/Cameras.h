// People with cameras, for tests that show them.
#pragma once

#include "platform/MediaRoom.h"

#include <QImage>
#include <QPainter>
#include <QVideoFrame>

inline MediaParticipant withCamera(const QString &identity, const QString &name)
{
    return {.identity = identity,
            .name = name,
            .tracks = {{.sid = "TR_" + identity, .source = MediaTrack::Camera, .isSound = false, .arrives = true}}};
}

// Somebody before a wall of that colour
inline QVideoFrame personBefore(const QColor &wall)
{
    QImage image(640, 480, QImage::Format_RGBX8888);
    image.fill(wall);
    QPainter painter(&image);
    painter.setBrush(wall.darker());
    // The shoulders: centred at 520, below the picture's 480 lines, with a radius of 190, so they
    // show only from 330 downwards. The head reaches down to 345 and overlaps them.
    painter.drawEllipse(QPoint(320, 520), 190, 190);
    painter.drawEllipse(QPoint(320, 240), 85, 105);
    painter.drawRect(20, 20, 60, 40); // tells left from right
    painter.end();
    QVideoFrame frame(QVideoFrameFormat(image.size(), QVideoFrameFormat::Format_RGBX8888));
    frame.map(QVideoFrame::WriteOnly);
    // A single copy works only if both sides have lines of equal length, here 640 pixels of 4
    // bytes, so 2560 bytes.
    std::memcpy(frame.bits(0), image.constBits(), size_t(image.sizeInBytes()));
    frame.unmap();
    return frame;
}
