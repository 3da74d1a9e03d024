// A sound file to upload: one tone after the other.
#pragma once

#include <QDataStream>
#include <QFile>

#include <cmath>
#include <numbers>

// Each tone lasts `seconds`. The pitches are in Hz.
inline void writeTones(const QString &path, quint32 seconds, const QList<int> &pitches)
{
    constexpr quint32 rate = 8000;
    const quint32 samples = rate * seconds;
    const auto size = quint32(2 * samples * pitches.size());
    QFile file(path);
    if (!file.open(QFile::WriteOnly))
        throw std::runtime_error(file.errorString().toStdString());
    QDataStream wave(&file);
    wave.setByteOrder(QDataStream::LittleEndian);
    wave.writeRawData("RIFF", 4);
    wave << 36 + size;
    wave.writeRawData("WAVEfmt ", 8);
    // 16 more bytes of header: plain samples, one channel, the rate in samples and in bytes, 2 bytes or 16 bits each
    wave << quint32(16) << quint16(1) << quint16(1) << rate << 2 * rate << quint16(2) << quint16(16);
    wave.writeRawData("data", 4);
    wave << size;
    for (const int pitch : pitches) {
        for (quint32 at = 0; at < samples; ++at)
            wave << qint16(8000 * std::sin(2 * std::numbers::pi * pitch * at / rate));
    }
}
