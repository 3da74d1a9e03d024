// The frames of the sound in an MPEG-4 file, as voice notes are. Somebody else's program wrote it, so no number in it is
// believed: a note of 5 KB may claim 85 million frames.
#pragma once

#include <QByteArrayView>
#include <QList>

struct Mpeg4Sound {
    QByteArrayView setup; // what the decoder has to know
    QList<QByteArrayView> frames;
};

// Without frames when there is no AAC in it. No more of them than that.
Mpeg4Sound readMpeg4Sound(QByteArrayView file, qsizetype most);
