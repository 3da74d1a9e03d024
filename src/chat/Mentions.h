// Where a chat text calls somebody by name: "@" and the name.
#pragma once

#include <QStringList>

struct Mention {
    qsizetype start = 0; // of the "@"
    qsizetype length = 0;
    QString name = {};
};

// The longest of the known names that stands behind an "@" is meant; if none does, the next word is. An "@" in a link or a
// mail address calls nobody.
QList<Mention> findMentions(const QString &text, const QStringList &knownNames);

QStringList mentionedNames(const QString &text, const QStringList &knownNames);
