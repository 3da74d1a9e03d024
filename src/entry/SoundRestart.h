// The second half of a restart that changes how the program treats sound. It brings the user back into his room and to
// his place on the stage, and the others hardly notice (room/AudioTransitions.h).
//
// This program treats all sound alike and never begins such a restart. It finishes one whose record it finds.
#pragma once

#include "account/AuthService.h"
#include "entry/PendingRejoin.h"
#include "room/RoomController.h"

class SoundRestart : public QObject, public AppWide<SoundRestart>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Tavu::AudioTransitionMode mode READ mode CONSTANT) // known before the page opens

public:
    SoundRestart(const Ui &ui, ServiceApi &api, SecureStorage &keyRing, ThisDevice &device, AuthService &auth,
                 RoomController &room, PendingRejoin &pending, const QString &folder, QObject *parent = nullptr);

    // At the start: whether the page "/audio-transition" is to open. The record is deleted, so a return that fails
    // isn't tried again.
    Task<bool> tryRejoinPendingRoomOnLaunch();

    AudioTransitionMode mode() const;

    // Does what that page is there for. It ends in the room or, after 50 seconds at most, on the home screen.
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
    const QString m_tracePath; // a log for support: it tells why somebody didn't come back into his room
    PendingRoomRejoin m_record;
    Scope m_resuming;
};
