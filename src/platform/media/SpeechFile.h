// Speech as a file: AAC in MPEG-4, one channel. May take a while.
#pragma once

#include <QByteArray>

#include <vector>

constexpr int speechRate = 22'050; // samples a second

// Not larger than `most` bytes. Throws FailureError when that can't be.
QByteArray writeSpeechFile(const std::vector<qint16> &samples, qsizetype most);
