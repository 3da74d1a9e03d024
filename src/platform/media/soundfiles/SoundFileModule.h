// The functions of the library that reads and writes sound files. They are a library of their own because FFmpeg brings
// dozens of others, which aren't needed before the first sound. SoundFiles loads it.
//
// Samples are those of MediaSound: 48,000 a second.
#pragma once

#include <QByteArray>

#include <vector>

struct SoundFileModule {
    // Both return at most `most` milliseconds of sound, with the samples for left and right in turn. The result is
    // empty for a file that can't be read.
    std::vector<qint16> (*readNote)(const QByteArray &file, int most); // a voice note: AAC in MPEG-4, from anybody
    std::vector<qint16> (*readOwnSound)(const QByteArray &file, int most); // MP3 or WAV that comes with the program

    // AAC in MPEG-4, one channel. Empty when that fails.
    QByteArray (*writeSpeech)(const std::vector<qint16> &samples, int bitRate);
};
