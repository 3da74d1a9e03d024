// Two people give each other gifts, over the real media engine and the stand-in service. The service's ledger tells
// what was really paid.
#include "GiftParts.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

constexpr int rose = 1, coffee = 2, crown = 8; // the stand-in service's numbers for them

// Hands all its arguments on to LivePerson, which is complete before GiftParts gets it, as it is
// the first base.
struct Giver : LivePerson, GiftParts {
    template <typename... With>
    explicit Giver(With &&...with)
        : LivePerson(std::forward<With>(with)...), GiftParts(static_cast<LivePerson &>(*this))
    {}

    // Hides the function of the same name in GiftParts and asks it about this person's own room.
    QStringList rows() const { return GiftParts::rows(room); }
};

// The tests run in the order in which they stand and build on each other: rows, balances and the
// known part of the ledger carry over from one to the next, so none can be moved or left out
// without changing the numbers in those after it.
class LiveGiftsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_omar = std::make_unique<Giver>(m_service, m_engine->rooms(), "omar");
        m_camille = std::make_unique<Giver>(m_service, m_engine->rooms(), "camille");
        for (Giver *each : {m_omar.get(), m_camille.get()})
            each->gifts.wentToBackground(); // nobody waits for celebrations
        QVERIFY(m_omar->enter("Omar"));
        QVERIFY(m_camille->enter("Camille"));
        QTRY_VERIFY(m_omar->room.participants()->find(m_camille->identity()));
        QTRY_COMPARE(m_omar->wallet.sendBalance(), 50'000);
        QTRY_VERIFY(!m_camille->catalog.gifts().isEmpty());
    }
    void cleanupTestCase()
    {
        QCOMPARE(m_service.problems(), QJsonArray());
        m_camille.reset();
        m_omar.reset();
    }

    void bothSeeWhatIsGiven()
    {
        m_omar->sending.sendGift(crown, m_camille->identity(), "Camille");
        m_camille->sending.sendGift(rose, m_omar->identity(), "Omar");
        for (const Giver *each : {m_omar.get(), m_camille.get()}) {
            QTRY_COMPARE(each->rows().size(), 2);
            QVERIFY(each->rows().contains("Omar → Camille"));
            QVERIFY(each->rows().contains("Camille → Omar"));
        }
        // The crown costs 1000 and the rose 10: 50'000 becomes 49'000 here, and 40 becomes 30
        // below.
        QTRY_COMPARE(m_omar->wallet.sendBalance(), 49'000);
        QTRY_COMPARE(m_camille->wallet.sendBalance(), 30); // of the 40 with which she begins
        QCOMPARE(ledger(), (QStringList{"crown", "rose"}));
    }

    // The gift is paid, but its answer is lost. The ledger shows it, so nobody waits or pays again.
    void aLostAnswerCostsNothing()
    {
        // Only the first call loses its answer; the second rose below goes through as usual.
        m_service.control("POST", "faults", {{"endpoint", "gifts/send"}, {"swallow", "drop"}, {"times", 1}});
        m_omar->sending.sendGift(rose, m_camille->identity(), "Camille");
        // Two rows are there from the test before. One more, and one rose in the ledger, show that
        // the gift wasn't sent as a second payment.
        QTRY_COMPARE(m_camille->rows().size(), 3);
        QCOMPARE(ledger(), QStringList{"rose"});
        QTRY_COMPARE(m_omar->wallet.sendBalance(), 48'990);

        // The same gift to the same person must be a new payment, not be taken for the one whose
        // answer was lost.
        m_omar->sending.sendGift(rose, m_camille->identity(), "Camille"); // another one
        QTRY_COMPARE(m_camille->rows().size(), 4);
        QCOMPARE(ledger(), QStringList{"rose"});
    }

    void whoLeavesAtOnceHasPaidOnce()
    {
        // The delay lets him leave the room while the answer is still awaited.
        m_service.control("POST", "faults", {{"endpoint", "gifts/send"}, {"delay_ms", 300}, {"times", 1}});
        m_omar->sending.sendGift(coffee, m_camille->identity(), "Camille");
        wait(m_omar->room.leaveRoom());
        // This list shows him that the gift went through, though he is no longer in the room.
        QTRY_COMPARE(m_omar->sending.recentGiftIds().first(), coffee);
        QCOMPARE(ledger(), QStringList{"coffee"});
        QTRY_COMPARE(m_omar->wallet.sendBalance(), balance("omar"));
        QVERIFY(m_omar->enter("Omar"));
        // Coming back begins with no rows; the earlier gifts aren't told again.
        QCOMPARE(m_omar->rows(), QStringList());
    }

private:
    // The names of what was paid since the last call.
    QStringList ledger()
    {
        // The position is the service's number for the gift, so the empty name fills position 0,
        // as rose is 1 and crown is 8.
        static const QStringList names{"", "rose", "coffee", "heart", "balloon", "star", "cake", "lantern", "crown"};
        QStringList given;
        const QJsonArray entries = m_service.control("GET", "gifts")["ledger"].toArray();
        // Each call moves m_known to the end, so an entry is returned once. A test that pays
        // without calling this leaves its entries to the next one.
        for (; m_known < entries.size(); ++m_known)
            given << names[entries[m_known].toObject()["gift"].toInt()];
        // Sorted, as two people giving at the same time may be entered in either order.
        given.sort();
        return given;
    }
    qint64 balance(const QString &account)
    {
        return m_service.control("GET", "gifts")["balances"][account].toInteger();
    }

    DevService m_service;
    qsizetype m_known = 0; // entries of the ledger
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<Giver> m_omar;
    std::unique_ptr<Giver> m_camille;
};

QTEST_GUILESS_MAIN(LiveGiftsTest)
#include "test_live_gifts.moc"
