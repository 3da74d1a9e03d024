// Whatever becomes of an answer, of the program or of the room: the service's ledger has each payment once or not at
// all, and what the user reads agrees with it. Over the real media engine and the stand-in service.
#include "GiftParts.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

constexpr int rose = 1, palace = 10; // the stand-in service's numbers for these gifts
constexpr int speed = 20; // the clock runs so much faster, as the program waits for up to half a minute
const QString reason = QStringLiteral("لا، هذا غير ممكن الآن");

// Somebody whose program can be closed in the middle of something, and opened again.
struct Person : LivePerson {
    using LivePerson::LivePerson;

    // Builds the gift parts anew on the same LivePerson. The room and the rest of the person stay
    // as they are, so only this part of the program begins afresh.
    void open()
    {
        gifts = std::make_unique<GiftParts>(static_cast<LivePerson &>(*this));
        gifts->gifts.wentToBackground(); // nobody waits for celebrations
    }

    // Held by pointer so that it can be destroyed alone. As a member it also goes before the
    // LivePerson on which it was built.
    std::unique_ptr<GiftParts> gifts;
};

} // namespace

class LivePaymentsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_omar = std::make_unique<Person>(m_service, m_engine->rooms(), "omar");
        m_camille = std::make_unique<Person>(m_service, m_engine->rooms(), "camille");
        for (Person *each : {m_omar.get(), m_camille.get()})
            each->open();
        QVERIFY(m_omar->enter("Omar"));
        QVERIFY(m_camille->enter("Camille"));
        QTRY_VERIFY(m_omar->room.participants()->find(m_camille->identity()));
        QTRY_VERIFY(m_camille->room.participants()->find(m_omar->identity()));
        QTRY_VERIFY(!m_camille->gifts->catalog.gifts().isEmpty() && !m_omar->gifts->catalog.gifts().isEmpty());

        m_service.control("POST", "gifts", {{"account", "camille"}, {"balance", 500'000}});
        // Eight rows of the redemption succeed, four of the plain cases and four with an event, so
        // 8 × 5300 = 42'400 has to come out of these gifts.
        for (int given = 1; given <= 20; ++given) {
            m_camille->gifts->sending.sendGift(palace, m_omar->identity(), "Omar");
            QTRY_VERIFY(!m_camille->gifts->sending.isOnItsWay(palace, m_omar->identity()));
        }
        m_service.control("POST", "showcases/free"); // else he couldn't redeem these earnings for a week
    }
    void cleanupTestCase()
    {
        QCOMPARE(m_service.problems(), QJsonArray());
        m_camille.reset();
        m_omar.reset();
    }

    // Makes 25 rows for the gift, seven cases for each of three key settings and four events, and
    // 11 for the redemption, which has one key setting.
    void eachIsPaidOnceAndToldAsItIs_data()
    {
        QTest::addColumn<bool>("isGift");
        QTest::addColumn<QString>("keys"); // what the service does with a gift that is sent again
        QTest::addColumn<QJsonObject>("fault");
        QTest::addColumn<int>("answerMs"); // on the computer's clock
        QTest::addColumn<int>("paid");
        QTest::addColumn<QString>("event"); // what else happens while the answer is awaited
        // An empty fault means that the service answers normally, though perhaps late.
        const QJsonObject fine, drop{{"swallow", "drop"}}, page{{"front", 502}};
        const QJsonObject unheard{{"swallow", "drop"}, {"unhandled", true}};
        const QJsonObject refusal{{"error", "not_now"}, {"reply", QJsonObject{{"message", reason}}}};
        const QJsonObject failure{{"error", "server_error"}, {"reply", QJsonObject{{"message", reason}}}};
        struct Case {
            const char *name;
            QJsonObject fault;
            int answerMs;
            int paid;
        };
        for (const bool isGift : {true, false}) {
            // The delays are divided by the speed: 12'000 / 20 is 600 ms for the service, but 12 s
            // on the clock by which the program waits. Where the answer is dropped or replaced by
            // a page, the payment was still made, so paid is 1.
            const QList<Case> cases{
                {"lost", drop, 0, 1},
                {"after 12 s", fine, 12'000 / speed, 1},
                {"after 40 s", fine, 40'000 / speed, 1},
                {"refused", refusal, 0, 0},
                {"failed", failure, 0, 0},
                {"somebody's page", page, 0, 1},
                {"never arrived", unheard, 0, isGift ? 1 : 0}, // what has no key isn't sent again
            };
            const QStringList allKeys{"known", "forgotten", "refused"};
            for (const QString &keys : isGift ? allKeys : QStringList{"forgotten"}) {
                for (const Case &each : cases) {
                    QTest::addRow("%s, %s, keys %s", isGift ? "gift" : "redemption", each.name, qPrintable(keys))
                        << isGift << keys << each.fault << each.answerMs << each.paid << QString();
                }
            }
            // The answer comes after 8000 / 20 = 400 ms and is then dropped as well, so the event
            // has time to happen first and the program must learn of the payment in another way.
            for (const char *event : {"closed", "removed", "cut", "left"}) {
                QTest::addRow("%s, %s", isGift ? "gift" : "redemption", event)
                    << isGift << "forgotten" << drop << 8000 / speed << 1 << event;
            }
        }
    }
    // Makes one payment under one fault, lets an event happen if there is one, and waits until
    // nothing is open. Then the ledger, the wallet, the words and the rows in the room must all
    // tell the same.
    void eachIsPaidOnceAndToldAsItIs()
    {
        QFETCH(const bool, isGift);
        QFETCH(const QString, keys);
        QFETCH(QJsonObject, fault);
        QFETCH(const int, answerMs);
        QFETCH(const int, paid);
        QFETCH(const QString, event);
        GiftParts *parts = m_omar->gifts.get();
        // Read afresh, since the redemption starts from the wallet it knows and earlier rows have
        // changed it.
        parts->redemption.readWallet();
        QTRY_VERIFY(!parts->redemption.isReading() && parts->redemption.wallet());
        // Clears whatever earlier rows said, as the checks below look for words anywhere in the
        // text.
        m_omar->notices.forgetFormerUser();
        m_omar->notices.showSnackBar({});
        m_omar->dialogs.latest.clear();
        // Both settings stay with the service, so each row sets them, even to the usual values.
        m_service.control("POST", "gifts", {{"keys", keys}, {"answer_ms", answerMs}});
        if (!fault.isEmpty()) {
            fault.insert("endpoint", isGift ? "gifts/send" : "gifts/redeem");
            fault.insert("times", 1);
            m_service.control("POST", "faults", fault);
        }
        // Counted before sending, as the ledger and the rows keep growing through the whole run.
        const int before = payments(isGift);
        const qsizetype rows = GiftParts::rows(m_camille->room).size();
        for (Person *each : {m_omar.get(), m_camille.get()}) // she counts how many gifts come in half a minute
            each->clock.setSpeed(speed);
        if (isGift)
            parts->sending.sendGift(rose, m_camille->identity(), "Camille");
        else
            parts->redemption.redeemEarnings("gift", 5300);

        if (!event.isEmpty()) {
            // The event has to wait for the ledger: by then the payment is made, but its answer is
            // still held back.
            QTRY_COMPARE(payments(isGift), before + 1);
            happen(event);
            // "closed" has replaced the parts, and the old pointer leads to destroyed ones.
            // isOpen() below takes parts by reference and so sees the new ones.
            parts = m_omar->gifts.get();
        }
        const auto isOpen = [&] {
            return parts->sending.isOnItsWay(rose, m_camille->identity()) || parts->redemption.isRunning() ||
                   parts->redemption.isUnclear();
        };
        // The clocks run 20 times as fast, so even a wait of half a minute in the program takes
        // 1.5 s here.
        QTRY_VERIFY(!isOpen());
        // Compared at once, without waiting: when the program holds the payment for settled, the
        // ledger must be final. A second payment would show here too.
        QCOMPARE(payments(isGift), before + paid);
        QTRY_COMPARE(parts->wallet.sendBalance(), balance());

        const QString read = m_omar->notices.text() + u'\n' + m_omar->dialogs.latest["text"].toString();
        if (!isGift) {
            QCOMPARE(read.contains("were added to your wallet"), paid == 1);
        } else {
            // He reads it himself where the room can't tell him.
            const bool isAway = event == "closed" || event == "removed" || event == "left";
            // The service's reason must be read when nothing was paid, and must not be read when
            // something was. After a cut he is still in the room, so the gift's row there is
            // enough.
            QVERIFY2(paid == 1 || read.contains(reason), qPrintable(read));
            QVERIFY2(!isAway || read.contains("has arrived"), qPrintable(read));
            QVERIFY2(paid == 0 || !read.contains(reason), qPrintable(read));
            if (!isAway)
                QTRY_COMPARE(GiftParts::rows(m_camille->room).size(), rows + paid);
        }
        for (Person *each : {m_omar.get(), m_camille.get()})
            each->clock.setSpeed(1);
        // Some events leave him outside. The next row needs him back, and Camille must see him
        // before anything is given.
        if (!m_omar->room.isInRoom()) {
            QVERIFY(m_omar->enter("Omar"));
            QTRY_VERIFY(m_camille->room.participants()->find(m_omar->identity()));
        }
    }

private:
    void happen(const QString &event)
    {
        const QJsonObject himself{{"room_number", LivePerson::roomNumber}, {"identity", m_omar->identity()}};
        if (event == "closed") {
            // The parts go first, so the awaited answer finds nobody. The new ones are told to
            // take up unfinished payments of both kinds, and to read the wallet, which the checks
            // use.
            m_omar->gifts.reset();
            m_omar->room.leaveRoom();
            m_omar->open();
            m_omar->gifts->sending.resumePayments();
            m_omar->gifts->redemption.resumePayments();
            m_omar->gifts->redemption.readWallet();
        } else if (event == "left") {
            m_omar->room.leaveRoom();
        } else {
            // Done by the service, not by his program. Only a removal is expected to put him out
            // of the room, so after a cut nothing is awaited.
            m_service.control("POST", event == "cut" ? "media/cut" : "media/remove", himself);
            QTRY_VERIFY(event == "cut" || !m_omar->room.isInRoom());
        }
    }

    // The gift ledger holds everybody's gifts, Camille's twenty too, so only the difference
    // between two calls means anything.
    int payments(bool isGift)
    {
        const QJsonObject known = m_service.control("GET", isGift ? "gifts" : "showcases?account=omar");
        return int(known[isGift ? "ledger" : "redemptions"].toArray().size());
    }
    qint64 balance() { return m_service.control("GET", "gifts")["balances"].toObject()["omar"].toInteger(); }

    // The order matters at the end: people are destroyed before the engine, the engine before its
    // clock, and the service last.
    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<Person> m_omar;
    std::unique_ptr<Person> m_camille;
};

QTEST_GUILESS_MAIN(LivePaymentsTest)
#include "test_live_payments.moc"
