#include "Mutes.h"

Mutes::Mutes(RoomServices &services, RoomConnection &connection, const LocalUser &user, ChatLog &chatLog)
    : m_services(services), m_connection(connection), m_user(user), m_chatLog(chatLog), m_own(user.mutesAtJoin())
{
    connect(&connection, &RoomConnection::connected, this, [this] {
        if (!m_user.localGoogleId().isEmpty())
            m_refreshing.restart(refreshOwn());
    });
}

MuteStatus Mutes::of(const QString &identity) const
{
    if (identity == m_user.localIdentity())
        return m_own;
    const MediaParticipant *participant = m_connection.find(identity);
    return readMuteMetadata(participant ? participant->metadata : QString()).value_or(MuteStatus());
}

void Mutes::applyMuteStatus(const MuteStatus &status, bool)
{
    if (std::exchange(m_own, status) != status)
        Q_EMIT ownChanged();
}

// The token told the mutes of the moment; the service may know of others.
Task<> Mutes::refreshOwn()
{
    auto status = co_await fetchMuteStatusFromService();
    if (!status)
        co_return;
    const MediaParticipant *self = m_connection.find(m_user.localIdentity());
    if (const auto stamped = readMuteMetadata(self ? self->metadata : QString()))
        status = mergeMuteStatus(*status, *stamped);
    applyMuteStatus(*status, !m_user.join().isSilent());
}

static Task<> ask(ServiceApi &api, QString address, QJsonObject question, Eventual<std::optional<MuteStatus>> answer)
{
    const ApiReply reply = co_await api.postJson(address, question);
    answer.set(readMuteStatusReply(reply.json));
}

// A newer and an older endpoint know; either may be gone. Nothing when neither tells.
Task<std::optional<MuteStatus>> Mutes::fetchMuteStatusFromService()
{
    const DeviceIdentity device = co_await m_services.device.readDeviceIdentity();
    const ServiceAddresses &addresses = m_services.api.addresses();
    QJsonObject question{{"room_number", m_user.join().roomNumber},
                         {"google_id", m_user.localGoogleId()},
                         {"session_token", m_user.join().sessionToken}};
    Eventual<std::optional<MuteStatus>> newer, older;
    Scope questions;
    questions.run(ask(m_services.api, addresses.buildKitUrl("check_mute_status"), question, older));
    question.insert("persistent_id", device.hardwareId);
    question.insert("app_uuid", device.installationUuid);
    questions.run(ask(m_services.api, addresses.buildApiUrl("check_mute_status"), question, newer));

    const auto first = co_await newer;
    const auto second = co_await older;
    co_return first && second ? mergeMuteStatus(*first, *second) : first ? first : second;
}
