// The scenes of the tool `screens`: each leads to one screen, dialog or menu, by the way that a person takes.
#pragma once

#include "Walk.h"

struct Stage {
    DevService &service; // forgets all after the scene
    Walk &walk;
    const Look &look;
    std::function<void(const QString &step)> picture; // of what is seen on the way; its end is always taken
    int said = 0;
    std::optional<SignInPorts> ports = {}; // kept until the program has ended

    // The beginnings that most scenes share
    void begin(); // signed out
    void goHome(const QString &account = "omar");
    // Under Omar's registered name. Others with long and short names talk.
    void enterRoom(const QString &name = "عمر الشامي", const QString &account = "omar");
    void enterAsMember(const QJsonObject &wheel = {{"minutes", 0}, {"has_challenge", false}}); // Layla; Omar is staff
    void open(const QString &door, const QVariantMap &values = {}) const { Openers::present().open(door, values); }
    void see(const QString &key, const QVariantMap &values = {}) const { walk.see(walk.text(key, values)); }
    void scrollDown() const; // to the end of what is in the window's middle
    void turnPages(const QString &key) const; // to the end of the list with that text; takes pictures of those between
    void press(const QString &key) const { walk.click(walk.text(key)); }
    void press(const QStringList &keys) const // one after the other
    {
        for (const QString &key : keys)
            press(key);
    }
    void passBy(const QString &key, const QString &step); // takes the picture of what the button opens, and closes that

    // In the room
    ScriptedMediaRoom &media() const { return *walk.mediaRooms.last(); }
    void fillRoom();
    void say(const QString &sender, const QString &text, const QJsonObject &extras = {}); // after a little while
    ChatMessage latest() const { return RoomController::present().chatLog()->chatMessages().constLast(); }
};

struct Scene {
    QString name;
    std::function<void(Stage &)> play; // begins before the program has started
};

inline const QString longName = "Camille de Saint-Rémy-lès-Chevreuse et de la Tour d’Auvergne";
inline const QString ownName = longName.left(30); // the longest under which one may enter
inline const QString longest = "عبدالرحمن بن محمد بن عبدالله الشمري القحطاني";
inline const QString longText =
    "سنبدأ مسابقة الليلة بعد ساعة من الآن، فمن أراد أن يشارك فليكن هنا في الموعد، ولا تنسوا أن تدعوا "
    "أصدقاءكم. Everybody is welcome, also those who have never played before!";
inline const QString staffMember = "user_1202_77"; // of the staff, for enterAsMember()
inline const QVariantMap somebody{{"identity", "user_5001_77"}, {"name", "أبو فيصل"}}; // he is in the room

// In the room, the door of a feature, or the buttons with these texts, one after the other.
Scene door(const QString &name, const QVariantMap &values = {});
Scene button(const QString &name, const QStringList &keys);

QList<Scene> peopleScenes(); // getting in and around, the people, what they say and who they are
QList<Scene> staffScenes();
QList<Scene> sharedScenes(); // what a room does together
