// One stay in a room, from the service's token to the last clean-up.
//
// Its parts are created with it and deleted with it. So none of them needs a reset, and nothing of an old
// room can reach the next. Each part knows only parts that stand before it in this list. A reconnection
// doesn't change the session.
//
// LocalUser       who the user is here, and what the service lets him do
// Standing        asks the service for that, and whether he may still be here; the present room token
// RoomConnection  the media room, its reconnections, who is there
// ServiceRecords  what the service says of each participant
// RoomRoles       who is staff, by the service's records only
// RoomMessages    the one table of messages: who may send what, and the way to its readers; its Outbox sends it again
//                 to whoever has missed it
// AudioTransitions  who is only away for a moment, and keeps his place
// ChatLog         the rows of the chat; features write there what they have to tell
// ParticipantNames  the people's names
// Mutes           who is muted
// Floor           the stage: speakers, queue, and the user's Microphone; IdleMicrophone notices a speaker who isn't heard
// OwnCamera       the user's camera; CameraViewers, who may watch it; WatchedCameras, those that he watches
// OwnStamp        sees to it that the others know his present role and mutes
// SpeakingTime    how long each speaker may still speak
// Participants    the people as lists show them
// RoomCommands    commands of the staff to members; StaffNotices tell everybody
// OwnProfile      what the others are told about the user
// Arrivals        announces who comes and leaves
// ChatTemplate    the room's look
//
// Whatever runs by itself during the stay (a flow, a timer, a request) is owned by a part, or by flows(). Such code
// must not end the session itself, as it would be deleted while it runs. It emits over(), and RoomController ends the
// session once that code has returned.
#pragma once

#include "room/Arrivals.h"
#include "room/AudioTransitions.h"
#include "room/CameraViewers.h"
#include "room/ChatTemplate.h"
#include "room/IdleMicrophone.h"
#include "room/LeaveReports.h"
#include "room/OwnStamp.h"
#include "room/Participants.h"
#include "room/PreferredDevices.h"
#include "room/SpeakingTime.h"
#include "room/StaffNotices.h"
#include "room/WatchedCameras.h"

class RoomSession : public QObject
{
    Q_OBJECT

public:
    // Without a `join`: an empty session, for the time outside of rooms.
    explicit RoomSession(RoomNeeds &needs, const RoomJoin &join = {}, const RoomTokenResult &grant = {});
    ~RoomSession() override;

    bool isEmpty() const { return m_localUser.join().roomNumber == 0; }

    LocalUser &localUser() { return m_localUser; }
    Standing &standing() { return m_standing; }
    RoomConnection &connection() { return m_connection; }
    const ServiceRecords &records() const { return m_records; }
    RoomRoles &roles() { return m_roles; }
    RoomMessages &messages() { return m_messages; }
    AudioTransitions &audioTransitions() { return m_audioTransitions; }
    const ParticipantNames &names() const { return m_names; }
    ChatLog &chatLog() { return m_chatLog; }
    Mutes &mutes() { return m_mutes; }
    Floor &floor() { return m_floor; }
    IdleMicrophone &idleMicrophone() { return m_idleMicrophone; }
    OwnCamera &ownCamera() { return m_ownCamera; }
    CameraViewers &cameraViewers() { return m_cameraViewers; }
    WatchedCameras &watchedCameras() { return m_watchedCameras; }
    SpeakingTime &speakingTime() { return m_speakingTime; }
    RoomCommands &commands() { return m_commands; }
    StaffNotices &staffNotices() { return m_staffNotices; }
    OwnProfile &ownProfile() { return m_ownProfile; }
    Participants &participants() { return m_participants; }
    ChatTemplate &chatTemplate() { return m_chatTemplate; }
    Scope &flows() { return m_flows; }

    // To be called last, before the session is deleted. The caller has to close the media room and then send
    // the report to the service.
    struct End {
        std::unique_ptr<MediaRoom> media = {};
        std::optional<RoomLeave> leave = {}; // empty when the media server was never asked
    };
    End end();

Q_SIGNALS:
    void over(const QString &errorText); // the stay has ended; `errorText` is empty when there is nothing to tell
    void removed(const QString &notice); // the staff have removed the user; over() follows soon

private:
    RoomNeeds &m_needs;
    LocalUser m_localUser;
    Standing m_standing;
    RoomConnection m_connection;
    ServiceRecords m_records;
    RoomRoles m_roles;
    RoomMessages m_messages;
    AudioTransitions m_audioTransitions;
    ParticipantNames m_names;
    ChatLog m_chatLog;
    Mutes m_mutes;
    Floor m_floor;
    IdleMicrophone m_idleMicrophone;
    OwnCamera m_ownCamera;
    CameraViewers m_cameraViewers;
    WatchedCameras m_watchedCameras;
    OwnStamp m_ownStamp;
    SpeakingTime m_speakingTime;
    Participants m_participants;
    RoomCommands m_commands;
    StaffNotices m_staffNotices;
    OwnProfile m_ownProfile;
    Arrivals m_arrivals;
    ChatTemplate m_chatTemplate;
    PreferredDevices m_preferredDevices;
    Scope m_flows;
};
