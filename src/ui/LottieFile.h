// A Lottie animation, drawn by rlottie.
#pragma once

#include "MovingFile.h"

#include <array>

namespace rlottie {
class Animation;
}

class LottieFile : public MovingFile
{
public:
    LottieFile(const QByteArray &bytes, const QSize &size);
    ~LottieFile() override;

    int count() const override { return m_count; }
    int mostSkipped() const override { return m_count; }
    MovingFrame frame(int number) override;

private:
    std::unique_ptr<rlottie::Animation> m_animation; // null for a broken file
    QSize m_size;
    int m_count = 0;
    Clock::Duration m_frameDuration{0};
    std::array<QImage, 2> m_buffers; // one is shown while the other is drawn
};
