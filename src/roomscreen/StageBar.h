// What the bar above the room shows of the stage, and its switch for the room's sound.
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

    QString text() const;     // the speaker's name, or how many speak; empty when nobody does
    bool isTurn() const;      // one person has a turn with a time of his own
    bool isHeard() const;     // that person hasn't paused, and the user's connection isn't broken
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
