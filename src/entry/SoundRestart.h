// Finishes a restart of the program that changed how it treats sound: brings the user back into his room and to his
// place on the stage. The other members hardly notice it (see room/AudioTransitions.h).
//
// Nothing begins such a restart at present, so nobody gets here. Whatever will begin one has to leave the records that
// PendingRejoin.h and chat/SavedRoomChat.h tell of.
#pragma once

#include "account/AuthService.h"
#include "entry/PendingRejoin.h"
#include "room/RoomController.h"

class SoundRestart : public QObject, public AppWide<SoundRestart>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Tavu::AudioTransitionMode mode READ mode CONSTANT) // set before the page opens

public:
    SoundRestart(const Ui &ui, ServiceApi &api, SecureStorage &keyRing, ThisDevice &device, AuthService &auth,
                 RoomController &room, PendingRejoin &pending, const QString &folder, QObject *parent = nullptr);

    // Called at the program's start. Returns whether the page "/audio-transition" has to open. The record of a restart
    // is deleted, so a failed return isn't tried again. That of a crash stays for RoomReturn.
    Task<bool> tryRejoinPendingRoomOnLaunch();

    AudioTransitionMode mode() const;

    // Brings the user back while that page is open. Then the room's screen opens, or after 50 seconds at most the home
    // screen.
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
    const QString m_tracePath; // a log for the support, which tells why somebody wasn't brought back into his room
    PendingRoomRejoin m_record;
    Scope m_resuming;
};
