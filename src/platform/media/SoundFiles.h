// Reads and writes sound files, with a library that is loaded when the first one is needed. Each call takes a while, so
// none may run on the interface's thread.
#pragma once

#include <QByteArray>
#include <QString>

#include <vector>

namespace soundfiles {

// Both return samples as the loudspeaker takes them, left and right in turn. They throw a FailureError when the file
// can't be read.
std::vector<qint16> readNote(const QByteArray &file); // a member's voice note, cut where no note is longer
std::vector<qint16> readOwnSound(const QString &path); // a sound that comes with the program

// Makes an MPEG-4 file of at most `most` bytes from what the microphone gave. Throws a FailureError when that fails.
QByteArray writeSpeech(const std::vector<qint16> &samples, qsizetype most);

} // namespace soundfiles
