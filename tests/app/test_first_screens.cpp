/*
 * Leads the language screen, the forced update, the conditions and the opening of links through
 * their cases without a window. Time is moved by hand, the preferences can be made to fail, and
 * the launcher notes which addresses it was asked to open. The tests share one set of members, so
 * a language, a notice or an opened address from one test is still there in the next. Each
 * therefore sets the language it relies on, and takes or clears what was opened where an old entry
 * could mislead. The folder of the assets is shared as well and must be put back after a change.
 */
#include "app/Conditions.h"
#include "app/FirstRun.h"
#include "app/ForcedUpdate.h"
#include "app/LaunchGate.h"
#include "base/Assets.h"
#include "base/Translations.h"
#include "services/ExternalLinks.h"
#include "services/ServiceAddresses.h"
#include "support/ManualClock.h"
#include "support/Places.h"
#include "support/Platform.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"

#include <QTest>

using namespace std::chrono_literals;

class FirstScreensTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void remembersLanguageAndTerms()
    {
        m_navigator.restart("/language");
        FirstRun firstRun(m_ui, m_preferences);
        firstRun.continueFromLanguageScreen();
        firstRun.selectLanguage("ar");
        QCOMPARE(m_translations.locale(), "ar");
        QVERIFY(!firstRun.canContinue());
        // The refusal must come in the language chosen a moment ago, and the screen must stay.
        firstRun.continueFromLanguageScreen();
        QCOMPARE(m_notices.text(), m_translations.text("terms.agree_required"));
        QCOMPARE(m_navigator.route(), "/language");

        firstRun.setTermsAccepted(true);
        QVERIFY(firstRun.canContinue());
        m_preferences.available = false;
        firstRun.continueFromLanguageScreen();
        // Even after three seconds he must not have moved on, and the text must be the error, not
        // the earlier demand to agree.
        m_clock.advance(3s);
        QCOMPARE(m_navigator.route(), "/language");
        QCOMPARE(m_notices.text(), m_translations.text("common.error"));

        m_preferences.available = true;
        // The language and the agreement are not given again: a failed attempt must not lose them.
        firstRun.continueFromLanguageScreen();
        QCOMPARE(m_navigator.route(), Navigator::home);
        QCOMPARE(m_preferences.boolean("terms_accepted"), true);
        QCOMPARE(m_preferences.boolean("app_language_selected"), true);
        QCOMPARE(m_preferences.text("locale"), "ar");
    }

    void saysWhatToUpdate()
    {
        LaunchGate gate(m_clock, m_preferences, m_navigator, {});
        ForcedUpdate screen(gate, m_translations, m_addresses, m_links, m_notices);
        // Set after the screen was made, so the description must follow the language of the
        // moment.
        m_translations.setLocale("fr");

        // An address and a message of nothing but spaces count as missing: the screen falls back
        // to its own text and to the app's page.
        gate.requireUpdate(
            {.updateRequired = true, .minVersion = {}, .currentVersion = {}, .updateUrl = " ", .updateMessage = " \n"});
        QVERIFY(screen.description().startsWith("Une nouvelle version"));
        screen.openUpdateLink();
        // Taken out of the list, so that the next check can't be satisfied by this address.
        QCOMPARE(m_launcher.opened.takeLast(), QUrl("https://tavu.example/app/"));

        // The message is used without its outer spaces, but an address that isn't of the web gives
        // way to the app's page.
        gate.requireUpdate({.updateRequired = true,
                            .minVersion = {},
                            .currentVersion = {},
                            .updateUrl = "file:///usr/bin/true",
                            .updateMessage = " Now "});
        QCOMPARE(screen.description(), "Now");
        screen.openUpdateLink();
        QCOMPARE(m_launcher.opened.takeLast(), QUrl("https://tavu.example/app/"));

        m_launcher.working = false;
        screen.openUpdateLink();
        // Restored before the comparison, which leaves the function when it fails and would
        // otherwise hand a broken launcher to the next test.
        m_launcher.working = true;
        QCOMPARE(m_notices.text(), "Impossible d'ouvrir le lien de mise à jour");
    }

    void hasTextsOfItsOwnWithoutTheFiles()
    {
        assets::setFolder("/nowhere");
        // A new object, because m_translations may already hold texts from the real folder.
        Translations missing;
        missing.setLocale("ar");
        const LaunchGate gate(m_clock, m_preferences, m_navigator, {});
        const ForcedUpdate screen(gate, missing, m_addresses, m_links, m_notices);
        QCOMPARE(screen.ownText("update.button"), "تحديث الآن");
        assets::setFolder(places::assets());
    }

    void opensWebAddressesOnly_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("opened");
        QTest::newRow("no scheme") << "tavu.example/a?b=1" << "https://tavu.example/a?b=1";
        QTest::newRow("spaces") << "  http://tavu.example " << "http://tavu.example";
        QTest::newRow("capitals") << "Https://tavu.example" << "https://tavu.example";
        QTest::newRow("a file") << "file:///etc/passwd" << "https://file///etc/passwd";
        QTest::newRow("nothing") << " " << "";
    }

    void opensWebAddressesOnly()
    {
        QFETCH(QString, text);
        // For the row where nothing may open, an address from an earlier row would look like a
        // result.
        m_launcher.opened.clear();
        m_links.openExternalUrl(text);
        const QString opened = m_launcher.opened.isEmpty() ? QString() : m_launcher.opened.last().toString();
        QTEST(opened, "opened");
    }

    void findsTheConditionsInTheUsersLanguage()
    {
        Conditions conditions(m_addresses, m_translations, m_links, m_navigator);
        m_translations.setLocale("ar");
        QCOMPARE(conditions.address(), QUrl("https://tavu.example/app/conditions/ar"));
        QCOMPARE(conditions.address("fr"), QUrl("https://tavu.example/app/conditions/fr"));
        // The "fr" asked for above was for that one call; opening uses the user's language again.
        conditions.open("privacy.html");
        QCOMPARE(m_launcher.opened.last(), QUrl("https://tavu.example/app/conditions/ar/privacy.html"));
        conditions.open();
        QCOMPARE(m_launcher.opened.last(), QUrl("https://tavu.example/app/conditions/ar/"));
    }

private:
    ManualClock m_clock;
    MemoryPreferences m_preferences;
    ScriptedLauncher m_launcher;
    ExternalLinks m_links{m_launcher};
    ServiceAddresses m_addresses{"https://tavu.example"};
    Translations m_translations;
    Navigator m_navigator{nullptr};
    Notices m_notices{m_clock};
    Dialogs m_dialogs{nullptr};
    Openers m_openers{nullptr};
    AccountChanges m_changes;
    // Must stay below the members it is made from, since members are built in the order in which
    // they are declared.
    const Ui m_ui{m_clock, m_translations, m_dialogs, m_notices, m_openers, m_navigator, m_changes};
};

QTEST_GUILESS_MAIN(FirstScreensTest)
#include "test_first_screens.moc"
