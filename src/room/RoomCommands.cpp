/*
 * Sends the staff's commands as "floor_control" messages and carries out those that arrive. An
 * arriving command goes by its action to one of three handlers, for mutes, for removals and bans,
 * and for everything about the stage. Each handler first does what concerns every receiver, such
 * as recording a mute or asking for the floor state, and only then what concerns the addressed
 * user alone. Notices for that user all pass through tell(), which writes them into the chat log.
 */
#include "RoomCommands.h"

#include "base/Json.h"
#include "base/RemainingTime.h"
#include "base/Times.h"

using namespace std::chrono_literals;

RoomCommands::RoomCommands(Clock &clock, const Translations &texts, const RoomConnection &connection,
                           const LocalUser &user, const ParticipantNames &names, RoomMessages &messages,
                           AudioTransitions &transitions, ChatLog &chatLog, Floor &floor, Mutes &mutes)
    : m_clock(clock), m_texts(texts), m_connection(connection), m_user(user), m_names(names), m_messages(messages),
      m_transitions(transitions), m_chatLog(chatLog), m_floor(floor), m_mutes(mutes)
{
    messages.on("floor_control", [this](const RoomMessage &message) { applyFloorControlCommand(message); });
}

static bool isRemoval(const QString &action)
{
    return action == "KICK" || action.startsWith("BAN_");
}

Eventual<> RoomCommands::sendFloorControl(const QString &action, const QString &target, const QJsonObject &extras)
{
    // Comes before the sending, so the hold is already refused when the removal takes effect.
    // Receivers do the same in applyRemoval().
    if (isRemoval(action))
        m_transitions.refuseAudioTransitionHold(target);
    QJsonObject command{{"type", "floor_control"},
                        {"action", action},
                        {"target", target},
                        {"from", m_user.localIdentity()},
                        {"fromName", m_user.displayName()}};
    // Inserted last, so an extra with the same key as a standard field replaces it.
    for (auto extra = extras.begin(); extra != extras.end(); ++extra)
        command.insert(extra.key(), extra.value());
    return m_messages.send(command);
}

void RoomCommands::repeatMutes(const QString &identity, const MuteStatus &mutes, QJsonObject extras)
{
    for (const auto &kind : MuteStatus::kinds) {
        const Mute &mute = mutes.*kind.mute;
        if (!mute.isOn)
            continue;
        // `extras` is reused for each kind. Without this, a mute without an end would be sent with
        // the end of the one before it.
        extras.remove("expires_at");
        if (mute.expiresAt.isValid())
            extras.insert("expires_at", mute.expiresAt.toUTC().toString(Qt::ISODateWithMs));
        sendFloorControl("MUTE_" + QString::fromLatin1(kind.name).toUpper(), identity, extras);
    }
}

void RoomCommands::resyncOwnMutes()
{
    // Sender and target are the same here, which makes receivers take the addOwnWord() branch of
    // applyMute().
    repeatMutes(m_user.localIdentity(), m_mutes.own(), {{"resync", true}});
}

bool RoomCommands::isForUser(const RoomMessage &message) const
{
    // Before an identity is set, an empty target would otherwise equal the empty local identity.
    const QString target = message.content.text("target");
    return !target.isEmpty() && target == m_user.localIdentity();
}

void RoomCommands::applyFloorControlCommand(const RoomMessage &message)
{
    const QString action = message.content.text("action");
    if (action.startsWith("MUTE_") || action.startsWith("UNMUTE_"))
        applyMute(message);
    else if (isRemoval(action))
        applyRemoval(message);
    else
        applyStageCommand(message);
}

void RoomCommands::applyMute(const RoomMessage &message)
{
    const QString action = message.content.text("action").toLower();
    // Everything after the first underscore: "mute_chat" and "unmute_chat" both give "chat".
    const QString name = action.section(u'_', 1);
    const bool isOn = action.startsWith("mute");
    const Mute mute = isOn ? Mute{.isOn = true, .expiresAt = readCommandExpiry(message.content)} : Mute();
    const auto kinds = MuteStatus::kindsNamed(name);
    const QString target = message.content.text("target");
    // What a member says about his own mutes is kept apart from what somebody else decides about
    // him.
    if (message.sender == target)
        m_mutes.addOwnWord(target, kinds, mute);
    else
        m_mutes.decide(target, kinds, mute);

    // Everybody has recorded the mute by now. The rest changes the user's own state, which a
    // resync must not do.
    const bool isRepetition = message.content.truth("resync");
    if (isRepetition || !isForUser(message))
        return;
    const MuteStatus before = m_mutes.own();
    m_mutes.setOwn(kinds, mute);
    if (m_mutes.own() == before)
        return; // all staff repeat the mutes of somebody who comes back
    const QString what = name == "private" ? "private_chat" : name;
    tell(message, "error." + what + (isOn ? "_muted_by" : "_unmuted_by"), isOn ? "admin_alert" : "system",
         mute.expiresAt);
}

// The service decides who is on the stage. So this only makes the program ask it.
void RoomCommands::applyStageCommand(const RoomMessage &message)
{
    static const QHash<QString, QString> notices{{"GRANT_MIC", "error.mic_granted"},
                                                 {"REVOKE_MIC", "error.mic_revoked"},
                                                 {"REMOVE_FROM_QUEUE", "error.removed_from_queue"}};
    const QString action = message.content.text("action");
    if (isForUser(message)) {
        tell(message, notices.value(action), "system");
        if (action == "REVOKE_MIC")
            m_floor.revokeMicrophone();
    }
    // Also done when somebody else is addressed, since the stage may have changed for all.
    m_floor.refreshFloorState();
}

void RoomCommands::applyRemoval(const RoomMessage &message)
{
    static const QHash<QString, QString> notices{
        {"KICK", "error.kicked"}, {"BAN_DEVICE", "error.device_banned"}, {"BAN_IP", "error.ip_banned"}};
    // Must stay above the returns, as it applies to whichever member is removed, not only to the
    // user.
    m_transitions.refuseAudioTransitionHold(message.content.text("target"));
    // A ban is always followed by the command KICK. The user must be shown the ban, not the removal.
    if (!isForUser(message) || m_removal.isRunning())
        return;
    const QString action = message.content.text("action");
    // A copy that arrives late may be about his earlier stay. Whether he was allowed to come back, the service knows.
    if (message.age > std::chrono::seconds(m_connection.roomSeconds() + 1))
        return;
    const QDateTime end = action == "KICK" ? QDateTime() : readCommandExpiry(message.content);
    const QString notice = tell(message, notices.value(action), "admin_alert", end);
    // Started before removed() is emitted. While it runs, the check above drops further removals,
    // such as the KICK after a ban.
    m_removal.run([this]() -> Task<> {
        co_await m_clock.sleep(500ms);
        Q_EMIT leaving();
    });
    Q_EMIT removed(notice);
}

// A command tells the length and the end. The length is used if there is one, because the end was computed by the
// sender's clock, which may be wrong.
QDateTime RoomCommands::readCommandExpiry(const JsonRecord &command) const
{
    constexpr qint64 longest = 1'000'000'000; // in minutes; a longer time counts as without an end
    const qint64 minutes = jsonInteger(command.value("duration_minutes")).value_or(0);
    // 15 minutes give now plus 900 seconds. A missing, zero, negative or overlong length falls
    // through to `expires_at`. The upper limit also keeps the multiplication by 60 far from
    // overflowing.
    if (minutes > 0 && minutes <= longest)
        return m_clock.now().toUTC().addSecs(minutes * 60);
    return parseFlexibleDateTime(command.value("expires_at"));
}

QString RoomCommands::tell(const RoomMessage &message, const QString &key, const QString &type, const QDateTime &end)
{
    const QString actor = m_names.participantDisplayLabel(message.sender, message.senderName);
    // Returns the text exactly as logged, so that applyRemoval() can pass the same words on with
    // removed().
    const QString notice = appendRemainingTime(m_clock, m_texts, m_texts.text(key, {{"name", actor}}), end);
    m_chatLog.addSystemChatMessage(notice, type);
    return notice;
}
