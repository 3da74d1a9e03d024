/*
 * Builds the parts of a stay, connects them, and takes out at the end what has to outlive them.
 * The constructor hands the parts references to earlier ones, passes on the signals that end the
 * stay as over(), and tells the messages how to ask the service about the user's standing and
 * mutes. end() lets the features take their leave while all parts still work, gathers the leaving
 * report from these parts, and gives the media room to the caller.
 */
#include "RoomSession.h"

// Members are built in the order of their declaration in the header, whatever the order here.
// Moving one there could hand a part a reference to something that isn't built yet and that its
// constructor may already use.
RoomSession::RoomSession(RoomNeeds &needs, const RoomJoin &join, const RoomTokenResult &grant)
    : m_needs(needs), m_localUser(needs.api.addresses(), join, grant), m_standing(needs, join, grant, m_localUser),
      m_connection(needs, join, m_localUser, m_standing), m_records(m_connection),
      m_roles(m_connection, m_localUser, m_records), m_messages(needs, m_connection, m_records, m_roles),
      m_audioTransitions(needs.clock, m_localUser, m_connection, m_messages),
      m_names(needs.texts, m_connection, m_records, m_localUser), m_chatLog(needs.clock, needs.texts),
      m_mutes(needs, m_standing, m_connection, m_localUser, m_records, m_chatLog),
      m_floor(needs, m_standing, m_connection, m_messages, m_localUser, m_mutes),
      m_idleMicrophone(needs, m_connection, m_floor), m_ownCamera(needs, m_connection, m_localUser, m_mutes),
      m_cameraViewers(needs.clock, needs.ignored, m_names, m_connection, m_messages, m_ownCamera),
      m_watchedCameras(needs, m_localUser, m_connection, m_messages, m_names),
      m_ownStamp(needs.clock, m_localUser, m_standing, m_connection, m_records, m_mutes, m_floor, m_ownCamera,
                 m_audioTransitions),
      m_speakingTime(needs, m_connection, m_localUser, m_roles, m_messages, m_names, m_chatLog, m_floor),
      m_participants(needs.clock, needs.api.addresses(), m_connection, m_localUser, m_records, m_roles, m_names,
                     m_floor, m_mutes, m_messages, m_audioTransitions),
      m_commands(needs.clock, needs.texts, m_connection, m_localUser, m_names, m_messages, m_audioTransitions,
                 m_chatLog, m_floor, m_mutes),
      m_staffNotices(needs.clock, needs.texts, m_connection, m_localUser, m_roles, m_names, m_messages, m_chatLog),
      m_ownProfile(needs, m_connection, m_localUser, m_mutes, m_floor, m_messages, m_commands),
      m_arrivals(needs, m_connection, m_localUser, m_audioTransitions, m_roles, m_names, m_mutes, m_ownProfile,
                 m_commands, m_chatLog),
      m_chatTemplate(needs, m_localUser, m_standing, m_messages), m_preferredDevices(needs.devices, needs.settings)
{
    if (!isEmpty())
        m_preferredDevices.begin();
    // Several parts can end the stay, and nothing here holds back a second over() after the first.
    connect(&m_standing, &Standing::over, this, &RoomSession::over);
    connect(&m_standing, &Standing::returned, &m_messages, &RoomMessages::askForMissed);
    connect(&m_connection, &RoomConnection::lost, this, &RoomSession::over);
    connect(&m_idleMicrophone, &IdleMicrophone::exitWanted, this, &RoomSession::over);
    connect(&m_commands, &RoomCommands::removed, this, &RoomSession::removed);
    // The empty text means that there is nothing to tell; the notice for a removed user travels by
    // removed().
    connect(&m_commands, &RoomCommands::leaving, this, [this] { Q_EMIT over({}); });
    // The first function asks the service, the second gives what is known at the moment of the
    // call. Both keep `this`, which holds because m_messages is deleted with the session.
    m_messages.setInquiry(
        Matter::Standing, [this](const RoomMessage &) { return m_standing.renew(); },
        [this] { return QVariantList{m_localUser.localRole(), m_localUser.memberPermissions().toInt()}; });
    m_messages.setInquiry(
        Matter::OwnMutes, [this](const RoomMessage &) { return m_mutes.refreshOwn(); },
        [this] {
            // Two entries for each kind, in the order of MuteStatus::kinds. With the end in the
            // list, a mute that is merely prolonged gives a different list, too.
            QVariantList known;
            for (const auto &kind : MuteStatus::kinds)
                known << (m_mutes.own().*kind.mute).isOn << (m_mutes.own().*kind.mute).expiresAt;
            return known;
        });
    // The others are counted when the message arrives, not when this reader is set.
    m_messages.on("rules_change", [this](const RoomMessage &) { m_standing.renewAmong(m_connection.others().size()); });
    if (!join.isSilent && !grant.welcomeMessage.isEmpty()) {
        // The text is copied into the lambda, as `grant` belongs to the caller and may be gone
        // when the connection stands.
        connect(&m_connection, &RoomConnection::connected, this,
                [this, welcome = grant.welcomeMessage] { m_chatLog.addSystemChatMessage(welcome, "welcome"); });
    }
}

RoomSession::~RoomSession() = default;

// The order matters: the report reads its times and tokens from living parts, and is only made
// while the connection still holds its media room, which is therefore taken last.
RoomSession::End RoomSession::end()
{
    End end;
    ServiceAddresses &addresses = m_needs.api.addresses();
    // A user who never got in has nothing to take leave of, so the features aren't called then.
    if (m_connection.wasConnected()) {
        for (RoomFeature *feature : std::as_const(m_needs.features))
            feature->leaving();
    }
    // Also closed when entering has failed: the media engine may still complete it, and the user
    // would then appear in the room.
    if (m_connection.media()) {
        // Without a request, floorRelease stays empty instead of holding an address that names no
        // request.
        const QString leavingRequest = m_floor.leavingRequest();
        end.leave = {.join = m_localUser.join(),
                     .roomToken = m_standing.roomToken(),
                     .entryToken = m_connection.entryToken(),
                     .talkSeconds = m_floor.talkSeconds(),
                     .roomSeconds = m_connection.roomSeconds(),
                     .cameraSeconds = m_ownCamera.cameraSeconds(),
                     .floorRelease = leavingRequest.isEmpty() ? QString() : addresses.floorActionUrl(leavingRequest),
                     .exitReport = addresses.buildApiUrl("disconnect"),
                     .timeReport = addresses.buildApiUrl("update_user_stats")};
    }
    // Only now, as the reports go to the room's own servers.
    addresses.setApiBaseOverride({});
    // Both overrides are reset even when no report was made, so a failed entry doesn't leave them
    // to the next room.
    addresses.setKitBaseOverride({});
    end.media = m_connection.takeMediaRoom();
    return end;
}
