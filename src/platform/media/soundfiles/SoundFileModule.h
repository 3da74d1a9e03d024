// The functions of the library that reads and writes sound files. It stands alone, as FFmpeg comes with it: dozens of
// libraries, which nobody needs before the first sound. SoundFiles loads it.
//
// Samples are those of MediaSound: 48,000 a second.
#pragma once

#include <QByteArray>

#include <vector>

struct SoundFileModule {
    // Both give left and right in turn, and no more than so many milliseconds. What can't be read has no samples.
    std::vector<qint16> (*readNote)(const QByteArray &file, int most);     // AAC in MPEG-4, from whomever
    std::vector<qint16> (*readOwnSound)(const QByteArray &file, int most); // MP3 or WAV, which came with the program

    // AAC in MPEG-4, one channel. Empty when that fails.
    QByteArray (*writeSpeech)(const std::vector<qint16> &samples, int bitRate);
};
