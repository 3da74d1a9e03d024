/*
 * Checks how settings are loaded, changed, stored and reset over preferences kept in memory.
 * Stored choices are mostly made on one UserSettings object and read back from another that load()
 * fills afresh, so a value held only by the first can't pass for a stored one. For two accounts,
 * PersonalPreferences stands between a single object and the store. Two tests walk the Qt
 * properties, which covers switches without naming them.
 */
#include "services/PersonalPreferences.h"
#include "services/UserSettings.h"
#include "support/ManualClock.h"
#include "support/Platform.h"

#include <QMetaProperty>
#include <QSignalSpy>
#include <QTest>

class UserSettingsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void init()
    {
        m_preferences.values = {};
        m_preferences.available = true;
    }

    void loadsTheFontSize_data()
    {
        QTest::addColumn<double>("stored");
        QTest::addColumn<double>("size");
        QTest::newRow("too large") << 40.0 << 30.0;
        QTest::newRow("chosen") << 19.5 << 19.5;
    }

    void loadsTheFontSize()
    {
        QFETCH(double, stored);
        // Written past the setter, so the limit is applied in loading: 40 becomes 30, while 19.5
        // stays as it is.
        m_preferences.write("chat_font_size", stored);
        QTEST(load()->fontSize(), "size");
    }

    void remembersEachChoice()
    {
        const auto settings = load();
        settings->setFontSize(99);
        settings->setDarkMode(true);
        settings->setClickableLinks(false);
        settings->setShowSupportersInDrawer(false);
        settings->setTextColor(Qt::blue);
        settings->setBubbleAlignment(BubbleAlignmentMode::AllLeft);
        settings->setPreferredCamera("usb-1", " Front ");

        const auto switches = [&] { // the stored values of all settings that are on or off, by name
            QMap<QString, bool> values;
            const auto now = load();
            for (int i = 0; i < now->metaObject()->propertyCount(); ++i) {
                const QMetaProperty property = now->metaObject()->property(i);
                if (property.isWritable() && property.metaType() == QMetaType::fromType<bool>())
                    values.insert(property.name(), property.read(now.get()).toBool());
            }
            return values;
        };
        const auto before = switches();
        // Guards the loops below, which would pass without checking anything if the map were
        // empty.
        QVERIFY(before.size() >= 12);
        for (const QString &name : before.keys())
            settings->setProperty(qPrintable(name), !before[name]);
        const auto after = switches();
        for (const QString &name : before.keys())
            QVERIFY2(after[name] != before[name], qPrintable(name));
        // Puts the switches back, because the checks that follow expect the choices made at the
        // top, such as dark mode on and clickable links off.
        for (const QString &name : before.keys())
            settings->setProperty(qPrintable(name), before[name]);

        const auto next = load();
        QCOMPARE(next->fontSize(), 30);
        QVERIFY(next->darkMode());
        QVERIFY(!next->clickableLinks());
        QCOMPARE(next->textColor(), QColor(Qt::blue));
        QCOMPARE(next->bubbleAlignment(), BubbleAlignmentMode::AllLeft);
        QCOMPARE(next->preferredCamera(), (PreferredDevice{"usb-1", "Front"}));

        next->resetChatSettings();
        const auto afterReset = load();
        QCOMPARE(afterReset->fontSize(), 24);
        QVERIFY(!afterReset->darkMode());
        QVERIFY(afterReset->clickableLinks());
        QVERIFY(!afterReset->showSupportersInDrawer()); // the only one that isn't reset
        QCOMPARE(afterReset->preferredCamera(), PreferredDevice());
    }

    // Only the devices are the computer's.
    void belongToTheAccount()
    {
        PersonalPreferences personal(m_preferences);
        personal.signedIn(17);
        UserSettings settings(nullptr);
        m_loading.run(settings.initChatSettings(m_clock, personal));
        // Takes the writable properties except objectName, which every QObject has. The preferred
        // camera isn't among them, so this map can be back to usual while the camera stays.
        const auto values = [&] {
            QVariantMap all;
            for (int i = 0; i < settings.metaObject()->propertyCount(); ++i) {
                const QMetaProperty property = settings.metaObject()->property(i);
                if (property.isWritable() && QByteArray(property.name()) != "objectName")
                    all.insert(property.name(), property.read(&settings));
            }
            return all;
        };
        const QVariantMap usual = values();
        for (const auto &[name, value] : usual.asKeyValueRange()) {
            if (value.metaType() == QMetaType::fromType<bool>())
                settings.setProperty(qPrintable(name), !value.toBool());
        }
        settings.setFontSize(30);
        settings.setTextColor(Qt::blue);
        settings.setBubbleAlignment(BubbleAlignmentMode::AllLeft);
        settings.setPreferredCamera("usb-1", "Front");
        const QVariantMap chosen = values();
        // A writable property that isn't changed above fails here, so a new setting that isn't a
        // bool needs a choice of its own in this test.
        for (const auto &[name, value] : usual.asKeyValueRange())
            QVERIFY2(chosen[name] != value, qPrintable(name));

        // loadAgain() makes the same object take the values of the account now signed in: the
        // usual ones for 18, which has chosen nothing, and later those of 17 again.
        personal.signedIn(18);
        settings.loadAgain();
        QCOMPARE(values(), usual);
        QCOMPARE(settings.preferredCamera().id, "usb-1");
        personal.signedIn(17);
        settings.loadAgain();
        QCOMPARE(values(), chosen);
    }

    void tellsOnlyRealChanges()
    {
        const auto settings = load();
        settings->setPreferredAudioInput("a", "Headset");
        // Created after the first choice, so that its signal isn't counted.
        const QSignalSpy changes(settings.get(), &UserSettings::changed);
        const QJsonObject stored = m_preferences.values;
        // 24 is already the size in use, and an empty label for the same device leaves "Headset",
        // so none of these three calls may signal or write.
        settings->setFontSize(24);
        settings->setTextColor(Qt::yellow); // would not be legible, so it is black as before
        settings->setPreferredAudioInput("a", "");
        QCOMPARE(changes.size(), 0);
        QCOMPARE(m_preferences.values, stored);

        settings->setPreferredAudioInput("b", " "); // keeps the label
        QCOMPARE(settings->preferredAudioInput(), (PreferredDevice{"b", "Headset"}));
        // Without an id both entries go, whatever the label says. Together with the change to "b"
        // that makes two signals.
        settings->setPreferredAudioInput({}, "Headset");
        QCOMPARE(changes.size(), 2);
        QVERIFY(!m_preferences.values.contains("chat_preferred_audio_input"));
        QVERIFY(!m_preferences.values.contains("chat_preferred_audio_input_label"));
    }

    void worksWithoutAStore()
    {
        m_preferences.available = false;
        const auto settings = load();
        m_clock.advance(std::chrono::seconds(3));
        settings->setDarkMode(true);
        QVERIFY(settings->darkMode());
    }

private:
    // Starts the loading and returns without waiting for it. Callers that check values straight
    // away count on it having ended by then.
    std::unique_ptr<UserSettings> load()
    {
        auto settings = std::make_unique<UserSettings>(nullptr);
        m_loading.run(settings->initChatSettings(m_clock, m_preferences));
        return settings;
    }

    ManualClock m_clock;
    MemoryPreferences m_preferences;
    // Declared last and so destroyed first, before the clock and the preferences that its loads
    // refer to.
    Scope m_loading;
};

QTEST_GUILESS_MAIN(UserSettingsTest)
#include "test_user_settings.moc"
