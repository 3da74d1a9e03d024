/*
 * Brings the program to a state from which a scene can go on: started, signed in, or inside a room
 * with people talking. The steps build on one another, so entering a room signs in first and fills
 * the room last. door and button only pack such steps into a Scene, to run when it is given a
 * Stage.
 */
#include "screens.h"

#include <QTest>

using namespace std::chrono_literals;

void Stage::begin()
{
    walk.beHereBefore(look);
    walk.start();
    walk.clock.advance(1s);
    see("login.menu.options_tooltip");
}

void Stage::goHome(const QString &account)
{
    walk.startSignedIn(look, account);
    see("login.menu.options_tooltip");
}

void Stage::enterRoom(const QString &name, const QString &account)
{
    service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::root}, {"omar", roles::root}}}});
    service.control("POST", "wheel", {{"minutes", 0}, {"has_challenge", false}}); // they would lie over the chat
    goHome(account);
    walk.enterRoom(name);
    fillRoom();
}

void Stage::scrollDown() const
{
    // Each wait runs the event loop, so the view can follow one turn before the next.
    for (int turn = 0; turn < 12; ++turn) {
        walk.turnWheel(5);
        QTest::qWait(50);
    }
}

void Stage::turnPages(const QString &key) const
{
    QQuickItem *list = walk.find(walk.text(key));
    while (!list->inherits("QQuickFlickable"))
        list = list->parentItem();
    // The furthest contentY. With a height of 400 and content of 1000, end is 600 and step 340:
    // page2 is pictured at 340, 680 is past the end, and the list is left at 600 without a
    // picture.
    const double end = list->property("contentHeight").toDouble() - list->height();
    const double step = 0.85 * list->height();
    for (int turned = 1; turned * step < end; ++turned) {
        list->setProperty("contentY", turned * step);
        picture(QString("page%1").arg(turned + 1));
    }
    list->setProperty("contentY", end);
}

void Stage::fillRoom()
{
    const QStringList names{"أبو فيصل", longName, "🌙 Noor ✨", "Ali", "عبدالرحمن بن محمد بن عبدالله الشمري",
                            "ريماس",    "قمر",    "Omar"};
    // Roles repeat after five and name types after three, so they mix: i = 5 gives user_5006_77, a
    // visitor with a registered name who says "hi".
    for (int i = 0; i < names.size(); ++i) {
        const int role = QList{roles::visitor, roles::visitor, roles::member, roles::femaleAdmin, roles::root}[i % 5];
        const QString nameType = QList{"P", "", "R"}[i % 3]; // a premium name, none of his own, or a registered one
        const QString metadata = metadataOf(role, {{"RT", nameType}, {"is_registered", !nameType.isEmpty()}});
        const QString identity = QString("user_%1_77").arg(5001 + i);
        media().addParticipant({.identity = identity, .name = names[i], .metadata = metadata});
        say(identity, QList{"👍", "السلام عليكم", "hi"}[i % 3]);
    }
}

void Stage::say(const QString &sender, const QString &text, const QJsonObject &extras)
{
    walk.clock.advance(4s); // nobody may write faster
    QJsonObject message{{"type", "chat"}, {"messageId", ++said}, {"text", text}};
    // Extras go in last, so they can replace the type, messageId or text set above.
    for (const QString &key : extras.keys())
        message.insert(key, extras[key]);
    media().receive(message, "chat", sender);
}

void Stage::enterAsMember(const QJsonObject &wheel)
{
    service.control("POST", "wheel", wheel);
    goHome("layla");
    walk.enterRoom();
    media().addParticipant({.identity = staffMember, .name = "عمر الشامي", .metadata = metadataOf(roles::root)});
}

void Stage::passBy(const QString &key, const QString &step)
{
    press(key);
    picture(step);
    walk.press(Qt::Key_Escape);
}

Scene door(const QString &name, const QVariantMap &values)
{
    // Captured by value, since the function runs after door has returned.
    return {name, [=](Stage &stage) {
                stage.enterRoom();
                stage.open(name, values);
            }};
}

Scene button(const QString &name, const QStringList &keys)
{
    return {name, [=](Stage &stage) {
                stage.enterRoom();
                stage.press(keys);
            }};
}
