#pragma once

#include <QByteArray>

#include <vector>

// Both return at most `most` milliseconds of sound: 48,000 samples a second for left and as many for right, in turn.
// They throw std::runtime_error.
std::vector<qint16> readNote(const QByteArray &file, int most); // a voice note: AAC in MPEG-4, from anybody
// Only for the program's own files: FFmpeg trusts what they say of themselves.
std::vector<qint16> readOwnSound(const QByteArray &file, int most);
