#include "RoomMessages.h"

#include "RoomConnection.h"
#include "RoomRoles.h"
#include "base/Json.h"

using namespace std::chrono_literals;

namespace {

using Right = bool (*)(const RoomMessage &);

bool anybody(const RoomMessage &) { return true; }
bool service(const RoomMessage &message) { return message.isFromService(); }
bool staff(const RoomMessage &message) { return message.isFromStaff; }
bool authority(const RoomMessage &message) { return message.isFromAuthority(); }

// A member may tell of himself, not of others.
bool ownTurn(const RoomMessage &message)
{
    return !message.isFromService() && message.content.text("identity", message.sender) == message.sender;
}
bool ownTransition(const RoomMessage &message)
{
    return message.isFromService() || message.content.text("identity") == message.sender;
}
bool ownProfile(const RoomMessage &message)
{
    return message.isFromService() || message.content.text("from") == message.sender;
}
// Members repeat their own mutes, so that newcomers see them.
bool authorityOrOwnMute(const RoomMessage &message)
{
    return message.isFromAuthority()
        || (message.content.truth("resync") && message.content.text("target") == message.sender);
}

const QString noTopic = "";
const QString chat = "chat";
const QString floorTopic = "floor";
const QString floorControl = "floor_control";
constexpr qsizetype longestOnChat = 16'384; // bytes; receivers drop what is longer

// So many of a member's are taken in that time; none of them: as many as come.
struct Limit {
    int count = 0;
    std::chrono::seconds span = {};
};

struct Kind {
    QStringList topics; // sent on each of these
    Right right;        // who may send it
    QStringList alsoTakenFrom = {};
    MediaMessage::Delivery delivery = MediaMessage::Reliable;
    Limit limit = {};

    bool travelsOn(const QString &topic) const { return topics.contains(topic) || alsoTakenFrom.contains(topic); }
};

// By `type`, or by `type` and `action` where the rights depend on the action.
const QHash<QString, Kind> &kinds()
{
    static const QHash<QString, Kind> table{
        // Chat. Who may delete a message depends on the message, too.
        {"chat", {{chat}, anybody}},
        {"delivery_receipt", {{chat}, anybody}},
        {"read_receipt", {{chat}, anybody}},
        {"reaction", {{chat}, anybody}},
        {"delete_message", {{chat}, anybody}},
        {"clear_all_messages", {{chat}, staff}},
        {"voice", {{chat}, anybody}},
        {"voice_chunk", {{chat}, anybody}},
        {"voice_complete", {{chat}, anybody}},

        // Cameras, between their owner and who wants to watch
        {"camera_view_request", {{chat}, anybody, {}, MediaMessage::Reliable, {10, 30s}}},
        {"camera_view_response", {{chat}, anybody, {}, MediaMessage::Reliable, {10, 30s}}},
        {"camera_view_revoke", {{chat}, anybody}},
        {"camera_view_stop", {{chat}, anybody}},

        // Room commands. What changes the stage is open to all because it only makes everybody ask the service
        // how the stage is; the reader obeys none but the authority.
        {"floor_control/KICK", {{noTopic}, authority, {floorControl}}},
        {"floor_control/BAN_DEVICE", {{noTopic}, authority, {floorControl}}},
        {"floor_control/BAN_IP", {{noTopic}, authority, {floorControl}}},
        {"floor_control/MUTE_CHAT", {{noTopic}, authorityOrOwnMute, {floorControl}}},
        {"floor_control/MUTE_MIC", {{noTopic}, authorityOrOwnMute, {floorControl}}},
        {"floor_control/MUTE_CAMERA", {{noTopic}, authorityOrOwnMute, {floorControl}}},
        {"floor_control/MUTE_PRIVATE", {{noTopic}, authorityOrOwnMute, {floorControl}}},
        {"floor_control/MUTE_ALL", {{noTopic}, authorityOrOwnMute, {floorControl}}},
        {"floor_control/UNMUTE_CHAT", {{noTopic}, authority, {floorControl}}},
        {"floor_control/UNMUTE_MIC", {{noTopic}, authority, {floorControl}}},
        {"floor_control/UNMUTE_CAMERA", {{noTopic}, authority, {floorControl}}},
        {"floor_control/UNMUTE_PRIVATE", {{noTopic}, authority, {floorControl}}},
        {"floor_control/UNMUTE_ALL", {{noTopic}, authority, {floorControl}}},
        {"floor_control/GRANT_MIC", {{noTopic}, anybody, {floorControl}}},
        {"floor_control/REVOKE_MIC", {{noTopic}, anybody, {floorControl}}},
        {"floor_control/REMOVE_FROM_QUEUE", {{noTopic}, anybody, {floorControl}}},

        // The stage, and how long somebody may speak
        {"floor_state", {{"floor_state"}, service}},
        {"speaker_time", {{floorControl, chat}, ownTurn}},
        {"speaker_time_ended", {{floorControl, chat}, ownTurn}},
        {"extend_speaker_time", {{floorControl, chat}, authority}},
        {"renew_speaker_time", {{floorControl, chat}, authority}},
        {"talk_mode_change", {{noTopic}, anybody}},
        {"audio_profile_transition", {{floorControl}, ownTransition, {noTopic}}},
        {"audio_profile_transition_end", {{floorControl}, ownTransition, {noTopic}}},

        // Who somebody is
        {"floor/profile", {{floorTopic}, ownProfile, {}, MediaMessage::Lossy}},
        {"floor/request_profile", {{floorTopic}, anybody, {}, MediaMessage::Lossy, {20, 30s}}},
        {"role_change", {{"role_update"}, service}},

        // Notices. A warning counts by the roles of both sides, which its reader compares.
        {"admin_notification", {{"admin_notification"}, authority}},
        {"system_notification", {{floorControl}, authority}},
        {"public_message", {{floorControl}, staff}},
        {"admin_broadcast", {{floorControl}, service}},
        {"user_warning", {{floorControl}, anybody, {chat, noTopic}}},
        {"template_update", {{floorControl}, authority}},

        // Activities. Polls are closed by their creator or staff, which their reader tells.
        {"poll_create", {{floorControl}, staff}},
        {"poll_vote", {{floorControl}, anybody}},
        {"poll_close", {{floorControl}, anybody}},
        {"poll_results", {{floorControl}, anybody}},
        {"lucky_wheel_win", {{floorControl}, anybody, {}, MediaMessage::Reliable, {3, 30s}}},
        {"gift_sent", {{"gift"}, anybody, {}, MediaMessage::Reliable, {15, 30s}}},
        {"gift_balance_updated", {{"gift"}, service}},
        {"competition_started", {{"competition"}, service}},
        {"question_countdown", {{"competition"}, service}},
        {"question_broadcast", {{"competition"}, service}},
        {"answer_count_update", {{"competition"}, service}},
        {"question_results", {{"competition"}, service}},
        {"question_generating", {{"competition"}, service}},
        {"auto_run_started", {{"competition"}, service}},
        {"final_results", {{"competition"}, service}},
        {"competition_ended", {{"competition"}, service}},
    };
    return table;
}

const Kind *find(const QString &type)
{
    const auto kind = kinds().constFind(type);
    return kind == kinds().constEnd() ? nullptr : &*kind;
}

// The table's name for a message.
QString nameOf(const QJsonObject &message)
{
    const QString type = message["type"].toString();
    return find(type) ? type : type + u'/' + message["action"].toString();
}

// A topic that nobody knows counts as none.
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

} // namespace

RoomMessages::RoomMessages(const Clock &clock, RoomConnection &connection, const RoomRoles &roles)
    : m_clock(clock), m_connection(connection), m_roles(roles)
{
    connect(&connection, &RoomConnection::messageReceived, this, &RoomMessages::receive);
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
    const bool isKnown = find(type) || std::any_of(names.begin(), names.end(), [&](const QString &name) {
        return name.startsWith(type + u'/');
    });
    if (!isKnown)
        qFatal("No row in the table of RoomMessages: %s", qUtf8Printable(type));
    m_readers[type].append(std::move(reader));
}

Eventual<> RoomMessages::send(const QJsonObject &message, const QStringList &to)
{
    const Kind *kind = find(nameOf(message));
    Q_ASSERT_X(kind, "RoomMessages", "a message without a row in the table");
    const QByteArray payload = encodeJson(message);
    Eventual<> sent;
    for (const QString &topic : kind->topics)
        sent = m_connection.send(payload, topic, to, kind->delivery);
    return sent;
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

    const MediaParticipant *sender = m_connection.find(packet.sender);
    const RoomMessage message{.type = name,
                              .content = JsonRecord(content),
                              .sender = packet.sender,
                              .senderName = sender ? sender->name : QString(),
                              .isFromStaff = m_roles.isAdminIdentity(packet.sender)};
    try {
        if (!kind->right(message) || (kind->topics.size() > 1 && isSecondCopy(message, topic)) || isTooMuch(message))
            return;
        auto readers = m_readers.value(name);
        if (name != message.content.text("type"))
            readers += m_readers.value(message.content.text("type"));
        for (const Reader &read : readers)
            read(message);
    } catch (const FailureError &) {
        // Somebody's program writes other messages than we know.
    }
}

bool RoomMessages::isTooMuch(const RoomMessage &message)
{
    const Limit limit = find(message.type)->limit;
    if (limit.count == 0 || message.isFromAuthority())
        return false;
    QList<qint64> &lately = m_lately[message.type + u'\n' + message.sender];
    const qint64 now = m_clock.msSinceEpoch();
    lately.removeIf([&](qint64 time) { return now - time > std::chrono::milliseconds(limit.span).count(); });
    if (lately.size() >= limit.count)
        return true;
    lately << now;
    return false;
}

// Some messages are sent on two topics, for programs that listen to one of them.
bool RoomMessages::isSecondCopy(const RoomMessage &message, const QString &topic)
{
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
