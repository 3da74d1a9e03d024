// Splits a chat text into parts that are drawn differently: letters, emoji, links and names.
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
