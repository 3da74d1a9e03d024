#include "RoomMessages.h"

#include "RoomConnection.h"
#include "RoomNeeds.h"
#include "RoomRoles.h"
#include "ServiceRecords.h"
#include "base/Identity.h"
#include "base/Json.h"
#include "ui/Ui.h"

using namespace std::chrono_literals;

namespace {

using Right = bool (*)(const RoomMessage &);

// For messages that only the service could send.
bool nobody(const RoomMessage &)
{
    return false;
}
bool anybody(const RoomMessage &)
{
    return true;
}
bool staff(const RoomMessage &message)
{
    return message.isFromStaff;
}
bool superior(const RoomMessage &message)
{
    return message.mayOrder;
}

// A gift covers everybody's chat for a while, and guests can neither give one nor win a prize.
bool giver(const RoomMessage &message)
{
    return message.mayGive;
}

// Members can only report their own turns.
bool ownTurn(const RoomMessage &message)
{
    return message.content.text("identity", message.sender) == message.sender;
}
bool ownTransition(const RoomMessage &message)
{
    return message.content.text("identity") == message.sender;
}
bool ownProfile(const RoomMessage &message)
{
    return message.content.text("from") == message.sender;
}
// Members repeat their own mutes, so that newcomers learn of them.
bool superiorOrOwnMute(const RoomMessage &message)
{
    return message.mayOrder || (message.content.truth("resync") && message.content.text("target") == message.sender);
}

const QString noTopic = "";
const QString chat = "chat";
const QString floorTopic = "floor";
const QString floorControl = "floor_control";
const QString competition = "competition";
constexpr qsizetype longestOnChat = 16'384; // in bytes; receivers drop longer messages

// What happens with a message whose sender is unknown or lacks the right to send it.
struct Otherwise {
    std::optional<Matter> asksAbout = {};
    bool isShown = false; // only when the sender is unknown
};
constexpr Otherwise asksAbout(Matter matter)
{
    return {.asksAbout = matter};
}
constexpr Otherwise isShown{.isShown = true};
constexpr Limit mostUnsignedNotices{5, 60s};
constexpr std::chrono::milliseconds longestAge = 1h;
constexpr Clock::Duration copiesComeWithin = 10min;

using Lasting = Outbox::Lasting;
constexpr Lasting once{};
// Until those who were away for some minutes are back
constexpr Lasting lasts{.time = 5min};
// The same for what the user can send again himself: he is told at once that it wasn't sent.
constexpr Lasting written{.time = 5min, .waits = false};
constexpr Lasting chatText{.time = 5min, .waits = false, .isPaced = true, .isReadAgain = true};
constexpr Lasting voicePiece{.time = 5min, .waits = false, .isReadAgain = true};
constexpr Lasting untilGone{.time = 5min, .isUntilGone = true};
constexpr Lasting shortly{.time = 1min}; // the longest poll takes a minute, and the stage changes by the minute
constexpr Lasting asked{.time = 1min, .waits = false}; // in a poll
constexpr Lasting paid{.time = 60min}; // many gifts in a row wait for each other

// What a message decides. It is out of date after a later one that decides the same, whoever has sent that.
using Decides = QStringList (*)(const JsonRecord &);

QStringList nothing(const JsonRecord &)
{
    return {};
}
QStringList mutes(const JsonRecord &order)
{
    QStringList all;
    const QString name = order.text("action").section(u'_', 1).toLower();
    for (const auto &kind : MuteStatus::kindsNamed(name))
        all << "mute " + QLatin1String(kind.name) + u' ' + order.text("target");
    return all;
}
QStringList place(const JsonRecord &order)
{
    return {"place " + order.text("target")};
}
QStringList look(const JsonRecord &)
{
    return {"look"};
}
QStringList pollState(const JsonRecord &message)
{
    return {"poll " + message.text("pollId", message.value("poll")["id"].toString())};
}

struct Kind {
    QStringList topics; // the message is sent on each of these
    Right right;        // who may send it
    Limit limit = {};   // how many each member may send
    Lasting lasting = once;
    Otherwise otherwise = {};
    Decides decides = nothing;
    QStringList alsoTakenFrom = {};
    MediaMessage::Delivery delivery = MediaMessage::Reliable;

    bool travelsOn(const QString &topic) const { return topics.contains(topic) || alsoTakenFrom.contains(topic); }
};

Kind order(Right right, Matter matter, Lasting lasting, Decides decides = nothing)
{
    return {{noTopic}, right, {40, 30s}, lasting, asksAbout(matter), decides, {floorControl}};
}
const Kind removal = order(superior, Matter::Standing, untilGone);
const Kind mute = order(superiorOrOwnMute, Matter::OwnMutes, lasts, mutes);
const Kind unmute = order(superior, Matter::OwnMutes, lasts, mutes);
const Kind stageOrder = order(superior, Matter::Stage, shortly, place);

// The kinds of messages, by `type`, or by `type` and `action` where the rights depend on the action.
const QHash<QString, Kind> &kinds()
{
    static const QHash<QString, Kind> table{
        // Chat. Deletions also depend on who wrote the message; their reader checks that.
        {"chat", {{chat}, anybody, {60, 30s}, chatText}},
        {"delivery_receipt", {{chat}, anybody, {300, 30s}, lasts}},
        {"read_receipt", {{chat}, anybody, {300, 30s}, lasts}},
        {"reaction", {{chat}, anybody, {100, 60s}, lasts}},
        {"delete_message", {{chat}, anybody, {100, 60s}, lasts}},
        {"private_chat_identity", {{chat}, anybody, {40, 60s}, lasts}},
        {"clear_all_messages", {{chat}, staff, {3, 30s}}},
        {"voice", {{chat}, anybody, {10, 30s}}},
        {"voice_chunk", {{chat}, anybody, {600, 60s}, voicePiece}},
        {"voice_complete", {{chat}, anybody, {30, 30s}, voicePiece}},

        // Cameras: messages between the owner and his viewers. Both sides agree again after a break.
        {"camera_view_request", {{chat}, anybody, {10, 30s}}},
        {"camera_view_response", {{chat}, anybody, {10, 30s}}},
        {"camera_view_revoke", {{chat}, anybody, {10, 30s}}},
        {"camera_view_stop", {{chat}, anybody, {10, 30s}}},

        // Commands to members
        {"floor_control/KICK", removal},
        {"floor_control/BAN_DEVICE", removal},
        {"floor_control/BAN_IP", removal},
        {"floor_control/MUTE_CHAT", mute},
        {"floor_control/MUTE_MIC", mute},
        {"floor_control/MUTE_CAMERA", mute},
        {"floor_control/MUTE_PRIVATE", mute},
        {"floor_control/MUTE_ALL", mute},
        {"floor_control/UNMUTE_CHAT", unmute},
        {"floor_control/UNMUTE_MIC", unmute},
        {"floor_control/UNMUTE_CAMERA", unmute},
        {"floor_control/UNMUTE_PRIVATE", unmute},
        {"floor_control/UNMUTE_ALL", unmute},
        {"floor_control/GRANT_MIC", stageOrder},
        {"floor_control/REVOKE_MIC", stageOrder},
        {"floor_control/REMOVE_FROM_QUEUE", stageOrder},

        // The stage, and how long somebody may speak. The speaker's program repeats his time by itself.
        {"floor_state", {{"floor_state"}, nobody, {}, once, asksAbout(Matter::Stage)}},
        {"speaker_time", {{floorControl, chat}, ownTurn, {60, 30s}}},
        {"speaker_time_ended", {{floorControl, chat}, ownTurn, {20, 30s}}},
        {"extend_speaker_time", {{floorControl, chat}, superior, {20, 30s}, shortly}},
        {"renew_speaker_time", {{floorControl, chat}, superior, {20, 30s}, shortly}},
        {"talk_mode_change", {{noTopic}, staff, {5, 30s}, once, asksAbout(Matter::Stage)}},
        {"audio_profile_transition", {{floorControl}, ownTransition, {10, 30s}, once, {}, nothing, {noTopic}}},
        {"audio_profile_transition_end", {{floorControl}, ownTransition, {10, 30s}, once, {}, nothing, {noTopic}}},

        // Who somebody is. His program repeats it by itself.
        {"floor/profile", {{floorTopic}, ownProfile, {40, 30s}, once, {}, nothing, {}, MediaMessage::Lossy}},
        {"floor/request_profile", {{floorTopic}, anybody, {20, 30s}, once, {}, nothing, {}, MediaMessage::Lossy}},
        // Staff have changed what the room's members may do. Who was away asks the service anyway when he is back.
        {"rules_change", {{floorControl}, staff, {10, 30s}}},
        {"role_change", {{"role_update"}, nobody, {}, once, asksAbout(Matter::Standing)}},

        // Who was away asks the others for what he has missed.
        {"repeat_missed", {{floorControl}, anybody, {10, 30s}}},

        // Notices. A warning depends on the roles of both sides; its reader compares them. The service has it on record
        // before it is sent, so it waits.
        {"admin_notification", {{"admin_notification"}, staff, {20, 30s}, lasts, isShown}},
        {"system_notification", {{floorControl}, staff, {40, 30s}, lasts, isShown}},
        {"public_message", {{floorControl}, staff, {3, 30s}, written}},
        {"admin_broadcast", {{floorControl}, nobody, {}, once, isShown}},
        {"user_warning", {{floorControl}, anybody, {3, 60s}, lasts, isShown, nothing, {chat, noTopic}}},
        {"template_update", {{floorControl}, staff, {10, 30s}, lasts, asksAbout(Matter::Theme), look}},

        // Activities. A poll can be closed by its creator and by staff; its reader checks that.
        {"poll_create", {{floorControl}, staff, {3, 30s}, asked, {}, pollState}},
        {"poll_vote", {{floorControl}, anybody, {40, 30s}, asked}},
        {"poll_close", {{floorControl}, anybody, {6, 30s}, shortly, {}, pollState}},
        {"poll_results", {{floorControl}, anybody, {6, 30s}, lasts, {}, pollState}},
        {"lucky_wheel_win", {{floorControl}, giver, {3, 30s}, lasts}},
        {"gift_sent", {{"gift"}, giver, {15, 30s}, paid}},
        {"gift_balance_updated", {{"gift"}, nobody, {}, once, asksAbout(Matter::Wallet)}},
        {"competition_started", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"question_countdown", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"question_broadcast", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        // Comes with each answer; ignored, as the host asks the service for the number.
        {"answer_count_update", {{competition}, nobody}},
        {"question_results", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"question_generating", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"auto_run_started", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"final_results", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"competition_ended", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
    };
    return table;
}

// The limit for the user's own messages. It is two seconds longer, as messages may catch up with each other on the way.
Limit ownLimit(const Kind &kind)
{
    return {kind.limit.count, kind.limit.span + 2s};
}

const Kind *find(const QString &type)
{
    const auto kind = kinds().constFind(type);
    return kind == kinds().constEnd() ? nullptr : &*kind;
}

// The message's key in the table.
QString nameOf(const QJsonObject &message)
{
    const QString type = message["type"].toString();
    return find(type) ? type : type + u'/' + message["action"].toString();
}

// Agreed: an unknown topic counts as no topic.
QString knownTopic(const QString &topic)
{
    static const QSet<QString> topics = [] {
        QSet<QString> all;
        for (const Kind &kind : kinds())
            all += QSet<QString>(kind.topics.begin(), kind.topics.end());
        return all;
    }();
    return topics.contains(topic) ? topic : noTopic;
}

qint64 numberOf(const RoomMessage &message)
{
    return message.content.integer("number");
}

// Staff may order nothing from those who don't stand below them, and yet the service may have done what they say: the panel
// lets them lift the mute of another one. And the stage can have administrators of its own, whom the other members' programs
// don't know.
bool mayCauseQuestion(const RoomMessage &message, Matter matter)
{
    return message.isFromStaff || matter == Matter::Stage;
}

// Members repeat their own mutes often, so that newcomers learn of them. That decides nothing.
bool isReminder(const RoomMessage &message)
{
    return message.content.truth("resync");
}

} // namespace

RoomMessages::RoomMessages(const RoomNeeds &needs, RoomConnection &connection, const ServiceRecords &records,
                           const RoomRoles &roles)
    : m_ui(needs), m_ignored(needs.ignored), m_connection(connection), m_records(records), m_roles(roles),
      m_taken(needs.clock), m_outbox(needs.clock, connection), m_inquiries(needs.clock)
{
    connect(&connection, &RoomConnection::messageReceived, this, &RoomMessages::receive);
    on("repeat_missed", [this](const RoomMessage &message) {
        const std::chrono::milliseconds since(message.content.integer("since"));
        m_outbox.sendAgain(message.sender, m_ui.clock.elapsed() - message.age - std::clamp(since, 0ms, longestAge));
    });
}

void RoomMessages::askForMissed()
{
    const auto now = m_ui.clock.elapsed();
    // What was asked for a moment ago may have been lost in the next break.
    const bool isSure = !m_askedForMissedAt || now - *m_askedForMissedAt > 1min;
    m_missedSince = isSure ? m_connection.unsureSince() : std::min(m_missedSince, m_connection.unsureSince());
    m_askedForMissedAt = now;
    send({{"type", "repeat_missed"}, {"since", qint64((now - m_missedSince).count())}});
}

QHash<QString, QStringList> RoomMessages::kindsAndTopics()
{
    QHash<QString, QStringList> all;
    for (const auto &[name, kind] : kinds().asKeyValueRange())
        all[name] = kind.topics + kind.alsoTakenFrom;
    return all;
}

void RoomMessages::on(const QString &type, Reader reader)
{
    const QStringList names = kinds().keys();
    const bool isKnown = find(type) || std::any_of(names.begin(), names.end(),
                                                   [&](const QString &name) { return name.startsWith(type + u'/'); });
    if (!isKnown)
        qFatal("No row in the table of RoomMessages: %s", qUtf8Printable(type));
    m_readers[type].append(std::move(reader));
}

bool RoomMessages::isTooMuch(const QString &type, const QStringList &to) const
{
    return m_outbox.isTooMuch(type, to, ownLimit(*find(type)));
}

static Eventual<> failed(Failure::Kind kind, const QString &message)
{
    Eventual<> result;
    result.fail(std::make_exception_ptr(FailureError({.kind = kind, .message = message})));
    return result;
}

Eventual<> RoomMessages::send(const QJsonObject &message, const QStringList &to)
{
    const QString name = nameOf(message);
    const Kind *kind = find(name);
    Q_ASSERT_X(kind, "RoomMessages", "a message without a row in the table");
    if (!m_connection.media())
        return failed(Failure::RoomDisconnected, "there is no room");
    // The others would ignore this message. The user may have lost the right while he was asked whether he is sure.
    const RoomMessage own = signedBy(m_connection.media()->self().identity, name, message);
    const auto matter = kind->otherwise.asksAbout;
    if (!kind->right(own) && !(matter && mayCauseQuestion(own, *matter)))
        return failed(Failure::NotPermitted, "no right to send " + name);
    const Lasting lasting = isReminder(own) ? once : kind->lasting;
    const bool waits = lasting.time > 0s && lasting.waits;
    if (!waits && m_connection.isConnected() && isTooMuch(name, to)) {
        m_ui.refuse("warning.rate_limited");
        return failed(Failure::RateLimited, "too many of " + name);
    }
    remember(own);
    return m_outbox.send({.kind = name,
                          .message = message,
                          .to = to,
                          .topics = kind->topics,
                          .delivery = kind->delivery,
                          .limit = ownLimit(*kind),
                          .lasting = lasting,
                          .decides = isReminder(own) ? QStringList() : kind->decides(own.content)});
}

RoomMessage RoomMessages::signedBy(const QString &sender, const QString &type, const QJsonObject &content) const
{
    const JsonRecord values(content);
    const MediaParticipant *participant = m_connection.find(sender);
    const bool isFromStaff = m_roles.isStaff(sender);
    const QString target = values.text("target");
    const bool isAbove = RoomRoles::canRoleActOn(m_roles.participantRole(sender), m_roles.participantRole(target));
    return {.type = type,
            .content = values,
            .sender = sender,
            .senderName = participant ? participant->name : QString(),
            .isFromStaff = isFromStaff,
            .mayGive = !m_records.isGuest(sender) && !m_ignored.isUserIgnored(sender),
            .mayOrder = isFromStaff && target != sender && isAbove,
            .age = std::clamp(std::chrono::milliseconds(values.integer("age")), 0ms, longestAge)};
}

void RoomMessages::receive(const MediaMessage &packet)
{
    const QString topic = knownTopic(packet.topic);
    if (topic == chat && packet.payload.size() > longestOnChat)
        return;
    const QJsonObject content = decodeJson(packet.payload).toObject();
    const QString name = nameOf(content);
    const Kind *kind = find(name);
    if (!kind || !kind->travelsOn(topic))
        return;

    try {
        RoomMessage message = signedBy(packet.sender, name, content);
        const bool isSigned = !message.sender.isEmpty();
        if (isSigned && kind->right(message) && !isOverruled(message)) {
            message.isCopy = isCopy(message, topic);
            const bool isWanted = !message.isCopy || kind->lasting.isReadAgain;
            // What comes late, after a break, must not keep out what is sent now.
            const QString taken = name + (message.age > 0ms ? "\nlate " : "\n") + message.sender;
            if (isWanted && m_taken.take(taken, kind->limit)) {
                remember(message);
                read(message);
            }
        } else if (!mayConcernUser(message)) {
            return;
        } else if (const auto matter = kind->otherwise.asksAbout) {
            // A signed message without the right to it is normally ignored.
            if (!isSigned || mayCauseQuestion(message, *matter))
                m_inquiries.ask(*matter, message);
        } else if (kind->otherwise.isShown && !isSigned && m_taken.take({}, mostUnsignedNotices)) {
            Q_EMIT unsignedNotice(message.content.text("text"));
        }
    } catch (const FailureError &) {
        // A value has an unexpected type, so the sender's program uses another format. The message is dropped.
    }
}

void RoomMessages::read(const RoomMessage &message)
{
    auto readers = m_readers.value(message.type);
    if (const QString type = message.content.text("type"); type != message.type)
        readers += m_readers.value(type);
    for (const Reader &read : readers)
        read(message);
}

// Somebody's program may repeat a decision after a break that others have changed meanwhile.
bool RoomMessages::isOverruled(const RoomMessage &message) const
{
    const auto madeAt = m_ui.clock.elapsed() - message.age;
    const QStringList decided = find(message.type)->decides(message.content);
    return message.age > 0ms && std::ranges::any_of(decided, [&](const QString &one) {
               return m_decidedAt.value(one, Clock::Duration::min()) > madeAt;
           });
}

void RoomMessages::remember(const RoomMessage &message)
{
    const auto now = m_ui.clock.elapsed();
    if (now - m_forgotAt > copiesComeWithin) {
        const auto isOld = [&](const auto &known) { return now - *known > copiesComeWithin; };
        m_known.removeIf(isOld);
        m_decidedAt.removeIf(isOld);
        m_forgotAt = now;
    }
    if (const qint64 number = numberOf(message); number != 0) {
        m_known[{message.sender, number}] = now;
        m_outbox.noteNumbers(message.sender);
    }
    const QStringList decided = isReminder(message) ? QStringList() : find(message.type)->decides(message.content);
    for (const QString &one : decided)
        m_decidedAt[one] = now - message.age;
}

// A message that names somebody else doesn't concern the user. Changes of the stage concern everybody.
bool RoomMessages::mayConcernUser(const RoomMessage &message) const
{
    if (find(message.type)->otherwise.asksAbout == Matter::Stage)
        return true;
    const QString &own = m_connection.media()->self().identity;
    const auto ownId = userIdFromIdentity(own);
    bool namesSomebody = false;
    for (const char *key : {"target", "target_identity", "to"}) {
        const QString named = message.content.text(QLatin1String(key));
        if (named == own)
            return true;
        namesSomebody |= !named.isEmpty();
    }
    for (const char *key : {"user_id", "target_user_id"}) {
        const qint64 named = message.content.integer(QLatin1String(key));
        if (named > 0 && ownId == named)
            return true;
        namesSomebody |= named > 0;
    }
    return !namesSomebody;
}

// Some messages are sent on two topics, for older programs that listen to only one of them. Those of older programs
// have no number, and their second copy is known by its content.
bool RoomMessages::isCopy(const RoomMessage &message, const QString &topic)
{
    if (const qint64 number = numberOf(message); number != 0)
        return m_known.contains({message.sender, number});
    if (find(message.type)->topics.size() < 2)
        return false;
    const auto keyOf = [&](const QString &key) { return message.content.value(key).toVariant().toString(); };
    const Copy copy{QStringList{message.type, message.sender, keyOf("target"), keyOf("ts")}.join(u'\n'), topic};
    const auto first = std::find_if(m_firstCopies.begin(), m_firstCopies.end(), [&](const Copy &known) {
        return known.message == copy.message && known.topic != copy.topic;
    });
    if (first != m_firstCopies.end()) {
        m_firstCopies.erase(first);
        return true;
    }
    m_firstCopies.append(copy);
    if (m_firstCopies.size() > 50)
        m_firstCopies.removeFirst();
    return false;
}
