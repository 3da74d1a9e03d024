/*
 * Checks which calls the two services send to the host when counts, window state, colours or
 * settings change. In each test a handler registered with a Messenger plays the host: it decodes
 * the call, appends a short form of it to a list through the context pointer, and answers with
 * success. The steps run in order, and the comparison at the end shows both the calls made and
 * those left out.
 */
#include "engine/Messenger.h"
#include "services/DesktopTaskbarBadgeService.h"
#include "services/TitlebarColorService.h"
#include "services/UserSettings.h"

#include <QTest>

class TaskbarBadgeTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void marksTheButtonBehindOtherWindows()
    {
        QStringList calls;
        Messenger messenger;
        messenger.serveFromHost(
            "tavuapp/taskbar_badge",
            [](void *context, const uint8_t *data, size_t size, TavuReply reply, void *replyContext) {
                const auto call = codec::decodeCall(data, size);
                const codec::Value *count = call->arguments.find("count");
                const codec::Value *attention = call->arguments.find("requestAttention");
                *static_cast<QStringList *>(context) << (count ? QString::number(*count->integer()) : "none") +
                                                            (attention && *attention->as<bool>() ? "!" : "");
                const codec::Bytes answer = codec::encodeReply(codec::Reply::success());
                reply(replyContext, answer.data(), answer.size());
            },
            &calls);
        UserSettings settings(nullptr);
        DesktopTaskbarBadgeService badge(messenger, settings);

        badge.updateTaskbarBadge(1); // the user has the window before him, and needs no mark
        QCOMPARE(calls, QStringList());
        // Leaving the window sends the count held back above, as "1" without attention. The rise
        // to 3 then asks for attention, the repeated 3 sends nothing, and the fall to 2 is sent
        // quietly. With silent alerts even the rise to 4 has no "!", and returning sends a call
        // without a count.
        badge.setWindowActive(false);
        badge.updateTaskbarBadge(3);
        badge.updateTaskbarBadge(3);
        badge.updateTaskbarBadge(2);
        settings.setSilentPrivateAlerts(true);
        badge.updateTaskbarBadge(4);
        badge.setWindowActive(true);
        QCOMPARE(calls, QStringList({"1", "3!", "2", "4", "none"}));
    }

    void colorsTheTitleBarAsThePage()
    {
        QList<qint64> reds;
        Messenger messenger;
        messenger.serveFromHost(
            "tavuapp/titlebar",
            [](void *context, const uint8_t *data, size_t size, TavuReply reply, void *replyContext) {
                *static_cast<QList<qint64> *>(context)
                    << *codec::decodeCall(data, size)->arguments.find("r")->integer();
                const codec::Bytes answer = codec::encodeReply(codec::Reply::success());
                reply(replyContext, answer.data(), answer.size());
            },
            &reds);
        UserSettings settings(nullptr);
        TitlebarColorService titleBar(messenger, settings);
        settings.setDarkMode(true); // until the first room was open, the system's colour stays
        titleBar.setTitleBarColor("#2D2D2D");
        settings.setDarkMode(false); // the room's page tells its new colour itself
        // From here on the colour follows the app: red is 0x19 now and 0x1E once dark mode is on,
        // while the setting changed last sends nothing.
        titleBar.applyAppTitleBarColor();
        settings.setDarkMode(true);
        settings.setSilentPrivateAlerts(true);
        QCOMPARE(reds, QList<qint64>({0x2D, 0x19, 0x1E}));
    }
};

QTEST_APPLESS_MAIN(TaskbarBadgeTest)
#include "test_taskbar_badge.moc"
