// One person in the room, as lists and menus show him.
#pragma once

#include <QQmlEngine>

class ParticipantView
{
    Q_GADGET
    QML_VALUE_TYPE(participantView)
    Q_PROPERTY(QString identity MEMBER identity)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(bool isInQueue READ isInQueue) // waits for the microphone
    Q_PROPERTY(bool isLocal MEMBER isLocal)
    Q_PROPERTY(QString avatarUrl MEMBER avatarUrl)
    Q_PROPERTY(bool micLive MEMBER micLive)
    Q_PROPERTY(QString status MEMBER status)
    Q_PROPERTY(bool cameraOn MEMBER cameraOn)
    Q_PROPERTY(bool chatMuted MEMBER chatMuted)
    Q_PROPERTY(bool micMuted MEMBER micMuted)
    Q_PROPERTY(bool cameraMuted MEMBER cameraMuted)
    Q_PROPERTY(bool privateMuted MEMBER privateMuted)
    Q_PROPERTY(bool roomAudioOff MEMBER roomAudioOff)
    Q_PROPERTY(bool broadcastMuted MEMBER broadcastMuted)
    Q_PROPERTY(QString accountType MEMBER accountType)
    Q_PROPERTY(bool isPremium READ isPremium)
    Q_PROPERTY(bool isRegistered READ isRegistered)
    Q_PROPERTY(QString mood MEMBER mood)
    Q_PROPERTY(QString nameBackground MEMBER nameBackground)
    Q_PROPERTY(bool isReseller MEMBER isReseller)

public:
    enum StageMarker { NoMarker, Speaker, InQueue };

    QString identity = {};
    QString name = {};
    StageMarker stageMarker = NoMarker;
    bool isLocal = false;
    QString avatarUrl = {};
    bool micLive = false; // he speaks on the stage. While `micOpen` is false, his sound doesn't get through
    QString status = {};
    int role = 0;         // see base/Roles.h
    bool micOpen = false; // stays true while he pauses it himself
    bool cameraOn = false;
    bool chatMuted = false; // staff have muted this and the next three
    bool micMuted = false;
    bool cameraMuted = false;
    bool privateMuted = false;
    bool roomAudioOff = false;   // he has switched off the room's sound
    bool broadcastMuted = false; // he has paused his microphone
    QString accountType = {};    // "P" premium, "R" registered
    QString mood = {};
    QString nameBackground = {};
    bool isReseller = false;
    bool isActiveSpeaker = false;     // his voice is being heard now
    bool isInAudioTransition = false; // his program is restarting to change its handling of sound

    bool isInQueue() const { return stageMarker == InQueue; }
    bool isPremium() const { return accountType == "P"; }
    bool isRegistered() const { return isPremium() || accountType == "R"; }

    bool operator==(const ParticipantView &) const = default;
};
