#pragma once

#include <QByteArray>

#include <vector>

// Both answer 48,000 samples a second for two channels, left and right in turn, and at most `most` milliseconds of
// them. They throw std::runtime_error.
std::vector<qint16> readNote(const QByteArray &file, int most);     // AAC in MPEG-4, which may come from anybody
// Only for the program's own files: FFmpeg trusts what they say of themselves.
std::vector<qint16> readOwnSound(const QByteArray &file, int most);
