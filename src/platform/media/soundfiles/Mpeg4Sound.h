// Finds the frames of sound in an MPEG-4 file, such as a voice note. The file comes from somebody else, so no number in
// it is trusted: a note of 5 KB may claim to have 85 million frames.
#pragma once

#include <QByteArrayView>
#include <QList>

struct Mpeg4Sound {
    QByteArrayView setup; // what the decoder needs before the first frame
    QList<QByteArrayView> frames;
};

// Finds at most `most` frames, and none when the file holds no AAC.
Mpeg4Sound readMpeg4Sound(QByteArrayView file, qsizetype most);
