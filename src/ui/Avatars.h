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

    // "a7" and "7" are 7; whatever can't be read is 1.
    Q_INVOKABLE static int number(const QString &source);

    // The file's name; there may be none of that number.
    Q_INVOKABLE static QString picture(int number);

    // Of the person that stands in for a missing picture. 0 belongs to addresses.
    Q_INVOKABLE static QColor color(int number);

    // Whether it stands for a picture at all. Members write what they like.
    Q_INVOKABLE static bool isPicture(const QString &source);

    // "r12.png" is 12, of the hundred that a name may have behind it. 0 for anything else.
    Q_INVOKABLE static int nameBackground(const QString &file);

    // The letter that stands in for a picture.
    Q_INVOKABLE static QString nameInitial(const QString &name);
};
