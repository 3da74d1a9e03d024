// How the texts of the chat's rows are cut for drawing.
#pragma once

#include "room/ChatMessage.h"

struct SystemTextPart {
    bool highlighted = false; // a name
    QString text = {};

    bool operator==(const SystemTextPart &) const = default;
};

// "Ali joined the room": the names stand out.
QList<SystemTextPart> splitSystemText(const QString &text);

// "📢 Title: text", as the staff's announcements come.
struct AnnouncementText {
    QString title = {};
    QString body = {};

    bool operator==(const AnnouncementText &) const = default;
};
AnnouncementText splitAnnouncement(const QString &text);

class RowTexts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    // For Text.StyledText; whatever people wrote in it is escaped.
    Q_INVOKABLE static QString systemText(const QString &text);
    // For Text.RichText: the room's greeting has large emoji.
    Q_INVOKABLE static QString welcomeText(const QString &text);

    Q_INVOKABLE static QString announcementTitle(const QString &text)
    {
        return splitAnnouncement(text).title;
    }
    // Empty beside a picture that it only calls a picture.
    Q_INVOKABLE static QString announcementBody(const ChatMessage &message);

    // When it was said, in the language that the user has now
    Q_INVOKABLE static QString time(const ChatMessage &message);

    // Too long to be shown whole at first.
    Q_INVOKABLE static bool isLong(const QString &text)
    {
        return text.size() > 200 || text.count(u'\n') >= 3;
    }
};
