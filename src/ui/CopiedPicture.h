// The picture on the clipboard, or the picture's file that was copied in a file manager. There is none when the
// clipboard also holds a text, which is pasted instead.
//
// The program that holds the clipboard may hang, and then each question to it takes five seconds. So it is asked once
// for the kinds that it has, and then for the wanted one only. Who gets no answer asks nothing more.
#pragma once

#include <QImage>
#include <QStringList>

#include <optional>

struct CopiedPicture {
    QString type = {};     // image/gif, image/webp, image/png or image/jpeg: the file as it was
    QByteArray bytes = {};
    QImage pixels = {};    // when the clipboard doesn't have the file

    bool isNone() const { return bytes.isEmpty() && pixels.isNull(); }

    static QStringList kindsAtHand(); // of whatever is on the clipboard; none also when its program doesn't answer
    static std::optional<bool> isAmong(const QStringList &kindsAtHand); // empty when its program doesn't answer
    static CopiedPicture take();
};
