// What the room's bar tells of the stage, and its switch for the room's sound.
#pragma once

#include "base/AppWide.h"

#include <QColor>

class RoomController;
class Translations;

class StageBar : public QObject, public AppWide<StageBar>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(bool isTurn READ isTurn NOTIFY changed)
    Q_PROPERTY(bool isHeard READ isHeard NOTIFY changed)
    Q_PROPERTY(QString timeLeft READ timeLeft NOTIFY changed)
    Q_PROPERTY(QColor timeColor READ timeColor NOTIFY changed)
    Q_PROPERTY(bool roomAudioOff READ roomAudioOff WRITE setRoomAudioOff NOTIFY changed)

public:
    StageBar(RoomController &room, const Translations &texts, QObject *parent = nullptr);

    QString text() const;     // who speaks, or how many; empty when nobody does
    bool isTurn() const;      // it is one person's turn
    bool isHeard() const;     // and he hasn't paused, nor is the user's connection broken
    QString timeLeft() const; // "01:15"; empty without a limit
    QColor timeColor() const;

    bool roomAudioOff() const;
    void setRoomAudioOff(bool off);

Q_SIGNALS:
    void changed();

private:
    void follow();

    RoomController &m_room;
    const Translations &m_texts;
};
