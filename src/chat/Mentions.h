// Finds the mentions in a chat text: an "@" and a name.
#pragma once

#include <QStringList>

struct Mention {
    qsizetype start = 0; // place of the "@"
    qsizetype length = 0;
    QString name = {};
};

// When several known names fit behind an "@", the longest one counts; when none does, the next word. An "@" in a link
// or a mail address is no mention.
QList<Mention> findMentions(const QString &text, const QStringList &knownNames);

QStringList mentionedNames(const QString &text, const QStringList &knownNames);
