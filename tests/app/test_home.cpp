/*
 * Walks through the list of rooms as a returning user sees it: segments, countries and search, and
 * then what the page says when the service fails, is slow or has no rooms. The tests steer the
 * service through m_service, start a Walk and look for texts on the screen. Time on the walk's
 * clock passes only as a test turns it. A fault stays in force until it is deleted or its count is
 * used up, so a test that goes on to a successful retry lifts it first.
 */
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

class HomeTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void looksForARoom_data()
    {
        // Has to come first, as it declares the column that the rows below fill, and QTest accepts
        // no row before its columns.
        addLooks();
        QTest::newRow("arabic-dark-small") << Look{"ar", true, {800, 600}};
        QTest::newRow("english-small") << Look{"en", false, {800, 600}};
        QTest::newRow("french-wide") << Look{"fr", false, {1920, 1080}};
        QTest::newRow("narrow") << Look{"ar", false, {560, 700}};
    }
    void looksForARoom()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.beHereBefore(look);
        walk.start();
        walk.clock.advance(1s);
        walk.see("ديوان القصيد");
        walk.save("premium");

        walk.click(walk.text("rooms.segment.favorites"));
        walk.see(walk.text("rooms.no_favorite_rooms"));
        walk.save("no-favorites");

        walk.click(walk.text("rooms.segment.all"));
        walk.see(walk.text("rooms.country.SA"));
        walk.save("countries");
        walk.click(walk.text("rooms.country.SA"));
        walk.see("ديوان القصيد");
        walk.save("country");

        walk.click(walk.text("rooms.bottom.search"));
        walk.see(walk.text("rooms.search_prompt"));
        walk.type("ام الدنيا"); // without the letters' marks, as people write it
        walk.clock.advance(1s);
        walk.see("أم الدنيا");
        walk.save("search");
        walk.press(Qt::Key_Escape);
        walk.see("ديوان القصيد"); // the search has closed, and the list is as he left it
    }

    void tellsWhyTheRoomsDidNotCome_data()
    {
        // The fault is sent to the service as it stands, and the reason is the end of a text's
        // key, after "rooms.".
        QTest::addColumn<QJsonObject>("fault");
        QTest::addColumn<QString>("reason");
        QTest::newRow("offline") << QJsonObject{{"swallow", "drop"}, {"unhandled", true}} << "cannot_connect_server";
        QTest::newRow("rate-limited") << QJsonObject{{"error", "rate_limited"}} << "rate_limited_title";
        QTest::newRow("broken") << QJsonObject{{"body", "wrong_types"}} << "connection_error";
        QTest::newRow("out-of-order") << QJsonObject{{"status", 500}} << "server_error";
    }
    void tellsWhyTheRoomsDidNotCome()
    {
        QFETCH(QJsonObject, fault);
        QFETCH(QString, reason);
        // Added here, so that the rows name just the kind of failure. The same object serves again
        // for the second start.
        fault["endpoint"] = "get_rooms_list";
        m_service.control("POST", "faults", fault);
        Walk walk(m_service);
        walk.beHereBefore({"ar"});
        walk.start();
        walk.seeInTime(walk.text("rooms." + reason));
        walk.save("no-rooms");

        m_service.control("DELETE", "faults");
        // After too many requests the button has another label, and a click on it leads to a wait
        // of up to 30 s instead of the rooms. The fault is already lifted by then, so the wait is
        // the program's own.
        const bool hasToWait = reason == "rate_limited_title";
        walk.click(walk.text(hasToWait ? "rooms.retry_after_wait" : "rooms.retry"));
        if (hasToWait) {
            walk.see(walk.text("rooms.rate_limited_hint"));
            walk.save("waits");
            walk.clock.advance(30s);
        }
        walk.see("ديوان القصيد");
        // The rooms loaded just before are what the next start finds stored. The fault returns
        // while the program is closed, so that the second start meets it from its first request.
        walk.end();

        // The next start shows the stored rooms at once, and tells above them why they couldn't be loaded anew.
        m_service.control("POST", "faults", fault);
        walk.start();
        walk.seeInTime(walk.text("rooms." + reason));
        if (reason != "connection_error") // an unknown error is shown in place of the rooms
            walk.see("ديوان القصيد");
        walk.save("kept");
    }

    void waitsForASlowService()
    {
        // The service holds back one answer for 1.5 s of real time, while the 8 s below pass on
        // the walk's clock at once. So the page opens before its rooms have come, and they follow
        // later.
        m_service.control("POST", "faults", {{"endpoint", "get_rooms_list"}, {"delay_ms", 1500}, {"times", 1}});
        Walk walk(m_service);
        walk.beHereBefore({"ar"});
        walk.start();
        walk.clock.advance(8s); // the start waits no longer than that
        walk.see(walk.text("rooms.segment.premium"));
        walk.save("waits");
        walk.see("ديوان القصيد");
    }

    void saysThatThereAreNoRooms()
    {
        // With "only" the empty array replaces the service's rooms. The reset further down brings
        // them back, for the refresh to find.
        m_service.control("POST", "rooms", {{"rooms", QJsonArray()}, {"only", true}});
        Walk walk(m_service);
        walk.beHereBefore({"en"});
        walk.start();
        walk.clock.advance(1s);
        walk.see(walk.text("rooms.no_rooms_available"));
        walk.save("empty");
        m_service.control("POST", "reset");
        walk.click(walk.text("rooms.refresh"));
        walk.see("ديوان القصيد");
    }
};

QTEST_MAIN(HomeTest)
#include "test_home.moc"
