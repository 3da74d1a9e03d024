// The screens and dialogs of the whole program, to look at: screens FOLDER [SCENE [SIZE]] saves pictures of all scenes, in
// three languages, both themes and three sizes of the window, with long names and full lists.
#include "WalkFixture.h"
#include "base/Assets.h"

#include <QDir>
#include <QGuiApplication>
#include <QStyleHints>
#include <QTest>

using namespace std::chrono_literals;

static const QString longName = "Camille de Saint-Rémy-lès-Chevreuse et de la Tour d’Auvergne";

static void enterRoom(Walk &walk, DevService &service)
{
    const QJsonObject majlis{{"room_number", 77}, {"staff", QJsonObject{{"layla", 9}, {"omar", 9}}}};
    service.control("POST", "rooms", {{"rooms", QJsonArray{majlis}}});
    walk.mediaRooms.guest->metadata = R"({"tp":9,"RT":"P","is_registered":true})";
    walk.enterRoom("أبو عبدالله الراوي صاحب المجلس الكبير");
    ScriptedMediaRoom &media = *walk.mediaRooms.last();
    const QStringList names{"أبو فيصل", longName, "🌙 Noor ✨", "Ali", "عبدالرحمن بن محمد بن عبدالله الشمري",
                            "ريماس",    "قمر",    "Omar"};
    for (int i = 0; i < names.size(); ++i) {
        const QString role = QString(R"({"tp":%1,"RT":"%2","is_registered":%3})")
                                 .arg(QList{0, 0, 1, 3, 9}[i % 5])
                                 .arg(QList{"P", "", "R"}[i % 3])
                                 .arg(i % 3 == 1 ? "false" : "true");
        const QString identity = QString("user_%1_77").arg(5001 + i);
        media.addParticipant({.identity = identity, .name = names[i], .metadata = role});
        media.receive({{"type", "chat"}, {"messageId", i + 1}, {"text", QList{"👍", "السلام عليكم", "hi"}[i % 3]}},
                      "chat", identity);
    }
}

struct Scene {
    QString name;
    std::function<void(Walk &, DevService &)> play;
};

static Scene door(const QString &name, const QVariantMap &values = {})
{
    return {name, [=](Walk &walk, DevService &service) {
                enterRoom(walk, service);
                Openers::present().open(name, values);
            }};
}

static Scene press(const QString &name, const QString &key)
{
    return {name, [=](Walk &walk, DevService &service) {
                enterRoom(walk, service);
                walk.click(walk.text(key));
            }};
}

static Scene panelTab(const QString &name)
{
    return {"admin_" + name, [=](Walk &walk, DevService &service) {
                enterRoom(walk, service);
                Openers::present().open("admin_panel");
                walk.click(walk.text("admin.tab_" + name));
            }};
}

static const QVariantMap somebody{{"identity", "user_5001_77"}, {"name", "أبو فيصل"}};

static const QList<Scene> scenes = {
    {"home", [](Walk &, DevService &) {}},
    {"home-menu", [](Walk &walk, DevService &) { walk.click(walk.text("login.menu.options_tooltip")); }},
    {"room", enterRoom},
    {"room-written",
     [](Walk &walk, DevService &service) {
         enterRoom(walk, service);
         walk.type("hi");
         walk.press(Qt::Key_Return);
     }},
    {"room-people",
     [](Walk &walk, DevService &service) {
         enterRoom(walk, service);
         walk.click(walk.text("room.menu.tooltip"));
         walk.click(walk.text("room.menu.hide_chat"));
     }},
    {"room-reconnecting",
     [](Walk &walk, DevService &service) {
         enterRoom(walk, service);
         walk.mediaRooms.last()->becomeReconnecting();
     }},
    {"private-chat",
     [](Walk &walk, DevService &service) {
         enterRoom(walk, service);
         Chat::present().conversations()->openPrivateChat("user_5002_77");
     }},
    press("room-menu", "room.menu.tooltip"),
    press("drawer", "room.tooltip.private_chats"),
    press("more", "chat.input.more"),
    press("emoji", "chat.input.emoji"),
    door("chat_settings"),
    door("sound_library"),
    door("admin_panel"),
    panelTab("members"),
    panelTab("online"),
    panelTab("settings"),
    panelTab("activity_log"),
    door("new_poll"),
    door("competitions"),
    door("public_message"),
    door("gift_leaderboard"),
    door("assistant"),
    door("games"),
    door("gift_showcase"),
    door("member_showcase", somebody),
    door("profile", somebody),
    door("profile_editor"),
    door("send_gift", somebody),
    door("participant_admin", somebody),
    door("room_status"),
    door("my_account"),
    door("saved_messages"),
    door("voice_note"),
    door("chat_photo"),
};

int main(int count, char **arguments)
{
    QGuiApplication application(count, arguments);
    WalkFixture::initMain();
    application.styleHints()->setCursorFlashTime(0); // carets are in all pictures
    const QStringList given = application.arguments();
    const QDir folder(given.value(1, "screens"));
    folder.mkpath(".");
    qputenv("TAVU_PICTURES", folder.absolutePath().toUtf8());
    DevService service;
    for (const Scene &scene : scenes) {
        for (const QSize size : {QSize(1280, 720), QSize(800, 600), QSize(640, 480)}) {
            const QString window = QString("%1x%2").arg(size.width()).arg(size.height());
            if (given.value(2, scene.name) != scene.name || given.value(3, window) != window)
                continue;
            for (const Look &look :
                 {Look{"ar", false, size}, Look{"en", true, size}, Look{"fr", false, size}, Look{"ar", true, size}}) {
                const QString name =
                    QStringList{scene.name, window, look.locale, look.isDark ? "dark" : "light"}.join('-');
                Walk walk(service);
                try {
                    walk.startSignedIn(look, "omar");
                    walk.see(walk.text("login.menu.options_tooltip"));
                    scene.play(walk, service);
                    QTest::qWait(600);
                    walk.clock.advance(1s);
                } catch (const std::exception &failure) {
                    qWarning("%s: %s", qUtf8Printable(name), failure.what());
                }
                walk.save(name);
                service.control("POST", "reset");
            }
        }
    }
    return 0;
}
