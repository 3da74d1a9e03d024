// The user's settings: those that ask him first, and the choice of devices.
#include "base/Assets.h"
#include "settings/SettingsDialogs.h"
#include "support/ManualClock.h"
#include "support/Places.h"
#include "support/ScriptedDialogs.h"
#include "support/ScriptedMediaDevices.h"

#include <QTest>

// Tries the settings page with scripted dialogs and devices in place of a user and his machine.
// Each test builds a World of its own, puts the coming answers into dialogs.answers, acts through
// page or opens a dialog through openers, and reads the outcome from settings, texts or dialogs. A
// dialog's answers are used up in their order, so they must be there before the call that asks.
class SettingsTest : public QObject
{
    Q_OBJECT

    struct World {
        World() { texts.setLocale("en"); }

        // The devices on offer; the chosen one in brackets.
        static QString shown(const QVariantList &choices)
        {
            QStringList labels;
            for (const QVariant &choice : choices) {
                const QVariantMap device = choice.toMap();
                const QString label = device["label"].toString();
                labels << (device["isChosen"].toBool() ? "[" + label + "]" : label);
            }
            return labels.join(", ");
        }

        Translations texts;
        UserSettings settings{nullptr};
        ScriptedMediaDevices devices;
        ScriptedDialogs dialogs;
        Openers openers{nullptr};
        ManualClock clock;
        Notices notices{clock};
        Navigator navigator{nullptr};
        AccountChanges changes;
        // Members are built from top to bottom, and ui and page are handed those above them, so
        // both must stay below what they use.
        const Ui ui{clock, texts, dialogs, notices, openers, navigator, changes};
        SettingsDialogs page{ui, settings, devices};
    };

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void turnsTheLanguageWhenItIsClosed()
    {
        World world;
        world.dialogs.answers["ChatSettingsDialog"] = {"fr"};
        world.openers.open("chat_settings");
        QCOMPARE(world.texts.locale(), "fr");
    }

    void asksBeforeItSilencesPrivateAlerts()
    {
        World world;
        // Three calls but only two questions: the first answer refuses and the setting stays off,
        // the second agrees. Ending the silence must not ask.
        world.dialogs.answers["ConfirmDialog"] = {false, true};
        world.page.setSilentPrivateAlerts(true);
        QVERIFY(!world.settings.silentPrivateAlerts());
        world.page.setSilentPrivateAlerts(true);
        QVERIFY(world.settings.silentPrivateAlerts());
        world.page.setSilentPrivateAlerts(false);
        QVERIFY(!world.settings.silentPrivateAlerts());
        QCOMPARE(world.dialogs.shown.size(), 2);
    }

    void asksNothingAnyMoreOnceTheDialogIsClosed()
    {
        World world;
        // No answer is scripted yet, so the dialog stays open and the question lies on top of it.
        // The second opening ends with std::nullopt, which closes the dialog, and the question has
        // to go with it.
        world.openers.open("chat_settings");
        world.page.confirmResetChatSettings();
        QCOMPARE(world.dialogs.open, (QStringList{"ChatSettingsDialog", "ConfirmDialog"}));
        world.dialogs.answers["ChatSettingsDialog"] = {std::nullopt};
        world.openers.open("chat_settings");
        QCOMPARE(world.dialogs.open, QStringList());
    }

    void keepsTextsLegible()
    {
        World world;
        // Blue is taken as it is, the dismissed picker leaves it alone, and yellow ends up as
        // black.
        world.dialogs.answers["ColorPickerDialog"] = {QColor("#0000FF"), std::nullopt, QColor("#FFFF00")};
        const auto pick = [&] {
            world.page.pickTextColor();
            return world.settings.textColor().name();
        };
        QCOMPARE(pick(), "#0000ff");
        QCOMPARE(pick(), "#0000ff");
        QCOMPARE(pick(), "#000000");
    }

    void offersTheDevicesThatAreThere()
    {
        World world;
        QCOMPARE(World::shown(world.page.cameras()), "");
        QCOMPARE(World::shown(world.page.microphones()), "[The system’s microphone], Microphone");
        world.page.chooseMicrophone("microphone");
        QCOMPARE(World::shown(world.page.microphones()), "The system’s microphone, [Microphone]");
        world.devices.plug(MediaDevice::AudioOutput, {{"headset", "Headset"}});
        world.page.chooseSpeaker("headset");
        QCOMPARE(World::shown(world.page.speakers()), "The system’s speaker, [Headset]");
        QCOMPARE(World::shown(world.page.microphones()), "The system’s microphone, [Microphone]");

        // The device is plugged in again and has another id. Another device has no name.
        world.devices.plug(MediaDevice::AudioInput, {{"usb-2", ""}, {"usb-7", " microphone"}});
        // The stored id "microphone" is gone, so the device is recognised by its name, whatever
        // the space and the capital. A device without a name is shown by its id.
        QCOMPARE(World::shown(world.page.microphones()), "The system’s microphone, usb-2, [ microphone]");
        world.devices.plug(MediaDevice::AudioInput, {{"usb-2", ""}});
        QCOMPARE(World::shown(world.page.microphones()), "[The system’s microphone], usb-2");
        // Falling back to the system's microphone changes only what is shown as chosen; the stored
        // choice stays.
        QCOMPARE(world.settings.preferredAudioInput().id, "microphone");
    }
};

QTEST_MAIN(SettingsTest)
#include "test_settings.moc"
