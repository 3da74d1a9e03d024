// Reads and writes sound files, with a library that is loaded when the first one is needed. Each call takes a while, so
// none may run on the interface's thread.
#pragma once

#include <QByteArray>
#include <QString>

#include <vector>

namespace soundfiles {

// Both answer samples as the loudspeaker takes them, left and right in turn, and throw a FailureError when that fails.
// A member's voice note, cut at the longest time that a note can have.
std::vector<qint16> readNote(const QByteArray &file);
std::vector<qint16> readOwnSound(const QString &path); // a sound that comes with the program

// Makes an MPEG-4 file of at most `most` bytes from what the microphone gave. Throws a FailureError when that fails.
QByteArray writeSpeech(const std::vector<qint16> &samples, qsizetype most);

} // namespace soundfiles
