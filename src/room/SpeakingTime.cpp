/*
 * Keeps the seconds left for each speaker in m_left, where a missing entry means that no turn is
 * known. Changes of the stage or the tracks lead to follow(), which begins and ends turns;
 * setLeft() stores a time and starts the ticker, and tick() counts down for the lone speaker only.
 * The user's own time is sent to the others, while their reports and the staff's commands change
 * the same map.
 */
#include "SpeakingTime.h"

using namespace std::chrono_literals;

static constexpr Clock::Duration untilNewcomersListen = 500ms; // their programs are still busy

SpeakingTime::SpeakingTime(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user, const RoomRoles &roles,
                           RoomMessages &messages, const ParticipantNames &names, ChatLog &chatLog, Floor &floor)
    : m_needs(needs), m_connection(connection), m_user(user), m_roles(roles), m_messages(messages), m_names(names),
      m_chatLog(chatLog), m_floor(floor)
{
    connect(&floor, &Floor::changed, this, &SpeakingTime::follow);
    connect(&connection, &RoomConnection::tracksChanged, this, &SpeakingTime::follow);
    connect(&connection, &RoomConnection::reconnected, this, [this] {
        if (m_left.contains(m_user.localIdentity()))
            sendSpeakerTime(); // the others have counted on while the connection was broken
    });

    connect(&connection, &RoomConnection::participantJoined, this, [this](const MediaParticipant &newcomer) {
        if (!m_left.contains(m_user.localIdentity()))
            return;
        // Each newcomer restarts the wait, and one message then serves them all: two who join 300
        // ms apart are both told 500 ms after the second.
        m_newcomers << newcomer.identity;
        m_telling =
            m_needs.clock.after(untilNewcomersListen, [this] { sendSpeakerTime(std::exchange(m_newcomers, {})); });
    });

    messages.on("speaker_time", [this](const RoomMessage &message) {
        const int left = int(message.content.integer("timeRemaining"));
        // -1 is stored as unlimited, while 0 or a value such as -5 removes the entry. The time is
        // booked for the message's sender, not for the identity in its content.
        if (left == 0 || left < unlimited)
            m_left.remove(message.sender);
        else
            setLeft(message.sender, left);
        Q_EMIT changed();
    });
    messages.on("speaker_time_ended", [this](const RoomMessage &message) {
        m_left.remove(message.sender);
        Q_EMIT changed();
    });
    const auto adminOf = [this](const RoomMessage &message) {
        return m_names.participantDisplayLabel(message.sender, message.senderName);
    };
    messages.on("extend_speaker_time", [this, adminOf](const RoomMessage &message) {
        extendSpeakerTime(message.content.text("target"), int(message.content.integer("additionalTime", 60)),
                          adminOf(message));
    });
    messages.on("renew_speaker_time", [this, adminOf](const RoomMessage &message) {
        const QString target = message.content.text("target");
        renewSpeakerTime(target, int(message.content.integer("newTime", talkTimeLimitFor(target))), adminOf(message));
    });
    messages.on("talk_mode_change",
                [this](const RoomMessage &message) { showTalkModeChange(message.content.truth("is_shared", true)); });
}

QString SpeakingTime::loneSpeaker() const
{
    return m_floor.speakers().size() == 1 ? m_floor.speakers().first() : QString();
}

QString SpeakingTime::speakingTurnIdentity() const
{
    const QString lone = loneSpeaker();
    // A turn that has run down to 0 no longer counts, but an unlimited one (-1) does.
    return speakingSecondsLeft(lone) != 0 ? lone : QString();
}

int SpeakingTime::talkTimeLimitFor(const QString &identity) const
{
    return m_floor.talkTimeFor(m_roles.participantRole(identity));
}

// Somebody's turn begins when he is alone on the stage and heard. The user's own turn ends when he is no longer alone,
// or doesn't want to speak any more. A broken connection doesn't end it, and gives him no new one.
void SpeakingTime::follow()
{
    const auto isShared = m_floor.isShared();
    // A notice needs two known values in a row that differ, so the first one after entering is
    // only stored.
    if (const auto wasShared = std::exchange(m_wasShared, isShared); wasShared && isShared && wasShared != isShared)
        showTalkModeChange(*isShared);

    const QString self = m_user.localIdentity();
    const QString lone = loneSpeaker();
    const bool isHeardSelf = m_floor.micEnabled() || m_floor.broadcastMuted();
    // remove() stands last in the condition, so the end is announced only if a turn was running,
    // and only once.
    if ((lone != self || !m_floor.wantsToTalk()) && m_left.remove(self))
        m_messages.send({{"type", "speaker_time_ended"}, {"identity", self}, {"ts", m_needs.clock.msSinceEpoch()}});
    // Somebody who is joined on the stage keeps his entry. His time stands still, as tick() finds
    // no lone speaker, and goes on from there when he is alone again, unless his program has
    // reported the end.
    m_left.removeIf([&](const auto &entry) { return !m_floor.speakers().contains(entry.key()); });

    const MediaParticipant *speaker = m_connection.find(lone);
    const bool isHeard = lone == self ? isHeardSelf : speaker && speaker->hasOpenSound();
    // Set once, when the mode is first known. Somebody else who is already heard alone then gets
    // no turn here, since his remaining time is unknown until his program reports it. When he is
    // no longer alone, the value becomes empty but not unset, so that if he speaks alone later, he
    // starts with the full limit.
    if (isShared && !m_spokeBefore)
        m_spokeBefore = isHeard && lone != self ? lone : QString();
    else if (m_spokeBefore && m_spokeBefore != lone)
        m_spokeBefore = QString();
    const bool isNew = lone != m_spokeBefore.value_or(QString());
    // An existing entry, even one at 0, prevents a new turn, so closing and reopening the
    // microphone doesn't refill the time.
    if (isHeard && isNew && !m_left.contains(lone))
        setLeft(lone, talkTimeLimitFor(lone));
    Q_EMIT changed();
}

void SpeakingTime::setLeft(const QString &identity, int seconds)
{
    m_left[identity] = seconds;
    // His first second is a whole one. What others report of themselves doesn't hold up his time.
    if (!m_ticker || identity == loneSpeaker())
        m_ticker = m_needs.clock.every(1s, [this] { tick(); });
    // Covers the beginning of his turn as well as time that staff have added or renewed.
    if (identity == m_user.localIdentity())
        sendSpeakerTime();
}

void SpeakingTime::tick()
{
    const auto left = m_left.find(loneSpeaker());
    // The ticker stops only when no entries are left; setLeft() starts it again. With entries but
    // no lone speaker it runs on without counting.
    if (m_left.isEmpty()) {
        m_ticker.reset();
    } else if (left == m_left.end() || *left == unlimited || !m_connection.isConnected()) {
        return; // while the connection is broken, nobody loses time
    } else if (left.key() == m_user.localIdentity() && m_floor.awaitsPlace()) {
        return; // nor while the program keeps his microphone closed
    } else if (left.key() == m_user.localIdentity()) {
        tickOwn(*left);
    } else if (*left > 0) {
        // Another speaker's count stops at 0 and stays there until his program reports something
        // or he leaves the stage.
        --*left;
        Q_EMIT changed();
    }
}

void SpeakingTime::tickOwn(int left)
{
    // The 0 is shown for a whole second: a time of 3 goes to 2, 1 and 0, and the fourth tick gives
    // the stage back.
    if (left < 1) {
        m_chatLog.addSystemChatMessage("⏰ انتهى وقت التحدث", "mic_timer"); // Agreed: Arabic in every language
        m_floor.releaseFloor();
        return;
    }
    // Written directly, because setLeft() would restart the ticker and send the time every second.
    m_left[m_user.localIdentity()] = --left;
    // The others count along, so they need only occasional corrections: after a start at 20 they
    // are told 15, then 10, 9 and so on down to 0.
    if (left % 5 == 0 || left <= 10)
        sendSpeakerTime();
    if (left == 10 || left == 5) {
        const QString warning = m_needs.text(QString("error.mic_time_warning_%1").arg(left));
        m_chatLog.addSystemChatMessage("⏰ " + warning, "mic_timer");
    }
    Q_EMIT changed();
}

// Without a running turn this sends 0, on which the receivers drop their entry.
void SpeakingTime::sendSpeakerTime(const QStringList &to)
{
    m_messages.send({{"type", "speaker_time"},
                     {"identity", m_user.localIdentity()},
                     {"timeRemaining", speakingSecondsLeft(m_user.localIdentity())},
                     {"maxTime", m_floor.talkTimeFor(m_user.localRole())},
                     {"ts", m_needs.clock.msSinceEpoch()}},
                    to);
}

void SpeakingTime::extendSpeakerTime(const QString &identity, int seconds, const QString &admin)
{
    // Without a known turn no time is changed, but the message below still appears.
    if (m_left.contains(identity)) {
        const qint64 left = std::max(0, speakingSecondsLeft(identity)); // an unlimited time counts as 0 here
        constexpr qint64 longest = std::numeric_limits<int>::max();
        // With 40 left, 60 more give 100, and -50 gives 0 rather than a negative number that could
        // mean unlimited. The sum is 64 bits wide, so it can't overflow before it is clamped.
        setLeft(identity, seconds == unlimited ? unlimited : int(std::clamp<qint64>(left + seconds, 0, longest)));
    }
    const QString key = seconds == unlimited ? "error.time_unlimited" : "error.time_renewed";
    const QVariantMap values{
        {"seconds", QString::number(seconds)}, {"target", m_names.participantDisplayLabel(identity)}, {"admin", admin}};
    m_chatLog.addSystemChatMessage(m_needs.text(key, values), "system");
    Q_EMIT changed();
}

void SpeakingTime::renewSpeakerTime(const QString &identity, int seconds, const QString &admin)
{
    // The new time replaces the old one: with 10 left, 60 gives 60. As -1 is refused here, only
    // extendSpeakerTime() can lift the limit.
    if (identity.isEmpty() || seconds <= 0)
        return;
    // Only the speaker's own program knows for sure whether his turn is running. It tells the others when one begins.
    if (identity != m_user.localIdentity() || m_left.contains(identity))
        setLeft(identity, seconds);
    const QVariantMap values{
        {"seconds", QString::number(seconds)}, {"target", m_names.participantDisplayLabel(identity)}, {"admin", admin}};
    m_chatLog.addSystemChatMessage(m_needs.text("error.talk_time_reset", values), "system");
    Q_EMIT changed();
}

void SpeakingTime::showTalkModeChange(bool isShared)
{
    m_isTalkShared = isShared;
    m_talkModeNotice = m_needs.text(isShared ? "error.talk_mode_shared" : "error.talk_mode_individual");
    // Another change within three seconds replaces this timer, so the newer notice is shown for
    // its full time.
    m_noticeEnd = m_needs.clock.after(3s, [this] {
        m_talkModeNotice.clear();
        Q_EMIT changed();
    });
    Q_EMIT changed();
}
