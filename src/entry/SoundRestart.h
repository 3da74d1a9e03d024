// The second half of a restart that changes how the program treats sound: it brings the user back into his room, to his
// place on the stage, and the others hardly notice (room/AudioTransitions.h).
//
// This program treats all sound alike and begins no such restart. A record that is stored does.
#pragma once

#include "account/AuthService.h"
#include "entry/PendingRejoin.h"
#include "room/RoomController.h"

class SoundRestart : public QObject, public AppWide<SoundRestart>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Tavu::AudioTransitionMode mode READ mode CONSTANT) // known before its page opens

public:
    SoundRestart(const Ui &ui, ServiceApi &api, SecureStorage &keyRing, ThisDevice &device, AuthService &auth,
                 RoomController &room, PendingRejoin &pending, const QString &folder, QObject *parent = nullptr);

    // At the start: whether the page "/audio-transition" is to open. The record is used once, so a return that fails
    // doesn't come again.
    Task<bool> tryRejoinPendingRoomOnLaunch();

    AudioTransitionMode mode() const;

    // What the page is there for. It ends in the room or, after 50 seconds at most, at home.
    Q_INVOKABLE void resumePendingRoomRejoin();

private:
    Task<> resume();
    Task<bool> comeBack();
    Task<bool> runTransition();
    Task<bool> prepareAudioTransitionRejoin();
    Task<bool> tellService(QString call, QJsonObject body, Clock::Duration limit);
    Task<> endFloorTransition(QString action);
    Task<QString> takeFloorToken();
    void appendRejoinTraceLine(const QString &text) const;

    const Ui &m_ui;
    ServiceApi &m_api;
    SecureStorage &m_keyRing;
    ThisDevice &m_device;
    AuthService &m_auth;
    RoomController &m_room;
    PendingRejoin &m_pending;
    const QString m_tracePath; // for who has to find out why somebody didn't come back
    PendingRoomRejoin m_record;
    Scope m_resuming;
};
