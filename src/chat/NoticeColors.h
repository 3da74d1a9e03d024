// The colours of rows that no member has written: the room's own lines, and announcements.
#pragma once

#include "room/RoomTheme.h"

#include <QQmlEngine>

struct NoticeColors {
    Q_GADGET
    QML_VALUE_TYPE(noticeColors)
    Q_PROPERTY(QColor accent MEMBER accent)
    Q_PROPERTY(QColor title MEMBER title)
    Q_PROPERTY(QColor text MEMBER text)
    Q_PROPERTY(QColor fill MEMBER fill)

public:
    QColor accent;
    QColor title; // of an announcement
    QColor text;
    QColor fill;
};

class NoticeLook : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    // `type` is the message's systemMessageType.
    Q_INVOKABLE static NoticeColors colors(const QString &type, const RoomTheme &look, bool isDarkTheme);
};
