#include "screens.h"

static Scene panelTab(const QString &name)
{
    return {"admin_" + name, [=](Stage &stage) {
                stage.enterRoom();
                stage.open("admin_panel");
                stage.press("admin.tab_" + name);
            }};
}

QList<Scene> moreScenes()
{
    return {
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
        door("send_gift", somebody),
        door("participant_admin", somebody),
    };
}
