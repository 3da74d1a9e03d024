// What the service tells the program at its start: its look, and whether it is still new enough.
#include "services/AppSettingsService.h"
#include "services/VersionCheck.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QCoreApplication>
#include <QTest>

class AppSettingsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { QCoreApplication::setApplicationVersion("1.5.0+7"); }
    void init() { m_preferences.values = {}; }

    void keepsTheLastAnswerForTheNextStart()
    {
        answer({{"success", true},
                {"background", QJsonObject{{"light", QJsonObject{{"type", "solid"}, {"color1", "#336699"}}},
                                           {"dark", QJsonObject{{"color1", "80336699"}, {"color2", "#12345"}}}}},
                {"announcement", "أهلًا"},
                {"announcement_enabled", true}});
        AppSettingsService first(m_clock, m_preferences, m_api);
        wait(first.refreshAppSettings());
        QCOMPARE(m_http.requests.last().address, QUrl("https://tavu.example/api/get_app_settings?platform=windows"));

        AppSettingsService second(m_clock, m_preferences, m_api);
        wait(second.loadCachedAppSettings());
        for (const AppSettingsService *settings : {&first, &second}) {
            QCOMPARE(settings->lightBackground(), (BackgroundSetting{"solid", 0x336699, 0xFFFFFF}));
            QCOMPARE(settings->darkBackground().color1, QColor(0x33, 0x66, 0x99, 0x80));
            QCOMPARE(settings->darkBackground().color2, QColor(0x1E, 0x1E, 0x1E)); // stays dark
            QCOMPARE(settings->announcement(), "أهلًا");
            QVERIFY(settings->announcementEnabled());
        }

        // Without backgrounds the others still change, and a refusal changes nothing. Only `true` counts as true here.
        answer({{"success", true}, {"logo_url", "https://tavu.example/logo.png"}, {"announcement_enabled", 1}});
        wait(second.fetchAppSettings());
        QCOMPARE(second.lightBackground().color1, QColor(0x33, 0x66, 0x99));
        QVERIFY(!second.announcementEnabled());
        answer({{"success", false}, {"announcement", "x"}});
        wait(second.fetchAppSettings());
        QCOMPARE(second.logoUrl(), "https://tavu.example/logo.png");
    }

    void asksWhetherTheVersionWillDo_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<bool>("updateRequired");
        QTest::addColumn<QStringList>("texts"); // least version, installed version, address
        const QString page = "https://tavu.example/app/";
        QTest::newRow("required") << QJsonObject{{"update_required", true},
                                                 {"min_version", "2.0.0"},
                                                 {"update_url", " "}}
                                  << true << QStringList{"2.0.0", "1.5.0", page};
        QTest::newRow("a text is no yes")
            << QJsonObject{{"update_required", "true"}} << false << QStringList{"1.5.0", "1.5.0", page};
        QTest::newRow("refused") << QJsonObject{{"update_required", true}, {"error", "x"}} << false
                                 << QStringList{"1.5.0", "1.5.0", ""};
        // Agreed: after an unreadable answer both versions are "1.0.0". Nobody sees them, as no update is required.
        QTest::newRow("unreadable") << QJsonObject{{"update_required", true}, {"min_version", 2}} << false
                                    << QStringList{"1.0.0", "1.0.0", ""};
    }

    void asksWhetherTheVersionWillDo()
    {
        QFETCH(QJsonObject, reply);
        answer(reply);
        const VersionCheckResult result = wait(checkAppVersion(m_api));
        QCOMPARE(m_http.body(), (QJsonObject{{"app_version", "1.5.0"}, {"platform", "windows"}}));
        QTEST(result.updateRequired, "updateRequired");
        QTEST((QStringList{result.minVersion, result.currentVersion, result.updateUrl}), "texts");
    }

private:
    void answer(const QJsonObject &reply)
    {
        m_http.answer = [reply](const HttpRequest &) { return ScriptedHttp::json(reply); };
    }

    ManualClock m_clock;
    ScriptedHttp m_http;
    MemoryPreferences m_preferences;
    ServiceAddresses m_addresses{"https://tavu.example"};
    ServiceTime m_time{m_clock};
    ServiceApi m_api{m_time, m_http, m_addresses, "key"};
};

QTEST_GUILESS_MAIN(AppSettingsTest)
#include "test_app_settings.moc"
