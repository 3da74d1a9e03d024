// What a user's avatar text stands for: a picture on the web, or one of the numbered ones that come with the program.
#pragma once

#include <QColor>
#include <QQmlEngine>

class Avatars : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    Q_INVOKABLE static bool isAddress(const QString &source);

    // The number in "a7" or "7"; 1 for any other text.
    Q_INVOKABLE static int number(const QString &source);

    // The name of the picture's file, which may not exist.
    Q_INVOKABLE static QString picture(int number);

    // The colour of the figure that is shown in place of a missing picture. 0 stands for avatars with an address.
    Q_INVOKABLE static QColor color(int number);

    // Whether a member's text stands for a picture at all: he can send any. Here a number must have its "a".
    Q_INVOKABLE static bool isPicture(const QString &source);

    // The number of the pattern behind a name: 12 for "r12.png". 0 for anything but the hundred that exist.
    Q_INVOKABLE static int nameBackground(const QString &file);

    // The letter that is shown in place of a picture.
    Q_INVOKABLE static QString nameInitial(const QString &name);
};
