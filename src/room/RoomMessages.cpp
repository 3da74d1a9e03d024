#include "RoomMessages.h"

#include "MessageKinds.h"
#include "RoomConnection.h"
#include "RoomNeeds.h"
#include "RoomRoles.h"
#include "ServiceRecords.h"
#include "base/Identity.h"
#include "base/Json.h"
#include "ui/Ui.h"

#include <QLoggingCategory>

using namespace std::chrono_literals;

namespace {

Q_LOGGING_CATEGORY(logRoom, "tavu.room")

constexpr qsizetype longestOnChat = 16'384; // in bytes; receivers drop longer messages
constexpr Limit mostUnsignedNotices{5, 60s};
constexpr std::chrono::milliseconds longestAge = 1h;
constexpr Clock::Duration copiesComeWithin = 10min;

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

void RoomMessages::on(const QString &type, Reader reader)
{
    const QStringList names = MessageKind::all().keys();
    const bool isKnown = MessageKind::find(type) || std::any_of(names.begin(), names.end(), [&](const QString &name) {
                             return name.startsWith(type + u'/');
                         });
    if (!isKnown)
        qFatal("No row in the table of MessageKinds: %s", qUtf8Printable(type));
    m_readers[type].append(std::move(reader));
}

bool RoomMessages::isTooMuch(const QString &type, const QStringList &to) const
{
    return m_outbox.isTooMuch(type, to, MessageKind::find(type)->ownLimit());
}

static Eventual<> failed(Failure::Kind kind, const QString &message)
{
    Eventual<> result;
    result.fail(std::make_exception_ptr(FailureError({.kind = kind, .message = message})));
    return result;
}

Eventual<> RoomMessages::send(const QJsonObject &message, const QStringList &to)
{
    const QString name = MessageKind::nameOf(message);
    const MessageKind *kind = MessageKind::find(name);
    Q_ASSERT_X(kind, "RoomMessages", "a message without a row in the table");
    if (!m_connection.media())
        return failed(Failure::RoomDisconnected, "there is no room");
    // The others would ignore this message. The user may have lost the right while he was asked whether he is sure.
    const RoomMessage own = signedBy(m_connection.media()->self().identity, name, message);
    const auto matter = kind->otherwise.asksAbout;
    if (!kind->right(own) && !(matter && mayCauseQuestion(own, *matter))) {
        qCInfo(logRoom, "A message (%s) isn't sent: the user has no right to it", qUtf8Printable(name));
        return failed(Failure::NotPermitted, "no right to send " + name);
    }
    const Outbox::Lasting lasting = isReminder(own) ? Outbox::Lasting{} : kind->lasting;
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
                          .limit = kind->ownLimit(),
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
    const QString topic = MessageKind::knownTopic(packet.topic);
    if (topic == "chat" && packet.payload.size() > longestOnChat)
        return;
    const QJsonObject content = decodeJson(packet.payload).toObject();
    const QString name = MessageKind::nameOf(content);
    const MessageKind *kind = MessageKind::find(name);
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
    const QStringList decided = MessageKind::find(message.type)->decides(message.content);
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
    const QStringList decided =
        isReminder(message) ? QStringList() : MessageKind::find(message.type)->decides(message.content);
    for (const QString &one : decided)
        m_decidedAt[one] = now - message.age;
}

// A message that names somebody else doesn't concern the user. Changes of the stage concern everybody.
bool RoomMessages::mayConcernUser(const RoomMessage &message) const
{
    if (MessageKind::find(message.type)->otherwise.asksAbout == Matter::Stage)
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
    if (MessageKind::find(message.type)->topics.size() < 2)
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
