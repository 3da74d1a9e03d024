#include "screens.h"

QList<Scene> peopleScenes()
{
    return {
        {"home", [](Stage &stage) { stage.goHome(); }},
        {"home-menu",
         [](Stage &stage) {
             stage.goHome();
             stage.press("login.menu.options_tooltip");
         }},
        {"room", [](Stage &stage) { stage.enterRoom(); }},
        {"room-written",
         [](Stage &stage) {
             stage.enterRoom();
             stage.walk.type("hi");
             stage.walk.press(Qt::Key_Return);
         }},
        {"room-people",
         [](Stage &stage) {
             stage.enterRoom();
             stage.press("room.menu.tooltip");
             stage.press("room.menu.hide_chat");
         }},
        {"room-reconnecting",
         [](Stage &stage) {
             stage.enterRoom();
             stage.media().becomeReconnecting();
         }},
        {"private-chat",
         [](Stage &stage) {
             stage.enterRoom();
             Chat::present().conversations()->openPrivateChat("user_5002_77");
         }},
        button("room-menu", "room.menu.tooltip"),
        button("drawer", "room.tooltip.private_chats"),
        button("more", "chat.input.more"),
        button("emoji", "chat.input.emoji"),
        door("chat_settings"),
        door("profile", somebody),
        door("profile_editor"),
        door("room_status"),
        door("my_account"),
        door("saved_messages"),
        door("voice_note"),
        door("chat_photo"),
    };
}
