/*
 * Checks how long RegisteredNames keeps the service's answer about a name. It swaps the scripted
 * answer between calls, moves a manual clock and counts requests, so a kept answer shows by the
 * count standing still. Both a record and "this name is free" are kept for 300 s, but a failure
 * isn't kept at all.
 */
#include "services/RegisteredNames.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QTest>

using namespace std::chrono_literals;

class RegisteredNamesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void asksOncePerFiveMinutes()
    {
        ManualClock clock;
        ScriptedHttp http;
        ServiceAddresses addresses("https://tavu.example");
        ServiceTime time(clock);
        ServiceApi api(time, http, addresses, "key");
        RegisteredNames names(clock, api);

        // The name is registered although the record isn't valid, so the result must hold a record
        // with isValid false.
        const QJsonObject premium{{"display_name", "ليلى"}, {"RT", "P"}, {"is_valid", false}};
        http.answer = [&](const HttpRequest &) {
            return ScriptedHttp::json({{"success", true}, {"is_registered", true}, {"data", premium}});
        };
        const auto record = wait(names.checkRegisteredName("ليلى"));
        QCOMPARE(record->accountType, RegistrationType::Premium);
        QVERIFY(!record->isValid);
        QCOMPARE(http.body(), QJsonObject({{"display_name", encodeB64Text("ليلى")}}));

        // The answer that a name is free is kept, too. After a failure the service is asked again.
        http.answer = [](const HttpRequest &) { return ScriptedHttp::json({{"success", false}}); };
        clock.advance(299s);
        // The service would now say that the name is free, so a record at 299 s can only be the
        // kept one.
        QVERIFY(wait(names.checkRegisteredName("ليلى")));
        clock.advance(1s);
        QVERIFY(!wait(names.checkRegisteredName("ليلى")));
        QVERIFY(!wait(names.checkRegisteredName("ليلى")));
        // One request at the start and one at 300 s. The check right after that was answered from
        // what was kept.
        QCOMPARE(http.requests.size(), 2);

        http.answer = [](const HttpRequest &) { return ScriptedHttp::fail(Failure::Offline); };
        QVERIFY(!wait(names.checkRegisteredName("سارة")));
        QVERIFY(!wait(names.checkRegisteredName("سارة")));
        // Both failed calls went out, 2 + 2 = 4.
        QCOMPARE(http.requests.size(), 4);

        http.answer = [](const HttpRequest &) { return ScriptedHttp::json({}, 503); };
        QVERIFY(!wait(names.checkRegisteredName("سارة")));
        http.answer = [&](const HttpRequest &) {
            return ScriptedHttp::json({{"success", true}, {"is_registered", true}, {"data", premium}});
        };
        // The clock hasn't moved since the 503, so a kept failure would hide this record.
        QVERIFY(wait(names.checkRegisteredName("سارة")));
    }
};

QTEST_GUILESS_MAIN(RegisteredNamesTest)
#include "test_registered_names.moc"
