// A chat text as the stretches in which it is drawn.
#pragma once

#include <QStringList>

struct MessageRun {
    enum Kind { Letters, Emoji, Link, Name, OwnName };

    Kind kind = Letters;
    QString text = {};

    bool operator==(const MessageRun &) const = default;
};

struct MessageReader {
    QString ownName = {};
    QStringList knownNames = {};
    bool clickableLinks = true;
};

QList<MessageRun> buildMessageText(const QString &text, const MessageReader &reader);
QList<MessageRun> linkifyText(const QString &text, bool clickableLinks);
QList<MessageRun> splitEmojiRuns(const QString &text);

// One emoji and nothing else, be it a flag or a family.
bool isEmojiOnlyText(const QString &text);
