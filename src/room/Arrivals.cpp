#include "Arrivals.h"

#include "base/Identity.h"
#include "room/SoundEffectsPlayer.h"

using namespace std::chrono_literals;

Arrivals::Arrivals(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user,
                   const AudioTransitions &transitions, const RoomRoles &roles, const ParticipantNames &names,
                   const Mutes &mutes, OwnProfile &profile, RoomCommands &commands, ChatLog &chatLog)
    : m_needs(needs), m_clock(needs.clock), m_connection(connection), m_user(user), m_transitions(transitions),
      m_roles(roles), m_names(names), m_mutes(mutes), m_profile(profile), m_commands(commands), m_chatLog(chatLog)
{
    connect(&connection, &RoomConnection::participantJoined, this, &Arrivals::onParticipantJoined);
    connect(&connection, &RoomConnection::participantLeft, this, &Arrivals::onParticipantDisconnected);
    connect(&connection, &RoomConnection::participantChanged, this, &Arrivals::onParticipantChanged);
}

void Arrivals::onParticipantJoined(const MediaParticipant &participant)
{
    // The public chat says who has left and who has come. In the conversation with him nothing else tells that it is
    // he.
    if (const QString news = noteName(participant); !news.isEmpty())
        tellPrivately(participant.identity, news);
    // People who were in the room before the user, or came while his connection was broken, aren't announced.
    if (!m_connection.isConnected() || isHiddenParticipant(participant.identity))
        return;
    if (!m_transitions.isInAudioTransition(participant.identity) && !m_connection.isReturning(participant.identity))
        m_flows.run(announceJoinLeave(participant.name, participant.identity, true, participant.metadata));
    m_flows.run(greet(participant.identity));
}

void Arrivals::onParticipantDisconnected(const MediaParticipant &participant)
{
    if (m_connection.isConnected() && !isHiddenParticipant(participant.identity) &&
        !m_transitions.isInAudioTransition(participant.identity))
        m_flows.run(announceJoinLeave(participant.name, participant.identity, false, participant.metadata));
}

// Waits a little before each message, as the newcomer's program may still be busy with its start.
Task<> Arrivals::greet(QString identity)
{
    co_await m_clock.sleep(300ms);
    m_profile.publishOwnProfile({identity});
    co_await m_clock.sleep(100ms);
    remindOfMutes(identity);
    co_await m_clock.sleep(400ms);
    m_profile.sendProfileRequest(identity);
}

// Repeats the newcomer's mutes, in case he has left and come back to get rid of them. Only staff do this, as other
// programs ignore such commands from anybody else.
void Arrivals::remindOfMutes(const QString &identity)
{
    if (m_roles.isStaff(m_user.localIdentity()))
        m_commands.repeatMutes(identity, m_mutes.decided(identity));
}

Task<> Arrivals::announceJoinLeave(QString name, QString identity, bool joined, QString metadata)
{
    const QString label = m_names.participantDisplayLabel(identity, name);
    if (m_needs.settings.showJoinLeaveNotifications())
        m_needs.tell(joined ? "error.user_joined" : "error.user_left", {{"name", label}});
    if (!m_needs.settings.showJoinLeaveMessages())
        co_return;
    const auto supporter = co_await findSupporterPresence(identity, metadata, label);
    const QString text = m_needs.text(joined ? "error.user_joined" : "error.user_left", {{"name", label}});
    ChatMessage line = m_chatLog.newSystemMessage(text, joined ? "join" : "leave");
    if (supporter) {
        line.systemMessageType += "_supporter";
        line.data = QVariant::fromValue(*supporter);
    }
    m_chatLog.append(line);
    const QString sound = supporter ? (joined ? "Gjoin.mp3" : "Gleave.mp3") : (joined ? "in.mp3" : "leave.mp3");
    if (!isInCrowd(sound))
        m_needs.sounds.playSoundEffect(sound, SoundEffectsPlayer::FromTheRoom);
}

// Somebody who enters once more, under another name, doesn't leave in between. Without these lines his private
// conversations would seem to be somebody else's.
void Arrivals::onParticipantChanged(const MediaParticipant &participant)
{
    const QString news = noteName(participant);
    if (news.isEmpty())
        return;
    m_chatLog.addSystemChatMessage(news, "system");
    tellPrivately(participant.identity, news);
}

// Returns the sentence that he has another name than before; empty when he hasn't.
QString Arrivals::noteName(const MediaParticipant &participant)
{
    const QString &identity = participant.identity;
    if (participant.name.trimmed().isEmpty() || isHiddenParticipant(identity))
        return {};
    const QString name = m_names.participantDisplayLabel(identity, participant.name);
    const QString before = std::exchange(m_lastNames[identity], name);
    if (before.isEmpty() || name == before)
        return {};
    return m_needs.text("error.user_renamed", {{"before", before}, {"name", name}});
}

// Writes into the user's conversation with this member.
void Arrivals::tellPrivately(const QString &identity, const QString &text)
{
    ChatMessage line = m_chatLog.newSystemMessage(text, "system");
    line.senderIdentity = identity;
    line.isPrivate = line.isRead = true;
    m_chatLog.append(line);
}

// When many people come or leave at once, their sound is played only once.
bool Arrivals::isInCrowd(const QString &sound)
{
    const Clock::Duration now = m_clock.elapsed();
    const auto latest = m_latest.find(sound);
    const bool isInCrowd = latest != m_latest.end() && now - *latest < 2s;
    m_latest[sound] = now;
    return isInCrowd;
}

// The room doesn't know the top supporters itself, so it asks its features.
Task<std::optional<SupporterPresence>> Arrivals::findSupporterPresence(QString identity, QString metadata, QString name)
{
    const qint64 userId = userIdFromIdentity(identity).value_or(readServiceRecord(metadata, identity).userId);
    const auto features = m_needs.features;
    for (RoomFeature *feature : features) {
        if (auto presence = co_await feature->findSupporterPresence(userId, name))
            co_return presence;
    }
    co_return std::nullopt;
}
