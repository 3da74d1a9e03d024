// Reads and writes sound files, with a library that is loaded for the first one. Each call takes a while, so it is for
// other threads than the interface's.
#pragma once

#include <QByteArray>
#include <QString>

#include <vector>

namespace soundfiles {

// Both give samples as the loudspeaker takes them, left and right in turn. They throw a FailureError.
std::vector<qint16> readNote(const QByteArray &file); // as members send them; no more than the longest that one can say
std::vector<qint16> readOwnSound(const QString &path); // one of the program's own

// What the microphone gave, as an MPEG-4 file of that many bytes at most. Throws a FailureError when that can't be.
QByteArray writeSpeech(const std::vector<qint16> &samples, qsizetype most);

} // namespace soundfiles
