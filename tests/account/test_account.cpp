// Signing in, signing out and deleting the account as the user does it: in the program's own dialogs, with a browser
// that follows the addresses it is given.
#include "account/AccountDialogs.h"
#include "account/SignInDialogs.h"
#include "base/Assets.h"
#include "browse/RoomPictures.h"
#include "services/UserSettings.h"
#include "support/Browser.h"
#include "support/DevService.h"
#include "support/Places.h"
#include "support/SignInWorld.h"
#include "ui/Fonts.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// Puts the account dialogs in a real window and works them by the texts a user reads. find looks
// for a visible item by its text and press clicks the button around it. A question that ends in
// yes or no goes through start, which runs it in flows while answer stays empty until the result
// is there, so the tests poll answer. signInAs skips the dialogs and takes a session straight from
// the service. init resets the shared service before it builds a new Program, and cleanup destroys
// that Program before it asks the service for problems.
struct Program : SignInWorld<Browser> {
    explicit Program(const QString &origin) : SignInWorld(origin)
    {
        texts.setLocale("en");
        view.engine()->addImportPath("qrc:/qt/qml");
        // The dialogs need an item to live in, so an empty one becomes the root. The component
        // dies at the end of this constructor, but the item it created stays with the view.
        QQmlComponent component(view.engine());
        component.setData("import QtQuick\nItem {}", {});
        view.setContent({}, nullptr, component.create());
        // The empty item has no size of its own. This gives it the 1000 by 720 of the window.
        view.setResizeMode(QQuickView::SizeRootObjectToView);
        view.resize(1000, 720);
        view.show();
        // This must follow setContent, as the view has no root object before it.
        dialogs.setHost(view.rootObject());
        // signsOut counts on this start: a sign-out that fails must leave the route at /home.
        navigator.restart("/home");
    }

    // The visible item with that text. When dialogs are open, the topmost one that has such an item counts.
    QQuickItem *find(const QString &text) const { return find(view.contentItem(), text); }
    // Depth first, and the last child before the first, because later siblings are drawn above
    // earlier ones when their z is equal. The text must match as a whole, so "Sign out" doesn't
    // find "Sign out?".
    static QQuickItem *find(QQuickItem *in, const QString &text)
    {
        if (!in->isVisible())
            return nullptr;
        const auto children = in->childItems();
        for (auto child = children.crbegin(); child != children.crend(); ++child) {
            if (QQuickItem *found = find(*child, text))
                return found;
        }
        // The children have been tried by now, so the innermost match wins. For a button that is
        // usually its label, which is why press climbs up from what it gets here. An item without
        // a text property reads as an empty string.
        return in->property("text").toString() == text ? in : nullptr;
    }

    // Waits for a button that can be pressed, and presses it.
    bool press(const QString &text) const
    {
        // Climbs from the text to the button around it. The result is null when the text isn't
        // there or stands outside a button, such as in a heading.
        const auto button = [&] {
            QQuickItem *item = find(text);
            while (item && !item->inherits("QQuickAbstractButton"))
                item = item->parentItem();
            return item;
        };
        if (!QTest::qWaitFor([&] { return button(); }))
            return false;
        // The signal is invoked by name, so neither the mouse position nor the focus matters, and
        // its handlers have run when this returns.
        return QMetaObject::invokeMethod(button(), "clicked");
    }

    // The old answer is cleared before the question runs, since a question can be answered at
    // once: a user who is signed in already gets true before start returns.
    void start(Task<bool> question)
    {
        answer.reset();
        flows.restart(keepAnswer(std::move(question)));
    }
    // The task is taken by value, so that it lives in this coroutine's frame for as long as it is
    // awaited.
    Task<> keepAnswer(Task<bool> question) { answer = co_await std::move(question); }

    void signInAs(DevService &service, const QString &account, int seconds = 3600)
    {
        const QJsonObject session = service.control("POST", "sessions", {{"account", account}, {"seconds", seconds}});
        const QJsonObject user = session["user"].toObject();
        // The service's sessions end by the real time.
        clock.advance(std::chrono::milliseconds(QDateTime::currentMSecsSinceEpoch() - clock.msSinceEpoch()));
        // Only the id and the provider are stored, so the name stays empty. The provider must be
        // there because it tells a guest from a member. Saving comes first, as restoreSession
        // reads what is stored.
        store.saveSession(session["session_token"].toString(), session["expires_at"].toInteger(),
                          {.id = user["id"].toInteger(), .authProvider = user["auth_provider"].toString()});
        wait(auth.restoreSession());
    }

    // Members are made in this order and destroyed in reverse. So settings stands before theme,
    // cache before pictures, which takes its path, and changes before ui, which is built from it.
    UserSettings settings{nullptr};
    Theme theme{settings};
    Navigator navigator{nullptr};
    Dialogs dialogs{nullptr};
    Notices notices{clock};
    Openers openers{nullptr};
    QTemporaryDir cache;
    Pictures pictures{http, clock, cache.path()};
    RoomPictures roomPictures{addresses};
    // Counts the calls of the callback given to accountDialogs. It must still be 0 after a
    // sign-out that was cancelled.
    int roomResets = 0;
    AccountChanges changes;
    const Ui ui{clock, texts, dialogs, notices, openers, navigator, changes};
    SignInDialogs signInDialogs{ui, auth, signIn};
    ExternalLinks links{launcher};
    AccountDialogs accountDialogs{ui, auth, api, links, [this]() -> Task<> {
                                      ++roomResets;
                                      co_return;
                                  }};
    QQuickView view;
    // Empty while the question is open, then what the user's choice led to.
    std::optional<bool> answer;
    // Declared last and so destroyed first, while the objects that a running task may use still
    // exist.
    Scope flows;
};

} // namespace

class TestAccount : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        fonts::loadAppFont();
    }
    // The service is shared by all tests here, so it is reset before a new Program can talk to it.
    void init()
    {
        m_service.control("POST", "reset");
        m_program = std::make_unique<Program>(m_service.origin());
    }
    // The Program goes first, so that nothing of it is running when the service is asked. A
    // problem the service noted fails the test even if its own checks held.
    void cleanup()
    {
        m_program.reset();
        QCOMPARE(m_service.problems(), QJsonArray());
    }

    void signsInAfterAFailure()
    {
        Program &program = *m_program;
        program.storage.failing = true; // without a key ring the session lives until the program ends
        RoomSummary room;
        room.roomNumber = 7;
        room.roomName = "ليالي";
        program.start(program.signInDialogs.ensureSignedIn(room));
        QTRY_VERIFY(program.find("Sign in to enter “ليالي”"));
        QCOMPARE(wait(program.signInDialogs.ensureSignedIn()), false); // a second prompt isn't opened

        program.launcher.choice = "account=fahad"; // the service has suspended this account
        QVERIFY(program.press("Google"));
        QTRY_VERIFY(program.find("هذا الحساب موقوف، تواصل مع الدعم"));
        // A refused account is reported in the prompt, but the question stays open, so the user
        // can try another provider.
        QCOMPARE(program.answer, std::nullopt);

        program.launcher.choice = "account=layla";
        QVERIFY(program.press("Apple"));
        QTRY_COMPARE(program.answer, true);
        QTRY_VERIFY(!program.find("Apple"));
        QVERIFY(!wait(program.store.readSessionToken()).isEmpty());
        // He is signed in now, so the answer is there right after start, without waiting and
        // without a button to press.
        program.start(program.signInDialogs.ensureSignedIn());
        QCOMPARE(program.answer, true);
    }

    void letsTheUserThinkAgain()
    {
        Program &program = *m_program;
        program.start(program.signInDialogs.ensureSignedIn());
        QVERIFY(program.press("Apple"));
        // Waits until the browser has been opened, so that "Not now" really interrupts an attempt
        // under way.
        QTRY_COMPARE(program.launcher.opened.size(), 1);
        QVERIFY(program.press("Not now"));
        QTRY_COMPARE(program.answer, false);
        QVERIFY(!program.auth.isBusy());
        // The port is free again: nobody waits for the browser any more.
        QVERIFY(QTcpServer().listen(QHostAddress::LocalHost, 8082));
    }

    void asksAgainWhenTheSessionIsOver()
    {
        Program &program = *m_program;
        program.signInAs(m_service, "layla", 60);
        QCOMPARE(wait(program.signInDialogs.ensureSignedIn()), true);

        // The session lasts 60 seconds, and 61 put the program's clock past its end. The service
        // goes by real time and would still accept it, so the program has to notice by itself.
        program.clock.advance(61s);
        program.launcher.choice = "account=layla";
        program.start(program.signInDialogs.ensureSignedIn());
        QVERIFY(program.press("Google"));
        QTRY_COMPARE(program.answer, true);
    }

    void signsInAgainWhenTheServiceHasEndedTheSession()
    {
        Program &program = *m_program;
        program.signInAs(m_service, "layla");
        // Joins the two here: when the service refuses a request because its session has ended,
        // the store ends that session too.
        program.api.onSessionEnded = [&](const HttpRequest &refused) { program.store.endSessionOf(refused); };
        int times = 0;
        connect(&program.signInDialogs, &SignInDialogs::signedInAnew, this, [&] { ++times; });
        // The service forgets the session while the program still believes in it. The request to
        // delete the account is the first to find out.
        m_service.control("DELETE", "sessions");
        program.openers.open("my_account");
        QVERIFY(program.press("Delete account") && program.press("Delete my account"));
        QTRY_COMPARE(program.notices.text(), program.texts.text("rooms.session_expired"));
        QVERIFY(!program.auth.isSignedIn());

        program.launcher.choice = "account=layla";
        // A dialog opened by its name gives no answer to wait for, so the signal is counted
        // instead.
        program.openers.open("sign_in");
        QVERIFY(program.press("Google"));
        QTRY_COMPARE(times, 1);
        QVERIFY(program.auth.isSignedIn());
    }

    void changesTheAccount()
    {
        Program &program = *m_program;
        program.signInAs(m_service, "layla");
        // This prompt opens although he is signed in, whereas ensureSignedIn would answer true at
        // once.
        program.start(program.signInDialogs.showSignInPrompt());
        QTRY_VERIFY(program.find("Google"));
        QVERIFY(!program.find(program.texts.text("rooms.session_expired"))); // he is signed in
        program.launcher.choice = "account=omar";
        QVERIFY(program.press("Google"));
        QTRY_COMPARE(program.answer, true);
        // signInAs stored no name, so this one can only come from the new sign-in.
        QCOMPARE(program.auth.currentAccount()->name, "عمر الشامي");
    }

    void makesAGuestAMember()
    {
        Program &program = *m_program;
        int members = 0;
        connect(&program.signInDialogs, &SignInDialogs::signedInAnew, this, [&] { ++members; });
        program.signInAs(m_service, "guest");
        program.openers.open("guest_sign_in", {{"feature", "luckyWheel"}});
        QTRY_VERIFY(program.find("Sign in with your account to spin the lucky wheel."));

        program.launcher.choice = "account=guest";
        QVERIFY(program.press("Google"));
        // Waits for the attempt to begin before waiting for its end. Otherwise the second check
        // could hold before anything had happened.
        QTRY_VERIFY(program.auth.isBusy());
        QTRY_VERIFY(!program.auth.isBusy());
        QCOMPARE(members, 0); // with that account he is still a guest

        program.launcher.choice = "account=fahad";
        QVERIFY(program.press("Google"));
        QTRY_VERIFY(program.find("هذا الحساب موقوف، تواصل مع الدعم"));

        program.launcher.choice = "account=layla";
        QVERIFY(program.press("Google"));
        // Exactly one: neither the guest's sign-in nor the suspended account has counted as a new
        // member.
        QTRY_COMPARE(members, 1);
        QTRY_VERIFY(!program.find("Google"));
    }

    void signsOut()
    {
        Program &program = *m_program;
        program.signInAs(m_service, "layla");
        program.openers.open("my_account");
        QVERIFY(program.press("Sign out"));
        QVERIFY(program.press("Cancel"));
        QTRY_VERIFY(!program.find("Sign out?"));
        QCOMPARE(program.roomResets, 0);
        QVERIFY(program.auth.isSignedIn());

        // When the stored session can't be deleted the user must be told, as his token is still there.
        program.storage.undeletable = QStringList("secure_session_token");
        // Opens the question itself, without the way through my_account that was used above.
        program.openers.open("sign_out");
        QVERIFY(program.press("Sign out"));
        QTRY_VERIFY(!program.notices.text().isEmpty());
        QVERIFY(program.auth.isSignedIn());
        QCOMPARE(program.navigator.route(), "/home");

        program.storage.undeletable.clear();
        program.openers.open("sign_out");
        QVERIFY(program.press("Sign out"));
        QTRY_COMPARE(program.navigator.route(), Navigator::home);
        QVERIFY(!program.auth.isSignedIn());
        QVERIFY(program.storage.values.find("secure_session_token") == program.storage.values.end());
    }

    void deletesTheAccount()
    {
        Program &program = *m_program;
        program.signInAs(m_service, "layla");
        // Goes through the whole deletion and returns the notice that follows. The old notice is
        // hidden first, or it would pass for the new one. If a button or the notice doesn't appear
        // the result is empty, which matches none of the expected texts.
        const auto deleteAccount = [&] {
            program.notices.hide();
            program.openers.open("my_account");
            const bool isAsked = program.press("Delete account") && program.press("Delete my account");
            const bool isAnswered = QTest::qWaitFor([&] {
                const bool isTold = program.notices.isVisible();
                if (!isTold)
                    program.clock.advance(500ms); // the service is asked again after a pause
                return isTold;
            });
            return isAsked && isAnswered ? program.notices.text() : QString();
        };
        const auto fail = [&](QJsonObject fault) {
            fault.insert("endpoint", "/kit/delete_account.php");
            m_service.control("POST", "faults", fault);
        };
        // A clear refusal is final: one fault is enough for the error text.
        fail({{"error", "forbidden"}, {"times", 1}});
        QCOMPARE(deleteAccount(), program.texts.text("login.auth.delete_account_error"));
        // Two faults, one for the first request and one for its repetition. After both the program
        // can't know whether the account was deleted, and says so. Then the faults are used up and
        // the next try succeeds.
        fail({{"status", 502}, {"body", "html"}, {"times", 2}});
        QCOMPARE(deleteAccount(), program.texts.text("error.outcome_unknown"));
        QCOMPARE(deleteAccount(), program.texts.text("login.auth.delete_account_success"));
        fail({{"swallow", "drop"}, {"times", 1}}); // the answer is lost, so the program asks a second time
        QCOMPARE(deleteAccount(), program.texts.text("login.auth.delete_account_already"));
        QVERIFY(program.auth.isSignedIn()); // the service deletes the account some time later
    }

private:
    SignInPorts m_ports;
    DevService m_service;
    // Held by pointer, so that init and cleanup decide when it is made and destroyed.
    std::unique_ptr<Program> m_program;
};

// The dialogs need a window, hence the main function with a GUI. The moc output is included below
// because a class with Q_OBJECT stands in this .cpp file.
QTEST_MAIN(TestAccount)
#include "test_account.moc"
