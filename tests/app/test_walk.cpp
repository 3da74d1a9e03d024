#include "WalkFixture.h"

#include <QDirIterator>
#include <QTest>

using namespace std::chrono_literals;

class WalkTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void fromTheFirstRunToTheThird_data()
    {
        QTest::addColumn<QString>("language");
        QTest::addColumn<bool>("dark");
        QTest::newRow("arabic") << "العربية" << false;
        QTest::newRow("arabic-dark") << "العربية" << true;
        QTest::newRow("english") << "English" << false;
        QTest::newRow("english-dark") << "English" << true;
        QTest::newRow("french") << "Français" << false;
    }

    void fromTheFirstRunToTheThird()
    {
        QFETCH(QString, language);
        QFETCH(bool, dark);
        const SignInPorts ports;
        Walk walk(m_service);
        walk.preferences.write("chat_dark_mode", dark);
        walk.start();
        walk.clock.advance(1s);
        walk.click(language);
        walk.click(walk.text("terms.checkbox_label"));
        walk.save("language");
        walk.click(walk.text("lang.continue"));

        walk.click(walk.text("login.menu.options_tooltip"));
        walk.see(walk.text("login.menu.about"));
        QVERIFY(!walk.find(walk.text("login.auth.logout_button")));
        walk.save("menu");
        walk.click(walk.text("login.menu.about"));
        walk.see(walk.text("about.privacy_title"));
        walk.save("about");
        walk.click(walk.text("about.close"));

        walk.click(walk.text("login.auth.login_button"));
        walk.see(walk.text("login.signin.browser_info"));
        walk.save("sign-in");
        walk.browser.choice = "account=layla";
        walk.click("Google");
        walk.seeNoMore(walk.text("login.auth.login_button"));

        // The session is there again with the next start.
        walk.start();
        walk.clock.advance(1s);
        walk.click(walk.text("login.menu.options_tooltip"));
        walk.save("member");
        walk.click(walk.text("login.auth.logout_button"));
        walk.see(walk.text("login.auth.logout_title"));
        walk.save("sign-out");
        walk.click(walk.text("login.auth.logout_action"));
        walk.see(walk.text("login.auth.login_button"));

        walk.start();
        walk.clock.advance(1s);
        walk.see(walk.text("login.auth.login_button"));
        walk.press(Qt::Key_Back);
        walk.see(walk.text("login.exit.title"));
        walk.save("exit");
        QVERIFY(!walk.hasEnded());
        walk.click(walk.text("login.exit.exit"));
        QVERIFY(walk.hasEnded());
    }

    void keepsANameThatIsTooLong()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.click("ديوان القصيد");
        walk.see(walk.text("login.profile.name_hint"));
        const QString name = "ليلى بنت عبد الرحمن بن محمد الحربي";
        walk.type(name);
        walk.see(walk.text("common.too_long", {{"count", name.size() - longestDisplayName}}));
        walk.press(Qt::Key_Return);
        walk.see(walk.text("login.profile.name_long"));
        walk.see(name);
        while (walk.find(walk.text("common.too_long", {{"count", 1}})) == nullptr)
            walk.press(Qt::Key_Backspace);
        walk.press(Qt::Key_Backspace);
        walk.press(Qt::Key_Return);
        walk.see(walk.text("room.menu.tooltip"));
        QCOMPARE(RoomController::present().displayName(), name.left(longestDisplayName));
    }

    // Layla writes the same number wherever she can. Nobody finds it after her, on the screen or in a file, until she is
    // back.
    void twoAccountsFindNothingOfEachOther()
    {
        Walk walk(m_service);
        const QString trace = "0612345678", neighbour = "user_1202_77";
        walk.preferences.values = {{"favorite_rooms", QJsonArray{"77"}}, // stored by a version that knew no accounts
                                   {"saved_messages", R"(["my number is 0612345678"])"},
                                   {"ignored_users_v1", QJsonArray{"u:1202"}},
                                   {"reject_private_messages", true}};
        const QString owner = u'/' + QString::number(walk.startSignedIn());
        Openers &doors = Openers::present();
        const auto choices = [&] {
            SavedMessages::present().reload();
            const ChatPrivacy &privacy = *Chat::present().privacy();
            const UserSettings &settings = UserSettings::present();
            return QList<bool>{RoomListTabs::present().favoritesPage()->rows()->rowCount() > 0,
                               SavedMessages::present().texts().join(u' ').contains(trace),
                               privacy.isUserIgnored(neighbour),
                               privacy.rejectPrivateMessages(),
                               privacy.isPrivateChatBlocked("user_5_77"),
                               settings.textColor() == QColor(Qt::blue),
                               settings.fontSize() == 30};
        };
        const auto enter = [&](const QString &name) {
            walk.enterRoom(name);
            walk.mediaRooms.last()->addParticipant({.identity = "user_4_77", .name = "Omar"});
        };
        enter("ليلى " + trace);
        walk.type("to all " + trace);
        Chat::present().conversations()->openPrivateChat("user_4_77");
        walk.type("to you " + trace);
        doors.open("assistant");
        walk.see(walk.text("ai.message_hint"));
        walk.type("to the assistant " + trace);
        Chat::present().privacy()->togglePrivateChatBlock("user_5_77");
        UserSettings::present().setTextColor(Qt::blue);
        UserSettings::present().setFontSize(30);
        QCOMPARE(choices(), QList<bool>(7, true));

        walk.changeAccount("omar");
        QCOMPARE(choices(), QList<bool>(7, false));
        walk.click("ديوان القصيد");
        walk.see(walk.text("login.profile.name_hint"));
        QVERIFY(!walk.shows(trace));
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("login.profile.name_hint"));
        enter("عمر");
        QVERIFY(!walk.shows(trace));
        Chat::present().conversations()->openPrivateChat("user_4_77");
        for (const char *door : {"saved_messages", "sound_library", "gift_leaderboard", "chat_settings", "assistant"}) {
            doors.open(door);
            QTest::qWait(300); // some of them load
            QVERIFY2(!walk.shows(trace), door);
            if (Dialogs::present().isOpen())
                walk.press(Qt::Key_Escape);
            walk.waitUntil([] { return !Dialogs::present().isOpen(); }, door);
        }
        for (QDirIterator files(walk.folder(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
            QFile file(files.next());
            QVERIFY(file.open(QFile::ReadOnly));
            QVERIFY2(!file.readAll().contains(trace.toUtf8()), qPrintable(file.fileName()));
        }
        for (const QString &key : walk.preferences.values.keys()) {
            const QByteArray stored = encodeJson(QJsonObject{{key, walk.preferences.values[key]}});
            QVERIFY2(!stored.contains(trace.toUtf8()) || key.endsWith(owner), stored.constData());
        }

        walk.changeAccount("layla");
        QCOMPARE(choices(), QList<bool>(7, true));
        walk.click("ديوان القصيد");
        walk.see("ليلى " + trace);
        walk.press(Qt::Key_Return);
        walk.see("to all " + trace);
    }

    void staysSignedInNoLongerThanTheSession()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.see(walk.text("rooms.segment.all"));
        QVERIFY(!walk.find(walk.text("login.auth.login_button")));

        walk.end();
        // As if much time had passed for the service, too: it tells the program what time it is.
        walk.secureStorage.values["secure_session_expires_at"] = QString::number(walk.clock.msSinceEpoch() / 1000 - 1);
        walk.start();
        walk.clock.advance(1s);
        walk.see(walk.text("login.auth.login_button"));
    }

    void keepsASignInThroughALink()
    {
        const SignInPorts ports;
        Walk walk(m_service);
        walk.beHereBefore();
        walk.start();
        walk.clock.advance(1s);
        walk.click(walk.text("login.auth.login_button"));
        walk.click("Google");
        walk.openLink("tavu://room/9001");
        walk.clock.advance(1s);
        walk.see("غرفة مقفلة");
        QVERIFY(walk.find(walk.text("login.signin.browser_info")));
        walk.browser.choice = "account=layla";
        walk.browser.open(walk.browser.opened.last()); // he continues on the page that he had opened
        walk.see("ليلى الحربي");
        walk.seeNoMore(walk.text("login.signin.browser_info"));
        walk.save("signed-in");
    }

    void tellsOnceThatNothingKeepsTheSignIn()
    {
        const SignInPorts ports;
        Walk walk(m_service);
        walk.beHereBefore();
        walk.secureStorage.failing = true;
        walk.browser.choice = "account=layla";
        for (const bool isFirst : {true, false}) {
            walk.start();
            walk.clock.advance(1s);
            walk.click(walk.text("login.auth.login_button"));
            walk.click("Google");
            walk.seeNoMore(walk.text("login.auth.login_button"));
            if (isFirst) {
                walk.see(walk.text("login.signin.not_kept"));
                walk.save("not-kept");
            }
            QCOMPARE(walk.find(walk.text("login.signin.not_kept")) != nullptr, isFirst);
        }
    }

    void tellsOfALockedKeyRing_data() { addLooks(); }
    void tellsOfALockedKeyRing()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.beSignedIn(look);
        walk.secureStorage.unlocked.emplace();
        walk.start();
        walk.seeInTime(walk.text("login.signin.key_ring"));
        walk.save("key-ring");
        walk.click(walk.text("login.auth.login_button"));
        walk.see(walk.text("login.signin.browser_info"));
        walk.clock.advance(20s);
        walk.save("key-ring-prompt");
        walk.secureStorage.unlocked->set();
        walk.seeNoMore(walk.text("login.signin.browser_info"));
        walk.seeNoMore(walk.text("login.signin.key_ring"));
        walk.seeNoMore(walk.text("login.auth.login_button"));

        walk.secureStorage.refused = true;
        walk.start();
        walk.clock.advance(1s);
        walk.see(walk.text("login.signin.locked_away"));
        walk.save("key-ring-refused");
        walk.secureStorage.refused = false; // he has unlocked it elsewhere
        walk.click(walk.text("login.auth.login_button"));
        walk.seeNoMore(walk.text("login.auth.login_button"));
        QVERIFY(!walk.find(walk.text("login.signin.browser_info")));
    }

    void choosesTheLanguageByKeyboard()
    {
        Walk walk(m_service);
        walk.start();
        walk.clock.advance(1s);
        walk.click("English");
        walk.press(Qt::Key_Tab); // moves the keyboard on to the terms
        walk.press(Qt::Key_Space);
        QVERIFY(FirstRun::present().termsAccepted());
        QCOMPARE(FirstRun::present().selectedLanguage(), "en");
        walk.press(Qt::Key_Backtab);
        walk.press(Qt::Key_Down);
        QCOMPARE(FirstRun::present().selectedLanguage(), "fr");
    }

    void deletesTheAccount()
    {
        Walk walk(m_service);
        const qint64 id = walk.startSignedIn();
        walk.click(walk.text("login.menu.options_tooltip"));
        const QString account = walk.text("login.menu.my_account") + u'\n';
        walk.click(account + walk.text("login.menu.my_account_id", {{"id", id}}));
        walk.see(walk.text("login.auth.delete_account"));
        walk.save("account");
        walk.click(walk.text("login.auth.delete_account"));
        walk.see(walk.text("login.auth.delete_account_title"));
        walk.save("delete");
        walk.click(walk.text("login.auth.delete_account_confirm"));
        walk.see(walk.text("login.auth.delete_account_success"));
        walk.save("deleted");
        walk.closeWindow();
        QVERIFY(walk.hasEnded());
    }

    void standsInTheWayOfAnOldVersion()
    {
        m_service.control("POST", "version", {{"min_version", "99.0.0"}});
        Walk walk(m_service);
        walk.start();
        walk.see(walk.text("update.button"));
        walk.save("update");
        walk.click(walk.text("update.button"));
        QCOMPARE(walk.browser.opened.last().path(), "/app/");
    }

    void entersRooms_data() { addLooks(); }
    void entersRooms()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.beSignedIn(look);

        // He enters a room by its card. He is asked for his name, which is then stored.
        walk.start();
        walk.clock.advance(1s);
        walk.enterRoom();
        walk.save("room");

        // Another start hands over a link. The user has to leave his room first; if he stays, the link is forgotten.
        walk.openLink("tavu://room/9003");
        walk.see(walk.text("room.disconnect.confirm"));
        walk.click(walk.text("room.disconnect.cancel"));
        walk.seeNoMore(walk.text("room.disconnect.confirm"));
        walk.openLink("tavu://room/9001");
        walk.click(walk.text("room.disconnect.exit"));
        walk.clock.advance(1s);
        walk.click("غرفة مقفلة");
        walk.save("link");
        walk.click(walk.text("login.profile.saved_names_tooltip"));
        walk.see(walk.text("login.profile.no_saved_names"));
        walk.click(walk.text("common.close")); // only the notice, which stands out of the dialog
        walk.seeNoMore(walk.text("login.profile.no_saved_names"));
        walk.click(walk.text("login.profile.join_room_button"));
        walk.see(walk.text("rooms.room_locked_title"));
        walk.save("refused");
        walk.click(walk.text("rooms.ok"));

        // He starts the program with a link to a room.
        walk.start({"tavu://room/1000"});
        walk.clock.advance(1s);
        walk.click("الدعم الفني");
        walk.click(walk.text("login.profile.join_room_button"));
        walk.see(walk.text("room.menu.tooltip"));
        walk.closeWindow(); // asks whether he wants to leave the room
        walk.click(walk.text("room.disconnect.exit"));
        walk.see(walk.text("login.menu.options_tooltip"));
        QVERIFY(!walk.hasEnded());

        // A room can need a newer program than the service itself does.
        walk.openLink("tavu://room/9018");
        walk.clock.advance(1s);
        walk.click("تحديث مطلوب");
        walk.click(walk.text("login.profile.join_room_button"));
        walk.see(walk.text("update.button"));
        walk.save("refused-for-an-update");
        walk.closeWindow();
        walk.waitUntil([&] { return walk.hasEnded(); }, "the end");
    }

    void tellsWhyHeIsNotLetIn()
    {
        std::optional<Walk> program;
        const auto begin = [&] {
            program.reset();
            program.emplace(m_service);
            program->beSignedIn({"ar"});
            program->preferences.write("display_name", "ليلى");
            program->start();
            program->clock.advance(1s);
        };
        begin();
        const auto told = [&](const QString &key) { return program->text("rooms." + key + "_subtitle"); };
        const auto left = [&](const QString &unit, int count) {
            const QString time = program->text("restriction." + unit, {{"count", count}});
            return u'\n' + program->text("restriction.remaining", {{"time", time}});
        };
        struct Refusal {
            QString room;
            QString title;
            QString text = {};
        };
        const QList<Refusal> refusals = {
            // rooms of the stand-in service that refuse everybody, from number 9001 on
            {"غرفة مقفلة", "room_locked"},
            {"غرفة ممتلئة", "room_full"},
            {"غرفة غير مفعّلة", "room_inactive"},
            {"غرفة انتهى اشتراكها", "room_expired"},
            {"محظور من الغرفة 3 ساعات", "banned", "السبب: إزعاج المتحدثين" + left("hours", 3)},
            {"جهاز محظور", "banned", "السبب: مخالفة شروط الغرفة"},
            {"جهاز محظور يومين", "banned", "هذا الجهاز محظور" + left("days", 2)},
            {"شبكة محظورة", "banned", "شبكتك محظورة من هذه الغرفة" + left("minutes", 30)},
            {"اسم محمي", "name_protected"},
            {"اسم محجوز للإدارة", "name_reserved_master"},
            {"اسم محجوز", "name_reserved"},
            {"اسم مستخدم الآن", "name_in_use"},
            {"اسم يتطلب تسجيل الدخول", "name_requires_signin"},
            {"حساب غير مكتمل", "please_sign_in"},
            {"جلسة منتهية", "please_sign_in"},
            {"جهاز تغيّر", "please_sign_in"},
            {"محاولات كثيرة", "rate_limited"},
        };
        for (int number = 9001; const Refusal &refusal : refusals) {
            const bool signsIn = refusal.title == "please_sign_in";
            Walk &walk = *program;
            walk.openLink("tavu://room/" + QString::number(number));
            walk.clock.advance(1s);
            walk.click(refusal.room);
            walk.click(walk.text("login.profile.join_room_button"));
            walk.see(walk.text("rooms." + refusal.title + (signsIn ? "" : "_title")));
            walk.see(refusal.text.isEmpty() ? told(refusal.title) : refusal.text);
            walk.save(QString::number(number++));
            walk.press(Qt::Key_Escape);
            if (signsIn) {
                walk.see(walk.text("login.signin.browser_info"));
                begin(); // his session is over
            }
        }
    }
};

QTEST_MAIN(WalkTest)
#include "test_walk.moc"
