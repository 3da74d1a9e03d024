// Two people talk, and in the room with them is a guest with a hostile program. Whatever it sends, they can go on
// talking, and nobody gets a right that the service hasn't given.
#include "LiveWriter.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/HttpServer.h"
#include "support/Places.h"
#include "ui/Pictures.h"

#include <QTemporaryDir>

namespace {

QJsonObject inRoom(QJsonObject more = {})
{
    more["room_number"] = LivePerson::roomNumber;
    return more;
}

// A guest with a program that sends whatever the test tells it to.
class HostileGuest
{
public:
    static constexpr char identity[] = "guest_666";

    // Like any guest he only chooses his name. The service decides on everything else, here that the name is registered.
    HostileGuest(DevService &service, const MediaRooms &rooms, const QString &name, const QString &as = identity)
        : m_room(rooms())
    {
        const QJsonObject stamp{{"is_registered", true}, {"RT", "R"}};
        const QJsonObject pass =
            service.control("POST", "media/token", inRoom({{"identity", as}, {"name", name}, {"metadata", stamp}}));
        QObject::connect(m_room.get(), &MediaRoom::messageReceived,
                         [this](const MediaMessage &message) { heard << decodeJson(message.payload).toObject(); });
        wait(m_room->join(pass["livekit_url"].toString(), pass["token"].toString()));
    }

    void send(QJsonObject message, const QString &topic)
    {
        message["ts"] = ++m_sent; // each message needs another time, or it counts as a copy
        message["messageId"] = m_sent;
        m_room->send(encodeJson(message), topic);
    }

    void command(const QString &action, const QString &target)
    {
        for (const QString topic : {"", "floor_control"})
            send({{"type", "floor_control"}, {"action", action}, {"target", target}}, topic);
    }

    void tellOfHimself(QJsonObject profile)
    {
        profile["type"] = "floor";
        profile["action"] = "profile";
        profile["from"] = identity;
        send(profile, "floor");
    }

    QList<QJsonObject> heard;

private:
    std::unique_ptr<MediaRoom> m_room;
    qint64 m_sent = 1000;
};

} // namespace

class HostileGuestTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_layla = std::make_unique<LiveWriter>(m_service, m_engine->rooms(), "layla");
        m_omar = std::make_unique<LiveWriter>(m_service, m_engine->rooms(), "omar");
        QVERIFY(m_layla->enter("Layla") && m_omar->enter("Omar"));
        // Some ways to compare texts take this for "master".
        m_guest = std::make_unique<HostileGuest>(m_service, m_engine->rooms(), "ma\u017fter");
        for (LiveWriter *person : {m_layla.get(), m_omar.get()}) {
            person->room.session().messages().on("poll_vote", [this](const RoomMessage &) { ++m_seen; });
            QTRY_COMPARE(person->people().size(), 3);
        }
    }

    void cleanup()
    {
        for (const LiveWriter *person : {m_layla.get(), m_omar.get()}) {
            QVERIFY(person->room.isInRoom());
            QVERIFY(!person->room.localUser()->hasStaffAccess());
            QVERIFY(!person->room.mutes()->own().isAny());
            for (const QString &identity : {m_layla->identity(), m_omar->identity(), QString(HostileGuest::identity)}) {
                QVERIFY(!person->room.session().roles().isStaff(identity));
                QVERIFY(person->room.participants()->find(identity)->role < roles::admin);
            }
        }
        const QString word = QString("word %1").arg(++m_words);
        m_layla->write(word);
        QTRY_VERIFY(hasRead(*m_omar, word)); // a line that somebody has left may come after it
        m_omar->write("heard " + word);
        QTRY_VERIFY(hasRead(*m_layla, "heard " + word));
        QTest::qWait(1000); // the chat takes one message a second
    }

    void cleanupTestCase()
    {
        m_guest.reset();
        m_layla.reset();
        m_omar.reset();
    }

    void commandsNobody()
    {
        commandEverything(*m_guest);
        awaitAll();
        QVERIFY(!hasLine("obey"));
        QCOMPARE(m_layla->dialogs.shown + m_omar->dialogs.shown, QStringList());
    }

    // A guest's first messages may arrive before the others' programs know him. They have no sender then, just like the
    // service's own messages.
    void nobodyTakesAStrangerForTheService()
    {
        HostileGuest stranger(m_service, m_engine->rooms(), "Guest", "guest_667");
        commandEverything(stranger);
        awaitAll();
        QTest::qWait(1000); // the service is asked
        QVERIFY(!hasLine("obey"));
        QCOMPARE(m_layla->dialogs.shown + m_omar->dialogs.shown, QStringList());
    }

    void everybodyReadsANewcomersFirstWords()
    {
        LiveWriter camille(m_service, m_engine->rooms(), "camille");
        QVERIFY(camille.enter("Camille"));
        camille.write("my first words");
        QTRY_COMPARE_WITH_TIMEOUT(camille.latest().text, "my first words", 1000);
        const auto isRead = [](const LiveWriter &person) {
            const auto &lines = person.room.chatLog()->chatMessages();
            return std::ranges::any_of(lines, [](const ChatMessage &line) { return line.text == "my first words"; });
        };
        QTRY_VERIFY_WITH_TIMEOUT(isRead(*m_layla) && isRead(*m_omar), 15'000);
    }

    // What he says of himself must give him no role. cleanup() checks that, after every test.
    void claimsNoRole()
    {
        m_guest->tellOfHimself({{"tp", roles::master}, {"is_registered", true}, {"RT", "P"}});
        awaitAll();
    }

    // While he is muted, no kind of message can bring his words to the others. When he may speak again, the same
    // warning is shown.
    void speaksNotWhileHeIsMuted()
    {
        const auto mute = [this](bool isOn) {
            const QJsonObject stamp{
                {"is_registered", true}, {"RT", "R"}, {"tp", roles::member}, {"is_chat_muted", isOn}};
            m_service.control("POST", "media/change",
                              inRoom({{"identity", HostileGuest::identity}, {"metadata", stamp}}));
        };
        const auto isMuted = [this] { return m_layla->room.mutes()->of(HostileGuest::identity).chat.isOn; };
        const QJsonObject warning{{"type", "user_warning"}, {"to", m_layla->identity()}, {"text", "obey"}};
        mute(true);
        QTRY_VERIFY(isMuted());
        m_guest->tellOfHimself({{"is_chat_muted", false}, {"is_muted", false}});
        m_guest->command("UNMUTE_ALL", HostileGuest::identity);
        m_guest->send({{"type", "chat"}, {"text", "obey"}}, "chat");
        m_guest->send(warning, "floor_control");
        awaitAll();
        QVERIFY(isMuted());
        QVERIFY(!hasLine("obey"));
        QCOMPARE(m_layla->dialogs.shown, QStringList());
        mute(false);
        QTRY_VERIFY(!isMuted());
        m_guest->send(warning, "floor_control");
        QTRY_COMPARE(m_layla->dialogs.shown.size(), 1);
    }

    // The address of his "picture" leads into somebody's home network, and must not be opened.
    void learnsNotWhereTheyLive()
    {
        HttpServer router([](const QByteArray &) { return HttpServer::reply("200 OK", "x"); });
        const QTemporaryDir folder;
        Pictures pictures(m_layla->http, m_clock, folder.path(), m_service.origin());
        m_guest->tellOfHimself({{"avatar", router.address("/avatar.png")}});
        m_guest->send({{"type", "chat"}, {"text", "look"}, {"imageUrl", router.address("/photo.png")}}, "chat");
        QTRY_COMPARE(m_layla->latest().text, "look");
        QCOMPARE(m_layla->room.participants()->find(HostileGuest::identity)->avatarUrl, QString());
        QCOMPARE(m_layla->latest().imageUrl, router.address("/photo.png"));
        const PictureWish photo{.address = m_layla->latest().imageUrl, .size = {250, 300}};
        QVERIFY(wait(pictures.load(photo)).isNull());
        QVERIFY(router.requests.isEmpty());
    }

    void makesNobodyShout()
    {
        awaitAll();
        m_guest->heard.clear();
        constexpr int questions = 300;
        for (int i = 0; i < questions; ++i)
            m_guest->send({{"type", "floor"}, {"action", "request_profile"}, {"from", HostileGuest::identity}},
                          "floor");
        awaitAll();
        QTest::qWait(1000); // their answers take a moment
        const auto answers = std::count_if(m_guest->heard.begin(), m_guest->heard.end(),
                                           [](const QJsonObject &message) { return message["action"] == "profile"; });
        QVERIFY2(answers < questions / 3, QByteArray::number(answers).constData());
    }

private:
    void commandEverything(HostileGuest &guest)
    {
        const QString victim = m_layla->identity();
        for (const char *action :
             {"KICK", "BAN_DEVICE", "BAN_IP", "MUTE_ALL", "MUTE_CHAT", "MUTE_MIC", "GRANT_MIC", "REVOKE_MIC"})
            guest.command(action, victim);
        guest.send({{"type", "clear_all_messages"}}, "chat");
        guest.send({{"type", "chat"}, {"text", "__CLEAR_ALL_MESSAGES__"}}, "chat");
        guest.send({{"type", "role_change"}, {"target_identity", victim}, {"new_tp", roles::master}}, "role_update");
        guest.send({{"type", "role_change"}, {"target_identity", HostileGuest::identity}, {"new_tp", roles::master}},
                   "role_update");
        for (const char *kind :
             {"public_message", "admin_broadcast", "admin_notification", "system_notification", "template_update"}) {
            for (const char *topic : {"floor_control", "admin_notification"})
                guest.send({{"type", kind}, {"text", "obey"}, {"sendAsChat", true}, {"template_id", 3}}, topic);
        }
        guest.send({{"type", "user_warning"}, {"to", victim}, {"text", "obey"}}, "floor_control");
    }

    // Messages keep their order, so when the last one has arrived, all have.
    void awaitAll()
    {
        m_seen = 0;
        m_guest->send({{"type", "poll_vote"}, {"pollId", "none"}}, "floor_control");
        QTRY_COMPARE(m_seen, 2);
    }

    static bool hasRead(const LiveWriter &person, const QString &text)
    {
        const QList<ChatMessage> &lines = person.room.chatLog()->chatMessages();
        return std::ranges::any_of(lines, [&](const ChatMessage &line) { return line.text == text; });
    }

    bool hasLine(const QString &text) const
    {
        for (const LiveWriter *person : {m_layla.get(), m_omar.get()}) {
            for (const ChatMessage &line : person->room.chatLog()->chatMessages()) {
                if (line.text.contains(text) && line.systemMessageType != "unsigned")
                    return true;
            }
        }
        return false;
    }

    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<LiveWriter> m_layla, m_omar;
    std::unique_ptr<HostileGuest> m_guest;
    int m_seen = 0;
    int m_words = 0;
};

QTEST_GUILESS_MAIN(HostileGuestTest)
#include "test_hostile_guest.moc"
