#pragma once

#include <QByteArray>

#include <vector>

// Speech of 48,000 samples a second as AAC in MPEG-4, one channel. Throws std::runtime_error.
QByteArray writeSpeech(const std::vector<qint16> &samples, int bitRate);
