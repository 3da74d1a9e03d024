/*
 * Tells the other programs who the user is and what he may do at present, and asks them for the
 * same. Each change of his data, his mutes or the room's sound sends the whole profile anew, so a
 * lost message is made good by the next one. A new connection starts introduce() and repeat() side
 * by side, while requests from others are gathered in m_askers and answered by answer().
 */
#include "OwnProfile.h"

using namespace std::chrono_literals;

OwnProfile::OwnProfile(RoomNeeds &needs, RoomConnection &connection, LocalUser &user, const Mutes &mutes,
                       const Floor &floor, RoomMessages &messages, RoomCommands &commands)
    : m_needs(needs), m_clock(needs.clock), m_connection(connection), m_user(user), m_mutes(mutes), m_floor(floor),
      m_messages(messages), m_commands(commands)
{
    connect(&user, &LocalUser::changed, this, [this] { publishOwnProfile(); });
    connect(&mutes, &Mutes::ownChanged, this, [this] {
        publishOwnProfile();
        m_commands.resyncOwnMutes();
    });
    connect(&floor, &Floor::broadcastMutedChanged, this, [this] { publishOwnProfile(); });
    connect(&connection, &RoomConnection::roomAudioOffChanged, this, [this] { publishOwnProfile(); });
    connect(&connection, &RoomConnection::connected, this, [this] {
        m_flows.run(introduce());
        m_flows.run(repeat());
    });
    connect(&connection, &RoomConnection::reconnected, this, [this] {
        publishOwnProfile();
        // The lambda is handed over uncalled: its captured `this` lives in the lambda object, not
        // in the coroutine's frame, so that object has to outlast the sleep.
        m_flows.run([this]() -> Task<> {
            co_await m_clock.sleep(500ms);
            publishOwnProfile();
        });
    });
    messages.on("floor/request_profile", [this](const RoomMessage &message) {
        // A request without a target is meant for everybody, so the user's own identity stands in
        // for it.
        if (message.content.text("target", m_user.localIdentity()) != m_user.localIdentity())
            return;
        if (!m_askers.contains(message.sender))
            m_askers << message.sender;
        // A running answer also serves those who ask during its wait: requests at 0 and 150 ms
        // both get the one message at 200 ms.
        if (!m_answering.isRunning())
            m_answering.run(answer());
    });
}

// Requests that arrive at nearly the same time are answered together, and only to those who have asked.
Task<> OwnProfile::answer()
{
    co_await m_clock.sleep(200ms);
    // The list is emptied in the same step, so whoever asks later starts a new answer.
    publishOwnProfile(std::exchange(m_askers, {}));
}

void OwnProfile::publishOwnProfile(const QStringList &to)
{
    // Nothing is kept for later, as the handler of `reconnected` sends a fresh profile anyway.
    if (!m_connection.isConnected())
        return;
    // The preference for `rejectPM` is written by ChatPrivacy, which `room` can't use.
    m_messages.send({{"type", "floor"},
                     {"action", "profile"},
                     {"from", m_user.localIdentity()},
                     {"avatar", m_user.ownAvatarUrl()},
                     {"status", m_user.localStatus()},
                     {"tp", m_user.localRole()},
                     {"rejectPM", m_needs.preferences.boolean("reject_private_messages").value_or(false)},
                     {"RT", m_user.localAccountType()},
                     {"is_registered", m_user.hasRegisteredName()},
                     {"is_reseller", m_user.localIsReseller()},
                     {"is_muted", m_connection.roomAudioOff()},
                     {"is_broadcast_muted", m_floor.broadcastMuted()},
                     {"is_chat_muted", m_mutes.localChatMuted()},
                     {"is_mic_muted", m_mutes.localMicMuted()},
                     {"is_camera_muted", m_mutes.localCameraMuted()},
                     {"is_private_muted", m_mutes.localPrivateMuted()}},
                    to);
}

void OwnProfile::sendProfileRequest(const QString &target)
{
    if (!m_connection.isConnected())
        return;
    QJsonObject request{{"type", "floor"}, {"action", "request_profile"}, {"from", m_user.localIdentity()}};
    if (target.isEmpty()) {
        m_messages.send(request);
    } else {
        // The target is also written into the message, because the receiving side compares it with
        // its own identity.
        request.insert("target", target);
        m_messages.send(request, {target});
    }
}

// Repeats the introduction some times, as the other programs may lose the first messages while they are
// still busy with the newcomer.
Task<> OwnProfile::introduce()
{
    // The profile goes out after 0, 0.5, 1, 2, 4 and 6 seconds, the mutes after 0, 1 and 6, and
    // the request for the others' profiles after 1.5. A silent join stops after the first profile.
    publishOwnProfile();
    if (m_user.join().isSilent)
        co_return;
    m_commands.resyncOwnMutes();
    co_await m_clock.sleep(500ms);
    publishOwnProfile();
    co_await m_clock.sleep(500ms);
    publishOwnProfile();
    m_commands.resyncOwnMutes();
    co_await m_clock.sleep(500ms);
    sendProfileRequest();
    co_await m_clock.sleep(500ms);
    publishOwnProfile();
    co_await m_clock.sleep(2s);
    publishOwnProfile();
    co_await m_clock.sleep(2s);
    publishOwnProfile();
    m_commands.resyncOwnMutes();
}

Task<> OwnProfile::repeat()
{
    // Has no end of its own, and runs on through a break, when publishOwnProfile() just returns.
    for (;;) {
        co_await m_clock.sleep(30s);
        publishOwnProfile();
    }
}
