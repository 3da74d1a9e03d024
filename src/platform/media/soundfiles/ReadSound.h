#pragma once

#include <QByteArray>

#include <vector>

// Sounds for two channels, left and right in turn, at 48,000 samples a second, and no more than so many milliseconds of
// them. They throw std::runtime_error.
std::vector<qint16> readNote(const QByteArray &file, int most);     // AAC in MPEG-4, from whomever
std::vector<qint16> readOwnSound(const QByteArray &file, int most); // FFmpeg believes what such a file says of itself
