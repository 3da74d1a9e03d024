/*
 * Checks the themes a room can have and which of them the chat shows. The first tests turn presets
 * and JSON into themes and back. The later ones go through a RoomWorld, where the service's reply
 * gives the theme on entering and messages from the staff change it afterwards.
 */
#include "room/RoomTheme.h"

#include "base/Assets.h"
#include "base/Failure.h"
#include "support/Places.h"
#include "support/RoomWorld.h"
#include "support/Wait.h"

#include <QFile>
#include <QTest>

class RoomThemeTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void comesWithPresets()
    {
        assets::setFolder(places::assets());
        QCOMPARE(roomThemePresets().size(), 18);
        for (const RoomTheme &theme : roomThemePresets())
            QVERIFY(QFile::exists(assets::path("background/" + theme.backgroundImage)));
        // Presets count from 1 but their pictures from 0, so number 18 has bgs17.png. Numbers
        // outside 1 to 18 give the first preset.
        QCOMPARE(roomThemePreset(18).backgroundImage, "bgs17.png");
        for (int number : {1, 0, -1, 19})
            QCOMPARE(roomThemePreset(number).id, 1);
    }

    void isReadAndWritten()
    {
        for (const RoomTheme &theme : roomThemePresets())
            QCOMPARE(readRoomTheme(roomThemeToJson(theme)), theme);
        QCOMPARE(readRoomTheme({}), RoomTheme());

        const RoomTheme theme = readRoomTheme({{"primary_color", "#00FF00"}, {"my_bubble_color", "8000ff00"}});
        QCOMPARE(theme.primaryColor, QColor(0, 255, 0));
        // Eight digits begin with the opacity: 80 is 128 of 255, then come red, green and blue.
        // The "#" may be missing when read, and is left out when written.
        QCOMPARE(theme.myBubbleColor, QColor(0, 255, 0, 128));
        QCOMPARE(roomThemeToJson(theme)["my_bubble_color"], "8000FF00");
        QVERIFY_EXCEPTION_THROWN(readRoomTheme({{"primary_color", "green"}}), FailureError);
    }

    // The picture's name comes from other people's programs, and becomes a file's name.
    void takesOnlyKnownPictures_data()
    {
        QTest::addColumn<QString>("picture");
        QTest::newRow("bgs17.png") << "bgs17.png";
        for (const char *other : {"bgs18.png", "../images/logo-primary.png", "/etc/passwd", "BGS1.png", ""})
            QTest::newRow(other) << "bgs0.png";
    }
    void takesOnlyKnownPictures()
    {
        // The row's name is the input itself, so the table needs only the expected picture.
        const QString name = QString::fromLatin1(QTest::currentDataTag());
        QTEST(readRoomTheme({{"background_image", name}}).backgroundImage, "picture");
    }

    void isOfferedByTheService()
    {
        RoomWorld world;
        ChatTemplate &chat = *world.room.chatTemplate();
        world.replies["get_chat_templates"] = {{"success", true}, {"templates", 5}};
        // The reply claims success, but its templates are no list, so the call has to fail.
        QVERIFY(!wait(chat.fetchChatTemplates()));
        // A number beyond the 18 presets is passed on as it came.
        const QJsonObject theme{{"id", 19}};
        world.replies["get_chat_templates"] = {{"success", true}, {"templates", QJsonArray{theme}}};
        QCOMPARE(wait(chat.fetchChatTemplates()), QList<QJsonObject>{theme});
    }

    void isWhatTheStaffChose()
    {
        RoomWorld world;
        world.replies["get_chat_template"] = {{"success", true}, {"chat_template", 3}};
        ScriptedMediaRoom &media = world.enter({{.identity = "user_2_77", .metadata = metadataOf(roles::admin)}});
        const ChatTemplate &chat = *world.room.chatTemplate();
        QCOMPARE(chat.currentRoomTheme(), roomThemePreset(3));

        const auto choose = [&](int id, const QJsonValue &theme) {
            media.receive({{"type", "template_update"}, {"template_id", id}, {"template_data", theme}}, "floor_control",
                          "user_2_77");
        };
        choose(4, QJsonObject{{"primary_color", "#123456"}});
        QCOMPARE(chat.currentRoomTheme().primaryColor, QColor(0x123456));
        // Neither a colour that can't be read nor the number 0 changes anything: template 4 stays.
        choose(5, QJsonObject{{"primary_color", "green"}});
        choose(0, {});
        QCOMPARE(chat.chatTemplateId(), 4);
        // A number without a theme of its own stands for the preset of that number.
        choose(5, {});
        QCOMPARE(chat.effectiveRoomTheme(), roomThemePreset(5));
        world.settings.setDarkMode(true);
        // Dark mode changes only what is shown. The staff's choice is kept beneath it.
        QCOMPARE(chat.effectiveRoomTheme(), darkModeRoomTheme());
        QCOMPARE(chat.currentRoomTheme(), roomThemePreset(5));
    }
};

QTEST_GUILESS_MAIN(RoomThemeTest)
#include "test_room_theme.moc"
