/*
 * Works out what the bar shows each time a property is read, and keeps no copy of it. The signals
 * it listens to, from the room, its parts and the translations, all end in the one signal changed,
 * so QML reads the properties again. The identity that has the speaking turn, looked up among the
 * participants, decides between one person's name and a count of speakers.
 */
#include "StageBar.h"

#include "base/ChatText.h"
#include "base/Translations.h"
#include "room/RoomController.h"
#include "ui/Theme.h"

StageBar::StageBar(RoomController &room, const Translations &texts, QObject *parent)
    : QObject(parent), m_room(room), m_texts(texts)
{
    connect(&room, &RoomController::sessionChanged, this, &StageBar::follow);
    connect(&texts, &Translations::localeChanged, this, &StageBar::changed);
    follow();
}

// Connects to the parts of the present room, as each stay has new ones.
void StageBar::follow()
{
    connect(m_room.speakingTime(), &SpeakingTime::changed, this, &StageBar::changed);
    connect(m_room.participants(), &Participants::dataChanged, this, &StageBar::changed);
    connect(&m_room.session().connection(), &RoomConnection::roomAudioOffChanged, this, &StageBar::changed);
    // A new session can change what is shown before any of its parts has signalled.
    Q_EMIT changed();
}

bool StageBar::isTurn() const
{
    return m_room.participants()->find(m_room.speakingTime()->speakingTurnIdentity());
}

bool StageBar::isHeard() const
{
    const auto *speaker = m_room.participants()->find(m_room.speakingTime()->speakingTurnIdentity());
    // The user's own sound depends on his microphone being open, another person's on his broadcast
    // not being muted.
    return speaker && m_room.connectionState() == RoomConnectionState::Connected &&
           (speaker->isLocal ? m_room.floor()->micState() == Floor::Open : !speaker->broadcastMuted);
}

QString StageBar::text() const
{
    if (const auto *speaker = m_room.participants()->find(m_room.speakingTime()->speakingTurnIdentity()))
        return speaker->isLocal ? m_texts.text("room.speaker.you") : removeLoneSurrogates(speaker->name);
    const qsizetype speakers = m_room.floor()->speakers().size();
    return speakers > 1 ? m_texts.text("room.speaker.shared_talk", {{"count", speakers}}) : QString();
}

QString StageBar::timeLeft() const
{
    const int seconds = m_room.speakingTime()->speakingTurnSecondsLeft();
    const auto twoDigits = [](int number) { return QString::number(number).rightJustified(2, u'0'); };
    // 75 seconds give "01:15" and 6000 give "100:00", as the padding never shortens a number.
    return seconds < 1 ? QString() : twoDigits(seconds / 60) + u':' + twoDigits(seconds % 60);
}

QColor StageBar::timeColor() const
{
    const int seconds = m_room.speakingTime()->speakingTurnSecondsLeft();
    // Each limit belongs to the more urgent colour: 31 seconds still give success, 30 give warning
    // and 10 give danger.
    return seconds > 30 ? Theme::successColor() : seconds > 10 ? Theme::warningColor() : Theme::dangerColor();
}

bool StageBar::roomAudioOff() const
{
    return m_room.session().connection().roomAudioOff();
}

void StageBar::setRoomAudioOff(bool off)
{
    m_room.session().connection().setRoomAudioOff(off);
}
