// Staff change the settings of the room's assistant, and switch it on and off.
#include "PanelWorld.h"
#include "admin/AssistantSettings.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

// Runs the assistant's tab of the control panel against scripted answers. AssistantPanelWorld puts
// a handler for the assistant's calls before the one it inherits, opens the tab and leaves the
// call log empty. The tests then change properties of AssistantSettings, let it save, start or
// stop, and compare its state with the notices and the requests. The answers don't follow from
// what the tab sends, so a test has to script the service's new state before the step that should
// read it.
struct AssistantPanelWorld : PanelWorld {
    explicit AssistantPanelWorld(
        const QByteArray &config =
            R"({"enabled":true,"bot_name":"Rawi","voice_id":"nile","style":"warm","points_balance":10})")
    {
        // The answers must be in place before open(), because the tab loads its settings and
        // voices while it opens.
        setConfig(config);
        replies["tavu_ai/voices"] =
            json(R"({"success":true,"voices":[{"id":3,"voice_id":"nile","gender":"female","dialect":"Kabyle"},
                                            {"id":4,"voice_id":""},{"id":5,"voice_id":"oud"}]})");
        // The capture copies the inherited handler before the assignment replaces it, so calls
        // outside tavu_ai/ still reach it.
        http.answer = [this, others = http.answer](const HttpRequest &request) {
            const QString path = request.address.path();
            if (!path.contains("tavu_ai/"))
                return others(request);
            calls << path.section(u'/', -1);
            // Without a scripted answer a call succeeds with nothing but success. That is how
            // set_active works here, and why removing its entry from the replies makes it succeed
            // again.
            return ScriptedHttp::json(replies.value("tavu_ai/" + calls.last(), {{"success", true}}));
        };
        panel->open("tavu_ai");
        calls.clear();
    }

    void setConfig(const QByteArray &config)
    {
        // A save is answered with the same settings that a load gets. Calling this also replaces
        // an earlier scripted failure of the two calls.
        for (const char *call : {"tavu_ai/config", "tavu_ai/update_room"})
            replies[call] = {{"success", true}, {"tavu_ai", json(config)}};
    }
    AssistantSettings &tab() const { return *qobject_cast<AssistantSettings *>(panel->content()); }
    QString notice(const char *key) const { return texts.text(QStringLiteral("admin.tavu_ai.") + key); }
};

class AssistantSettingsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The service takes 0.055 points a minute.
    void tellsHowLongThePointsLast_data()
    {
        QTest::addColumn<double>("points");
        QTest::addColumn<QString>("text");
        QTest::newRow("none") << 0.0 << "The room has no points left for the assistant";
        QTest::newRow("hardly any") << 0.02 << "Its points last less than a minute";
        QTest::newRow("a minute") << 0.06 << "Its points last about 1 minute";
        QTest::newRow("an hour") << 3.3 << "Its points last about 1 hour";
        QTest::newRow("hours") << 6.6 << "Its points last about 2 hours";
        // 10 / 0.055 is 181.8 minutes, rounded to 182, which is 3 hours and 2 minutes. At the
        // other end 0.02 gives 0.36 of a minute, which isn't shown as 0.
        QTest::newRow("hours and minutes") << 10.0 << "Its points last about 3 hours 2 min";
    }
    void tellsHowLongThePointsLast()
    {
        QFETCH(const double, points);
        // The balance can also come as minutes_balance, and it counts in points there, too: 6.6
        // means 120 minutes, not 6.6.
        AssistantPanelWorld world("{\"enabled\":true,\"minutes_balance\":" + QByteArray::number(points) + "}");
        QTEST(world.tab().runtimeText(), "text");
        QCOMPARE(world.tab().hasPoints(), points > 0);
    }

    void savesWhatWasChosen()
    {
        AssistantPanelWorld world;
        AssistantSettings &tab = world.tab();
        QCOMPARE(tab.voices().size(), 2);
        QCOMPARE(tab.voice()["line"], "Voice 3 · woman · Kabyle");
        tab.setProperty("botName", "Rawi ");
        QVERIFY(!tab.assistantSettingsChanged());
        tab.setProperty("voiceId", "oud");
        QVERIFY(tab.assistantSettingsChanged());
        world.replies["tavu_ai/update_room"] = {{"success", false}};
        tab.save();
        QCOMPARE(world.notices.text(), world.notice("save_failed"));
        QVERIFY(tab.assistantSettingsChanged());
        world.setConfig(R"({"enabled":true,"bot_name":"Rawi","voice_id":"oud","style":"warm"})");
        tab.save();
        QCOMPARE(world.notices.text(), world.notice("saved_success"));
        QVERIFY(!tab.assistantSettingsChanged());
        QCOMPARE(world.asked("update_room")["voice_id"], "oud");

        tab.setProperty("botName", "");
        world.calls.clear();
        tab.save();
        QCOMPARE(world.notices.text(), world.notice("enter_bot_name"));
        QVERIFY(world.calls.isEmpty());
        tab.discardAssistantChanges();
        QCOMPARE(tab.property("botName"), "Rawi");
    }

    // The service has a value that the program's lists don't offer. Saving something else must not change it.
    void keepsWhatTheListsDontHave()
    {
        AssistantPanelWorld world(R"({"enabled":true,"voice_id":"gone","style":"poetic","points_balance":1})");
        AssistantSettings &tab = world.tab();
        QVERIFY(!tab.assistantSettingsChanged());
        tab.toggleRoomAssistant(true);
        QCOMPARE(world.calls.first(), "set_active");
        tab.setProperty("botName", "Rawi");
        tab.save();
        const QJsonObject sent = world.asked("update_room");
        QCOMPARE(sent["voice_id"], "gone");
        QCOMPARE(sent["style"], "poetic");
    }

    void savesBeforeItStarts()
    {
        AssistantPanelWorld world;
        AssistantSettings &tab = world.tab();
        tab.setProperty("style", "funny");
        world.replies["tavu_ai/update_room"] = {{"success", false}};
        tab.toggleRoomAssistant(true);
        // A failed save ends the start, or the assistant would run with another style than the one
        // on the screen.
        QVERIFY(world.calls.contains("update_room") && !world.calls.contains("set_active"));
        world.setConfig(R"({"enabled":true,"active":true,"style":"funny"})");
        // The notice of the failed save has to go first, or it would hide that the start itself
        // shows none.
        world.notices.hide();
        tab.toggleRoomAssistant(true);
        QVERIFY(tab.isActive());
        QVERIFY(!world.notices.isVisible());

        // What was not saved is still there after a stop.
        tab.setProperty("botName", "Rawi");
        world.replies["tavu_ai/set_active"] = {{"success", false}};
        tab.toggleRoomAssistant(false);
        QCOMPARE(world.notices.text(), world.notice("toggle_failed"));
        world.replies.remove("tavu_ai/set_active");
        tab.toggleRoomAssistant(false);
        QCOMPARE(world.asked("set_active")["active"], false);
        QCOMPARE(tab.property("botName"), "Rawi");

        // What the button offers next doesn't depend on the settings, which may not load.
        world.replies["tavu_ai/config"] = {{"success", false}};
        // The scripted settings still say that it is active, and they were loaded again after the
        // last stop.
        QVERIFY(tab.isActive());
        tab.toggleRoomAssistant(false);
        // With the load failing, this can come from the answer to set_active alone.
        QVERIFY(!tab.isActive());
    }

    // A colleague changes the settings while the user has changed only the style.
    void followsOthersAfterAStop()
    {
        AssistantPanelWorld world;
        AssistantSettings &tab = world.tab();
        tab.setProperty("style", "funny");
        world.setConfig(R"({"enabled":true,"bot_name":"Hakawati","voice_id":"nile","style":"smart"})");
        tab.toggleRoomAssistant(false);
        // The stop loads the settings again. The name was untouched and follows the colleague, the
        // style was changed by both and stays as the user has it.
        QCOMPARE(tab.property("botName"), "Hakawati");
        QCOMPARE(tab.property("style"), "funny");
        tab.save();
        QVERIFY(world.dialogs.open.contains("ConfirmDialog"));
        tab.setProperty("botName", "Rawi"); // while the others are being saved
        world.dialogs.answer("ConfirmDialog", true);
        // What is sent was fixed when save() was called, before the name was edited, and the
        // answer doesn't overwrite the newer name.
        QCOMPARE(world.asked("update_room")["bot_name"], "Hakawati");
        QCOMPARE(world.asked("update_room")["style"], "funny");
        QCOMPARE(tab.property("botName"), "Rawi");

        // Neither a refused stop nor refreshing throws away what isn't saved.
        tab.setProperty("style", "warm");
        world.replies["tavu_ai/set_active"] = {{"success", false}};
        tab.toggleRoomAssistant(false);
        QCOMPARE(tab.property("style"), "warm");
        tab.reload();
        QCOMPARE(tab.property("style"), "warm");
        tab.discardAssistantChanges();
        // Discarding goes back to what the service last reported, the colleague's style, not to
        // the one the tab was opened with.
        QCOMPARE(tab.property("style"), "smart");
    }

    void tellsWhyThereIsNothingToSet()
    {
        AssistantPanelWorld without("{}");
        // An answer without any settings means that the room has no assistant, which is different
        // from a load that failed.
        QVERIFY(without.tab().isKnown() && !without.tab().isEnabled());
        without.replies["tavu_ai/config"] = {{"success", false}};
        without.panel->open("tavu_ai");
        QVERIFY(!without.tab().isKnown());
        QCOMPARE(without.tab().errorText(), without.notice("load_failed"));
    }
};

QTEST_GUILESS_MAIN(AssistantSettingsTest)
#include "test_assistant_settings.moc"
