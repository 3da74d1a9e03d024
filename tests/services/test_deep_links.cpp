/*
 * Checks how room numbers are taken from links, which reach DeepLinkService through handleLink(),
 * through the launch arguments read by start(), or through a call from the host over the
 * messenger. A number found stays in pendingRoomNumber() until clearPendingRoom() or a newer link
 * replaces it, and roomNumberArrived announces it. The way back from a sign-in with Apple goes out
 * by a signal of its own.
 */
#include "services/DeepLinkService.h"

#include <QSignalSpy>
#include <QTest>

class DeepLinksTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void findsTheRoom_data()
    {
        QTest::addColumn<QString>("link");
        QTest::addColumn<qint64>("room"); // 0: none
        const std::pair<const char *, qint64> links[] = {
            {"tavu://room/42", 42},
            {"TAVU://Room/42/?from=mail", 42},
            {"tavu://42", 42},
            {"tavu://join/42", 42},
            {"tavu://open/12/34", 1234}, // Agreed: behind an unknown word, all parts are read as one number
            {"tavu://room", 0},
            {"tavu://room/abc", 0},
            {"tavu://room/0", 0},
            {"tavu://room/-5", 0},
            {"https://tavu.example/rooms/77/info", 77},
            {"https://www.tavu.example/room/42", 42},
            {"https://tavu.example", 0},
            {"https://other.example/rooms/77", 0},
            {"https://nottavu.example/rooms/77", 0},
            {"ftp://tavu.example/rooms/77", 0},
            {"42", 0},
        };
        for (const auto &[link, room] : links)
            QTest::newRow(link) << link << room;
    }

    void findsTheRoom()
    {
        QFETCH(QString, link);
        QFETCH(qint64, room);
        DeepLinkService links(m_messenger, {}, "https://tavu.example");
        links.handleLink(link);
        // An absent number becomes the 0 that the table uses for "none".
        QCOMPARE(links.pendingRoomNumber().value_or(0), room);
    }

    void takesLinksFromEachStart()
    {
        // Other arguments are passed over, and of two room links the first one counts, so 42 is
        // expected and not 43.
        DeepLinkService links(m_messenger, {"--verbose", "tavu://room/42", "tavu://room/43"}, "https://tavu.example");
        const QSignalSpy rooms(&links, &DeepLinkService::roomNumberArrived);
        links.start();
        QCOMPARE(links.pendingRoomNumber(), 42);
        links.clearPendingRoom();
        links.start(); // the room was opened already
        QVERIFY(!links.pendingRoomNumber());

        forward("onDeepLink", "tavu://room/77");
        QCOMPARE(links.pendingRoomNumber(), 77);
        // A number in place of the link's text and an unknown method are both ignored. The signal
        // has therefore come twice, for 42 and for 77.
        forward("onDeepLink", codec::Value(7));
        forward("other", "tavu://room/78");
        QCOMPARE(rooms.size(), 2);

        // The first address belongs to another host, so its 41 must not be taken for a room.
        const QStringList copied{"https://other.example/41", "https://tavu.example/42"};
        DeepLinkService fromTheWeb(m_messenger, copied, "https://tavu.example");
        fromTheWeb.start();
        QCOMPARE(fromTheWeb.pendingRoomNumber(), 42);

        DeepLinkService slow(m_messenger, {"tavu://room/42"}, "https://tavu.example");
        // This link comes before start(), so the service has to listen from its construction on,
        // and start() must not replace 77 with the older 42 from the arguments.
        forward("onDeepLink", "tavu://room/77");
        slow.start();
        QCOMPARE(slow.pendingRoomNumber(), 77); // which is the newer one
    }

    void handsOnTheWayBackFromApple()
    {
        DeepLinkService links(m_messenger, {}, "https://tavu.example");
        const QSignalSpy callbacks(&links, &DeepLinkService::appleCallbackArrived);
        links.handleLink("tavu://apple-callback?code=42");
        QCOMPARE(callbacks.value(0).value(0), QUrl("tavu://apple-callback?code=42"));
        // The 42 in the query is a code and must not open a room.
        QVERIFY(!links.pendingRoomNumber());
    }

private:
    void forward(const char *method, const codec::Value &link)
    {
        const codec::Bytes call = codec::encodeCall({method, link});
        m_messenger.callFromHost("tavuapp/deeplink", call.data(), call.size(), nullptr, nullptr);
    }

    Messenger m_messenger;
};

QTEST_GUILESS_MAIN(DeepLinksTest)
#include "test_deep_links.moc"
