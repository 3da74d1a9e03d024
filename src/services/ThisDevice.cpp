#include "ThisDevice.h"

#include "base/Failure.h"
#include "services/ServiceApi.h"

#include <QCryptographicHash>
#include <QUuid>

using namespace std::chrono_literals;

bool DeviceIdentity::isStable() const
{
    const auto isReal = [](const QString &id) {
        return !id.isEmpty() && !id.startsWith("temp_") && !id.startsWith("fallback_") &&
               !id.startsWith("win_fallback_");
    };
    return isReal(installationUuid) && isReal(hardwareId);
}

QJsonObject deviceInfoToJson(const DeviceSummary &summary)
{
    return {
        {"persistent_id", summary.identity.hardwareId},
        {"app_uuid", summary.identity.installationUuid},
        {"device_model", summary.model},
        {"device_brand", summary.brand},
        {"os_version", summary.osVersion},
        {"platform", ServiceApi::platform},
        // These matter only for phones.
        {"is_rooted", false},
        {"is_emulator", false},
        {"is_real_device", true},
        {"has_google_services", false},
    };
}

ThisDevice::ThisDevice(Clock &clock, SecureStorage &storage, Preferences &preferences, ReadMachine readMachine)
    : m_clock(clock), m_storage(storage), m_preferences(preferences), m_readMachine(std::move(readMachine))
{}

Task<QString> ThisDevice::getOrCreatePrefsDeviceId()
{
    static const QString key = "device_id";
    Preferences *preferences = co_await awaitPreferences(m_clock, m_preferences);
    const auto stored = preferences ? preferences->text(key) : std::nullopt;
    if (stored)
        co_return *stored;
    // Kestrel is the service's name for Tavu.
    const QString made = "kestrel_" + QString::number(m_clock.msSinceEpoch());
    m_preferences.write(key, made);
    co_return made;
}

Task<QString> ThisDevice::storedUuid()
{
    static const QString key = "tavu_device_uuid";
    const auto stored = co_await m_storage.read(key);
    if (stored && !stored->isEmpty())
        co_return *stored;
    const QString made = QUuid::createUuid().toString(QUuid::WithoutBraces);
    co_await m_storage.write(key, made);
    co_return made;
}

Task<> ThisDevice::readUuid()
{
    try {
        m_uuid = co_await storedUuid();
    } catch (const FailureError &error) {
        if (error.failure.kind == Failure::NotPermitted)
            m_uuid = temporaryUuid(); // the user refused to unlock the key ring, and isn't asked again
    }
    m_uuidAnswered.set();
}

Task<QString> ThisDevice::getOrCreateDeviceUuid(Clock::Duration patience)
{
    if (m_uuid.isEmpty()) {
        if (!m_readingUuid.isRunning()) {
            m_uuidAnswered = {};
            m_readingUuid.run(readUuid());
        }
        co_await within(m_clock, patience, m_uuidAnswered);
    }
    co_return m_uuid.isEmpty() ? temporaryUuid() : m_uuid;
}

QString ThisDevice::temporaryUuid() const
{
    return "temp_" + QString::number(m_clock.msSinceEpoch() * 1000); // in microseconds
}

Task<MachineFacts> ThisDevice::machine()
{
    const auto turn = co_await m_machineTurns.next();
    if (!m_machine)
        m_machine = co_await within(m_clock, 5s, m_readMachine());
    co_return m_machine.value_or(MachineFacts());
}

Task<DeviceIdentity> ThisDevice::readDeviceIdentity()
{
    return identity(1s);
}

Task<DeviceIdentity> ThisDevice::identity(Clock::Duration patience)
{
    const MachineFacts facts = co_await machine();
    const QString uuid = co_await getOrCreateDeviceUuid(patience);
    if (facts.id.isEmpty() && facts.serial.isEmpty())
        co_return DeviceIdentity{uuid, "win_fallback_" + uuid};
    // "WIN" on Linux, too: the service knows this program by one name on any desktop.
    const QString text = "WIN:" + facts.id + u':' + facts.serial;
    const QByteArray digest = QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256);
    co_return DeviceIdentity{uuid, QString::fromLatin1(digest.toHex())};
}

Task<DeviceIdentity> ThisDevice::waitForDeviceIdentity()
{
    // All who ask wait for the same tries. There is only one series: a key ring that isn't ready at the start won't be
    // later.
    if (!std::exchange(m_isSettling, true))
        m_settling.run(settle());
    co_await m_settled;
    const DeviceIdentity identity = co_await readDeviceIdentity();
    co_return identity;
}

Task<> ThisDevice::settle()
{
    const Clock::Duration end = m_clock.elapsed() + 8s;
    for (int attempt = 1;; ++attempt) {
        const DeviceIdentity identity = co_await readDeviceIdentity();
        if (identity.isStable() || attempt == 12 || m_clock.elapsed() >= end)
            break;
        co_await m_clock.sleep(100ms * attempt);
    }
    m_settled.set();
}

Task<DeviceSummary> ThisDevice::loadDeviceSummary(Clock::Duration patience)
{
    const DeviceIdentity identity = co_await this->identity(patience);
    const MachineFacts facts = co_await machine();
    const auto known = [](const QString &text) { return text.isEmpty() ? "unknown" : text; };
    co_return DeviceSummary{identity, known(facts.product), "PC", known(facts.osVersion)};
}
