// What a list shows of one record: its name, and in short whatever else is known. The owner of the record decides which
// facts are shown, and in which colours; Card.qml places them.
//
//     CardContent card{.icon = "wifi-off", .accent = red, .name = ban.name};
//     card.addFact("public", ban.country);
//     card.addCode("lan", "IP: " + ban.ipCode, orange);
//     card.addEntry("unban", "lock-open", texts.text("admin.unban_tooltip"), red);
#pragma once

#include <QColor>
#include <QQmlEngine>
#include <QVariantList>

class CardContent
{
    Q_GADGET
    QML_VALUE_TYPE(cardContent)
    Q_PROPERTY(QString icon MEMBER icon)
    Q_PROPERTY(QColor accent MEMBER accent)
    Q_PROPERTY(QString picture MEMBER picture)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(QColor nameColor MEMBER nameColor)
    Q_PROPERTY(bool isOnline MEMBER isOnline)
    Q_PROPERTY(bool opens MEMBER opens)
    Q_PROPERTY(QVariantList badges MEMBER badges)
    Q_PROPERTY(QVariantList facts MEMBER facts)
    Q_PROPERTY(QString note MEMBER note)
    Q_PROPERTY(QVariantList entries MEMBER entries)

public:
    QString icon = {}; // without one it has a picture, or the name's first letter
    QColor accent = {};
    QString picture = {}; // as AvatarImage takes it
    QString name = {};
    QColor nameColor = {}; // without one, that of all texts
    bool isOnline = false;
    bool opens = false; // a click on the card opens something
    QVariantList badges = {}; // beside the name
    QVariantList facts = {}; // below it, side by side
    QString note = {}; // what somebody has written about it
    QVariantList entries = {}; // what can be done with it, as EntryMenu shows them; a single one is a button

    void addBadge(const QString &text, const QColor &color);
    void addFact(const QString &icon, const QString &text, const QColor &color = {}); // none for an empty text
    void addSign(const QString &icon); // between two others
    void addChip(const QString &text, const QColor &color); // on a tint of its colour
    void addCode(const QString &icon, const QString &text, const QColor &color); // compared letter by letter
    void addCodeToFact(const QString &icon, const QString &text, const QColor &color); // the latest: they stay together
    void addEntry(const QString &id, const QString &icon, const QString &text, const QColor &color);
};
