// One stay in a room, from the token that the service granted to the last clean-up.
//
// Its parts are made with it and go with it, so none of them needs a reset, and nothing of an old room reaches the
// next. Each knows only parts that stand before it here. A reconnection stays in its session.
//
// LocalUser       who the user is here, and what the service lets him do
// RoomConnection  the media room, its reconnections, the present room token, who is there
// ServiceRecords  what the service says of each participant
// RoomRoles       who is staff: from the service's stamps only
// RoomMessages    the one table of messages: who may send what, and the way to its readers
// AudioTransitions  who is only away for a moment, and keeps his place
// ChatLog         the rows of the chat; a feature writes there what it has to tell
// ParticipantNames  how people are called
// Mutes           who is muted
// Floor           the stage: speakers, queue, microphone; IdleMicrophone sees to it that a speaker is heard
// OwnCamera       the user's camera; CameraViewers, who may watch it; WatchedCameras, those that he watches
// SpeakingTime    how long each speaker may still speak
// Participants    the people as lists show them
// RoomCommands    what the staff do to members, and what is obeyed of it; StaffNotices tell everybody
// OwnProfile      what the others are told of the user
// Arrivals        announces who comes and goes
// ChatTemplate    the room's look
//
// What goes on by itself during the stay (a flow, a timer, a request) is owned by a part, or by flows(). Whatever of
// it finds that the stay is over says so with over(); RoomController then ends the session when that code has
// returned.
#pragma once

#include "room/Arrivals.h"
#include "room/AudioTransitions.h"
#include "room/CameraViewers.h"
#include "room/ChatTemplate.h"
#include "room/IdleMicrophone.h"
#include "room/LeaveReports.h"
#include "room/Participants.h"
#include "room/PreferredDevices.h"
#include "room/SpeakingTime.h"
#include "room/StaffNotices.h"
#include "room/WatchedCameras.h"

class RoomSession : public QObject
{
    Q_OBJECT

public:
    // Without a join: the parts of no room, all empty.
    explicit RoomSession(RoomNeeds &needs, const RoomJoin &join = {}, const RoomTokenResult &grant = {});
    ~RoomSession() override;

    bool isEmpty() const { return m_localUser.join().roomNumber == 0; }

    LocalUser &localUser() { return m_localUser; }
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

    // The last thing before it is deleted. Somebody else closes the media room and then tells the service.
    struct End {
        std::unique_ptr<MediaRoom> media = {};
        std::optional<RoomLeave> leave = {}; // none when the media server was never asked
    };
    End end();

Q_SIGNALS:
    void over(const QString &errorText); // empty when there is nothing to tell
    void removed(const QString &notice); // by the staff; it is over soon after

private:
    RoomNeeds &m_needs;
    LocalUser m_localUser;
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
