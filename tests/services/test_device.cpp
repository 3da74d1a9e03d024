/*
 * Checks how ThisDevice builds an identity from an installation id in the key ring and a hash of
 * the machine's facts, and how it behaves when the key ring fails, is locked or is refused. The
 * stores, the clock and the machine's facts are members shared by all cases, and device() builds a
 * new ThisDevice on them, which stands for another run of the program. The last case checks what
 * JoinTraceReports sends about such a device.
 */
#include "services/JoinTraceReports.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QTest>

using namespace std::chrono_literals;

class DeviceTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void init()
    {
        // The count of reads isn't reset here, so a case that checks it sets it to 0 first.
        m_storage.values.clear();
        m_storage.failing = false;
        m_storage.refused = false;
        m_storage.unlocked.reset();
        m_machine = {.id = "GUID", .serial = "123", .product = "Windows 11 Pro", .osVersion = "Windows 23H2"};
    }

    void isTheSameInEachRun()
    {
        ThisDevice first = device();
        const DeviceIdentity identity = wait(first.readDeviceIdentity());
        QVERIFY(identity.isStable());
        // A UUID written without braces has 32 hex digits and 4 hyphens.
        QCOMPARE(identity.installationUuid.size(), 36);
        // printf 'WIN:GUID:123' | sha256sum
        QCOMPARE(identity.hardwareId, "e1e0345d0468009989311bfe9255f9dac1b4e95ed60bfbef56de34e4c681e399");
        const QString deviceId = wait(first.getOrCreatePrefsDeviceId());
        QVERIFY(deviceId.startsWith("kestrel_")); // the service's name for Tavu

        m_clock.advance(1s);
        // The second device shares nothing with the first but what is passed to device(), so equal
        // ids must come from the stores.
        ThisDevice second = device();
        QCOMPARE(wait(second.readDeviceIdentity()).installationUuid, identity.installationUuid);
        QCOMPARE(wait(second.getOrCreatePrefsDeviceId()), deviceId);
    }

    void saysWhenItIsNotSure_data()
    {
        QTest::addColumn<bool>("hasKeyRing");
        QTest::addColumn<QString>("id");
        QTest::addColumn<bool>("stable");
        QTest::newRow("no serial") << true << "GUID" << true;
        QTest::newRow("no key ring") << false << "GUID" << false;
        QTest::newRow("unknown hardware") << true << "" << false;
    }

    void saysWhenItIsNotSure()
    {
        QFETCH(bool, hasKeyRing);
        QFETCH(QString, id);
        m_storage.failing = !hasKeyRing;
        // This replaces all facts, so the serial is empty in each row. The identity may still be
        // stable without it, but not without the id.
        m_machine = {.id = id};
        ThisDevice tested = device();
        const DeviceIdentity identity = wait(tested.readDeviceIdentity());
        QTEST(identity.isStable(), "stable");
        // The two parts fall back independently: without a key ring only the installation id is a
        // temporary one, and the hardware id is still the real hash.
        QCOMPARE(identity.installationUuid.startsWith("temp_"), !hasKeyRing);
        QCOMPARE(identity.hardwareId.startsWith("win_fallback_"), id.isEmpty());
    }

    void waitsForTheKeyRingOnce()
    {
        m_storage.failing = true;
        ThisDevice tested = device();
        QList<DeviceIdentity> answers;
        Scope flows;
        const auto ask = [&]() -> Task<> {
            const DeviceIdentity identity = co_await tested.waitForDeviceIdentity();
            answers << identity;
        };
        flows.run(ask());
        // The 11 pauses add up to 100 ms * (1 + 2 + ... + 11) = 6,600 ms, so 1 ms before that
        // there must be no answer.
        m_clock.advance(6599ms); // 100 ms + 200 ms + ... + 1,100 ms
        QCOMPARE(answers.size(), 0);
        m_clock.advance(1ms);
        QCOMPARE(answers.size(), 1);
        // The clock stands still from here on, so the second answer must come without going
        // through the pauses again.
        flows.run(ask());
        QCOMPARE(answers.size(), 2);

        ThisDevice late = device();
        flows.run([&]() -> Task<> {
            const DeviceIdentity identity = co_await late.waitForDeviceIdentity();
            answers << identity;
        });
        // The key ring recovers during the first pause, so the next attempt after 100 ms succeeds
        // and the rest of the wait is dropped.
        m_storage.failing = false;
        m_clock.advance(100ms);
        QVERIFY(answers.value(2).isStable());
    }

    void waitsForTheKeyRingsPasswordWhenItMatters()
    {
        // Filling this optional makes reads of the storage hang until set() is called, like a key
        // ring that waits for its password.
        m_storage.unlocked.emplace();
        m_storage.reads = 0;
        ThisDevice tested = device();
        QVERIFY(!identityAfter(tested, 1s).isStable()); // on the way into a room nobody waits long

        std::optional<DeviceSummary> summary;
        Scope flow;
        flow.run([&]() -> Task<> { summary = co_await tested.loadDeviceSummary(60s); });
        // One second is left of the 60 s that loadDeviceSummary() may wait. After set() the
        // summary must come without the clock moving.
        m_clock.advance(59s);
        QVERIFY(!summary);
        m_storage.unlocked->set();
        QVERIFY(summary && summary->identity.isStable());
        QCOMPARE(summary->identity.installationUuid, m_storage.values["tavu_device_uuid"]);
        // The summary has to join the read that the first call began, though that call had stopped
        // waiting for it.
        QCOMPARE(m_storage.reads, 1); // each would ask the user anew
    }

    void asksOnceForAKeyRingThatTheUserRefuses()
    {
        m_storage.refused = true;
        m_storage.reads = 0;
        ThisDevice tested = device();
        const DeviceIdentity identity = wait(tested.readDeviceIdentity());
        // Unlike a key ring that fails, a refused one isn't tried again: the temporary id is kept
        // and given out a second time.
        m_clock.advance(1s);
        QCOMPARE(wait(tested.readDeviceIdentity()).installationUuid, identity.installationUuid);
        QVERIFY(!identity.isStable());
        QCOMPARE(m_storage.reads, 1);
    }

    void reportsHowAJoinWent()
    {
        ThisDevice tested = device();
        JoinTraceReports traces(m_api, tested);
        traces.reportJoinTrace({.phase = "livekit_connect_failed", .detail = QString(1201, u'x')});
        QCOMPARE(m_http.requests.last().address.path(), "/api/client/join_trace");
        const QJsonObject trace = m_http.body();
        // The detail is one character over the limit and loses its last one.
        QCOMPARE(trace["detail"].toString().size(), 1200);
        QCOMPARE(trace["device_model"], "Windows 11 Pro");
        // A missing token is left out of the report altogether, whereas a missing error code is
        // sent as an empty text, as checked below.
        QVERIFY(!trace.contains("session_token"));

        traces.reportJoinTrace({.phase = "token_ok", .sessionToken = "token"});
        QCOMPARE(m_http.body()["error_code"], "");
        QCOMPARE(m_http.body()["session_token"], "token");
    }

private:
    DeviceIdentity identityAfter(ThisDevice &device, Clock::Duration time)
    {
        DeviceIdentity identity;
        Scope flow;
        flow.run([&]() -> Task<> { identity = co_await device.readDeviceIdentity(); });
        m_clock.advance(time);
        // If the read still hangs after that time, this is the default identity, which the flow
        // hasn't filled.
        return identity;
    }

    ThisDevice device()
    {
        // The machine's facts are read from the member at the time of the call, so a case can
        // change them before it asks.
        return ThisDevice(m_clock, m_storage, m_preferences, [this]() -> Task<MachineFacts> { co_return m_machine; });
    }

    ManualClock m_clock;
    MemoryStorage m_storage;
    MemoryPreferences m_preferences;
    MachineFacts m_machine;
    ScriptedHttp m_http;
    ServiceAddresses m_addresses{"https://tavu.example"};
    ServiceTime m_time{m_clock};
    // Built from the three members above it, so it has to be declared after them.
    ServiceApi m_api{m_time, m_http, m_addresses, "key"};
};

QTEST_GUILESS_MAIN(DeviceTest)
#include "test_device.moc"
