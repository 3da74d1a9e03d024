#include "Mutes.h"

#include "base/Json.h"
#include "base/RemainingTime.h"

using namespace std::chrono_literals;

// A mute ends at a time of day. One long timer would be wrong after the computer has slept, so the clock is checked
// in between.
static constexpr Clock::Duration checkInterval = 15s;

Mutes::Mutes(RoomNeeds &needs, Standing &standing, RoomConnection &connection, const LocalUser &user,
             const ServiceRecords &records, ChatLog &chatLog)
    : m_needs(needs), m_standing(standing), m_user(user), m_records(records), m_chatLog(chatLog)
{
    applyMuteStatus(user.mutesAtJoin());
    connect(&connection, &RoomConnection::participantJoined, this,
            [this](const MediaParticipant &participant) { readRecord(participant, true); });
    connect(&connection, &RoomConnection::participantChanged, this,
            [this](const MediaParticipant &participant) { readRecord(participant, false); });
    connect(&connection, &RoomConnection::connected, this, [this] {
        const MuteStatus inRecord = m_records.of(m_user.localIdentity()).mutes;
        m_known[m_user.localIdentity()].inRecord = inRecord;
        applyMuteStatus(mergeMuteStatus(m_own, inRecord));
        if (!m_user.localGoogleId().isEmpty())
            m_refreshing.restart(refreshOwn());
    });
    // Commands of the staff may have been lost while the connection was broken.
    connect(&standing, &Standing::returned, this, [this] {
        if (!m_user.localGoogleId().isEmpty())
            m_refreshing.restart(refreshOwn());
    });
    connect(&standing, &Standing::granted, this, [this](const RoomTokenResult &grant) {
        if (m_user.localGoogleId().isEmpty() && m_orderedAt <= grant.askedAt)
            takeLatest(grant.mutes(), false);
    });
}

// Reads the mutes in the service's record of a participant. A change there is newer than what the staff said
// before, and it also arrives when a command of theirs was lost. When somebody has just entered, his record
// alone counts. The record can also be written anew for other reasons; values that haven't changed since the
// last time are therefore ignored.
void Mutes::readRecord(const MediaParticipant &participant, bool hasJustCome)
{
    const QString &identity = participant.identity;
    const ServiceRecord record = m_records.of(identity);
    if (!record.exists)
        return;
    Known &known = m_known[identity];
    if (hasJustCome)
        known = {};
    const MuteStatus before = std::exchange(known.inRecord, record.mutes);
    const bool isOwn = identity == m_user.localIdentity();
    if (isOwn && record.mutes != before)
        m_following.restart(followOwnRecord());
    for (const auto &kind : MuteStatus::kinds) {
        if (!isOwn && record.mutes.*kind.mute != before.*kind.mute)
            decide(identity, {kind}, record.mutes.*kind.mute);
    }
}

// The staff member's program announces the mute itself a moment later, so this waits for it and
// only then asks the service.
Task<> Mutes::followOwnRecord()
{
    co_await m_needs.clock.sleep(2s);
    m_refreshing.restart(refreshOwn());
}

MuteStatus Mutes::of(const QString &identity) const
{
    if (identity == m_user.localIdentity())
        return m_own;
    MuteStatus status = decided(identity);
    const MuteStatus reported = m_known.value(identity).reported.at(m_needs.clock.now());
    for (const auto &kind : MuteStatus::kinds) {
        if (!(status.*kind.mute).isOn)
            status.*kind.mute = reported.*kind.mute;
    }
    return status;
}

MuteStatus Mutes::decided(const QString &identity) const
{
    return m_known.value(identity).decided.at(m_needs.clock.now());
}

void Mutes::applyMuteStatus(const MuteStatus &status, bool announce)
{
    const bool isNew = std::exchange(m_own, status) != status;
    if (announce)
        announceOwn();
    if (!isNew)
        return;
    m_expiring.restart(expireOwnMutes());
    Q_EMIT ownChanged();
}

void Mutes::setOwn(const Kinds &kinds, const Mute &mute)
{
    MuteStatus status = m_own;
    for (const auto &kind : kinds)
        status.*kind.mute = mute;
    m_orderedAt = m_needs.clock.elapsed();
    applyMuteStatus(status);
}

void Mutes::decide(const QString &identity, const Kinds &kinds, const Mute &mute)
{
    Known &known = m_known[identity];
    for (const auto &kind : kinds) {
        known.decided.*kind.mute = mute;
        known.reported.*kind.mute = {};
    }
    if (mute.expiresAt.isValid())
        m_ending.run(tellOfEnd(identity, mute.expiresAt));
    Q_EMIT changed(identity);
}

Task<> Mutes::tellOfEnd(QString identity, QDateTime end)
{
    for (QDateTime now = m_needs.clock.now(); now < end; now = m_needs.clock.now())
        co_await m_needs.clock.sleep(std::min<Clock::Duration>(checkInterval, end - now));
    Q_EMIT changed(identity);
}

void Mutes::addOwnWord(const QString &identity, const Kinds &kinds, const Mute &mute)
{
    MuteStatus told = m_known.value(identity).reported;
    for (const auto &kind : kinds) {
        // Without an end this repetition knows less than what was told before.
        const bool isKnown = mute.isOn && (told.*kind.mute).isOn && !mute.expiresAt.isValid();
        if (!isKnown)
            told.*kind.mute = mute;
    }
    if (std::exchange(m_known[identity].reported, told) != told)
        Q_EMIT changed(identity);
}

void Mutes::applyRemoteMuteFlags(const QString &identity, const JsonRecord &profile)
{
    for (const auto &kind : MuteStatus::kinds) {
        if (profile.has(kind.flag()))
            addOwnWord(identity, {kind}, {.isOn = jsonBool(profile.value(kind.flag()))});
    }
}

Task<> Mutes::expireOwnMutes()
{
    const auto hasEnd = [this](const MuteStatus::Kind &kind) { return (m_own.*kind.mute).expiresAt.isValid(); };
    while (std::any_of(MuteStatus::kinds.begin(), MuteStatus::kinds.end(), hasEnd)) {
        co_await m_needs.clock.sleep(checkInterval);
        const MuteStatus now = m_own.at(m_needs.clock.now());
        if (std::exchange(m_own, now) != now)
            Q_EMIT ownChanged();
    }
}

void Mutes::announceOwn() const
{
    const auto tell = [this](const QString &key, const QDateTime &end) {
        const QString sentence = m_needs.text(key);
        m_chatLog.addSystemChatMessage(appendRemainingTime(m_needs.clock, m_needs.texts, sentence, end), "admin_alert");
    };
    if (localChatMuted() && localMicMuted() && localCameraMuted()) {
        tell("error.muted_all", m_own.chat.expiresAt.isValid() ? m_own.chat.expiresAt : m_own.mic.expiresAt);
        return;
    }
    for (const auto &kind : MuteStatus::kinds) {
        if (const Mute &mute = m_own.*kind.mute; mute.isOn)
            tell(QStringLiteral("error.muted_%1").arg(QLatin1String(kind.name)), mute.expiresAt);
    }
}

// The room's token holds the mutes from the moment of entering. The service may know others by now.
Task<> Mutes::refreshOwn()
{
    if (m_user.localGoogleId().isEmpty()) {
        co_await m_standing.renew();
        co_return;
    }
    const auto turn = co_await m_turns.next();
    std::optional<MuteStatus> status;
    Clock::Duration askedAt = {};
    do {
        askedAt = m_needs.clock.elapsed();
        status = co_await fetchMuteStatusFromService();
    } while (m_orderedAt > askedAt); // a command has arrived meanwhile, so this answer may be older
    if (!status)
        co_return;
    // At first his record may know of a mute that this answer lacks. Later the record may be older than the answer.
    const bool isFirst = !std::exchange(m_hasAnswer, true);
    const MuteStatus latest = isFirst ? mergeMuteStatus(*status, m_records.of(m_user.localIdentity()).mutes) : *status;
    takeLatest(latest, isFirst);
}

// Tells the user only of mutes that he doesn't know yet.
void Mutes::takeLatest(const MuteStatus &latest, bool isFirst)
{
    const auto isNew = [&](const MuteStatus::Kind &kind) {
        return (latest.*kind.mute).isOn && !(m_own.*kind.mute).isOn;
    };
    const bool isNews = isFirst || std::any_of(MuteStatus::kinds.begin(), MuteStatus::kinds.end(), isNew);
    applyMuteStatus(latest, isNews && !m_user.join().isSilent);
}

static Task<> ask(ServiceApi &api, QString address, QJsonObject question, Eventual<std::optional<MuteStatus>> answer)
{
    const ApiReply reply = co_await api.postJson(address, question);
    answer.set(readMuteStatusReply(reply.json));
}

// The service has a newer and an older call for this, and a server may lack either. Both are asked.
// Nothing when neither answers.
Task<std::optional<MuteStatus>> Mutes::fetchMuteStatusFromService()
{
    const DeviceIdentity device = co_await m_needs.device.readDeviceIdentity();
    const ServiceAddresses &addresses = m_needs.api.addresses();
    QJsonObject question{{"room_number", m_user.join().roomNumber},
                         {"google_id", m_user.localGoogleId()},
                         {"session_token", m_user.join().sessionToken}};
    Eventual<std::optional<MuteStatus>> newer, older;
    Scope questions;
    questions.run(ask(m_needs.api, addresses.buildKitUrl("check_mute_status"), question, older));
    question.insert("persistent_id", device.hardwareId);
    question.insert("app_uuid", device.installationUuid);
    questions.run(ask(m_needs.api, addresses.buildApiUrl("check_mute_status"), question, newer));

    const auto first = co_await newer;
    const auto second = co_await older;
    if (first && second)
        co_return mergeMuteStatus(*first, *second);
    co_return first ? first : second;
}
