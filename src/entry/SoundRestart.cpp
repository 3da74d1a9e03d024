#include "SoundRestart.h"

#include <QFile>

using namespace std::chrono_literals;

// The secret with which the user gets back the place on the stage that he had before the restart.
static const QString floorTokenKey = QStringLiteral("pre_restart_floor_token");

SoundRestart::SoundRestart(const Ui &ui, ServiceApi &api, SecureStorage &keyRing, ThisDevice &device, AuthService &auth,
                           RoomController &room, PendingRejoin &pending, const QString &folder, QObject *parent)
    : QObject(parent), m_ui(ui), m_api(api), m_keyRing(keyRing), m_device(device), m_auth(auth), m_room(room),
      m_pending(pending), m_tracePath(folder + "/aec_transition.log")
{}

Task<bool> SoundRestart::tryRejoinPendingRoomOnLaunch()
{
    const auto record = m_pending.readPendingRoomRejoin();
    const bool isRestart = record && record->silentTransition && m_pending.isAudioRestartFor(record->savedAtMs);
    if (isRestart)
        m_record = *record;
    if (!record || record->silentTransition)
        m_pending.clearPendingRoomRejoin();
    co_return isRestart;
}

AudioTransitionMode SoundRestart::mode() const
{
    switch (m_record.reason) {
    case PendingRoomRejoinReason::MusicMode:
        return AudioTransitionMode::ToSolo;
    case PendingRoomRejoinReason::VoiceMode:
        return AudioTransitionMode::ToShared;
    default:
        return AudioTransitionMode::Generic;
    }
}

void SoundRestart::resumePendingRoomRejoin()
{
    m_resuming.run(resume());
}

Task<> SoundRestart::resume()
{
    appendRejoinTraceLine("=== AudioTransitionResumeScreen init ===");
    const bool isBack = co_await within(m_ui.clock, 50s, comeBack(), false);
    if (!isBack)
        m_room.leaveRoom(); // an attempt that took too long may still be connecting
    m_ui.navigator.restart(Navigator::home);
    if (isBack) {
        m_ui.navigator.push("/room");
        co_await endFloorTransition("complete_transition");
        m_room.session().audioTransitions().sendAudioTransitionEnd();
    } else {
        m_ui.notices.showSnackBar(m_ui.text("rooms.audio_transition_timeout"), Notices::Failure, 5s);
        co_await tellService("abort_audio_transition", {}, 5s);
        co_await endFloorTransition("cancel_transition");
    }
}

Task<bool> SoundRestart::comeBack()
{
    const auto begin = m_ui.clock.elapsed();
    co_await m_auth.initializeAuth();
    if (!m_auth.isSignedIn())
        co_await m_auth.restoreSession(); // the first attempt may have come before the key ring answered
    const auto &account = m_auth.currentAccount();
    if (!m_auth.isSignedIn() || !account || account->id != m_record.accountId) {
        appendRejoinTraceLine("session not ready (hasValidSession=false)");
        co_return false;
    }
    appendRejoinTraceLine(QString("auth phase %1ms").arg((m_ui.clock.elapsed() - begin).count()));
    m_room.setOwnAvatar(m_record.as.avatar);
    for (const auto pause : {0ms, 800ms, 1600ms}) {
        if (pause > 0ms)
            co_await m_ui.clock.sleep(pause);
        const bool isBack = co_await runTransition();
        if (isBack)
            co_return true;
    }
    co_return false;
}

Task<bool> SoundRestart::runTransition()
{
    const PendingRoomRejoin &to = m_record;
    const QString microphone = to.restoreMic ? "true" : "false";
    appendRejoinTraceLine(QString("runTransition room=%1 restoreMic=%2").arg(to.room.roomNumber).arg(microphone));
    const bool isPrepared = co_await prepareAudioTransitionRejoin();
    appendRejoinTraceLine(isPrepared ? "prepare_rejoin ok=true" : "prepare_rejoin ok=false");
    m_room.setRoomDetails(to.room.isPremium(), to.room.description); // each time, as a failed attempt clears them
    constexpr bool isSilent = true;
    const bool isBack = co_await within(
        m_ui.clock, 35s,
        m_room.connectToRoom(to.as.name, to.room.roomName, to.room.roomNumber, isSilent, to.restoreMic), false);
    appendRejoinTraceLine(isBack ? "connect OK — completing transition" : "connect FAILED error=" + m_room.errorText());
    co_return isBack;
}

// Asks the service to keep the user's place on the stage. If it doesn't, he has to ask for the microphone again.
Task<bool> SoundRestart::prepareAudioTransitionRejoin()
{
    const QString deviceId = co_await m_device.getOrCreatePrefsDeviceId();
    const DeviceIdentity identity = co_await m_device.readDeviceIdentity();
    const QJsonObject device{
        {"device_id", deviceId}, {"persistent_id", identity.hardwareId}, {"app_uuid", identity.installationUuid}};
    co_return co_await tellService("prepare_audio_transition_rejoin", device, 8s);
}

Task<bool> SoundRestart::tellService(QString call, QJsonObject body, Clock::Duration limit)
{
    const QString token = co_await m_auth.sessionStore().readSessionToken();
    body.insert("session_token", token);
    body.insert("room_number", m_record.room.roomNumber);
    if (token.isEmpty())
        co_return false;
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().buildApiUrl(call), body, limit, ServiceApi::once);
    co_return reply.isSuccess();
}

Task<> SoundRestart::endFloorTransition(QString action)
{
    QString token = co_await takeFloorToken();
    if (token.isEmpty())
        token = m_room.session().standing().roomToken();
    const HttpHeaders credential{{"X-LiveKit-Token", token.toUtf8()}};
    if (!token.isEmpty())
        co_await m_api.getJson(m_api.addresses().floorActionUrl(action), credential, 3s, ServiceApi::once);
}

Task<QString> SoundRestart::takeFloorToken()
{
    try {
        const auto token = co_await m_keyRing.read(floorTokenKey);
        if (token)
            co_await m_keyRing.remove(floorTokenKey);
        co_return token.value_or(QString());
    } catch (const FailureError &) {
        co_return QString();
    }
}

// When the file has become too long, its older half is deleted.
void SoundRestart::appendRejoinTraceLine(const QString &text) const
{
    constexpr qint64 longest = 256 * 1024;
    QFile file(m_tracePath);
    if (!file.open(QFile::ReadWrite))
        return;
    if (file.size() > longest) {
        file.seek(file.size() / 2);
        const QByteArray latest = file.readAll();
        file.resize(0);
        file.seek(0);
        file.write(latest);
    }
    file.seek(file.size());
    file.write(QString("%1 %2\n").arg(m_ui.clock.now().toString(Qt::ISODateWithMs), text).toUtf8());
}
