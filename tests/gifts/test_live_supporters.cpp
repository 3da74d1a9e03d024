// The list of the top supporters from the stand-in service, one of whom is in the user's room.
#include "GiftParts.h"
#include "base/Assets.h"
#include "gifts/GiftNumbers.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

// LivePerson comes first among the bases because GiftParts is handed a reference to it, which must
// refer to a base that is already constructed.
struct Visitor : LivePerson, GiftParts {
    Visitor(DevService &service, MediaRooms rooms)
        : LivePerson(service, std::move(rooms), "omar"), GiftParts(static_cast<LivePerson &>(*this))
    {
        // Switched on in the constructor, so that the feature is there before a test calls
        // enter().
        room.addFeature(vips);
    }
};

class LiveSupportersTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void theBoardIsTheLedger()
    {
        Visitor omar(m_service, m_engine.rooms());
        QHash<QString, qint64> given;
        // The ledger is read before the board is opened, and the prices are summed by the sender's
        // name: gifts of 50 and 70 from one name count as 120. Two senders of the same name would
        // be taken for one.
        const QJsonArray ledger = m_service.control("GET", "gifts")["ledger"].toArray();
        for (const auto &each : ledger) {
            const QJsonObject entry = each.toObject();
            given[entry["sender"].toObject()["name"].toString()] += entry["price"].toInteger();
        }
        omar.openers.open("gift_leaderboard");
        QTRY_COMPARE(omar.leaderboard.rows().size(), 20);
        const QVariantList rows = omar.leaderboard.rows();
        for (const QVariant &row : rows) {
            const auto giver = row.value<RankedGiver>();
            QCOMPARE(giver.credits, formatGroupedNumber(given[giver.name]) + " C");
        }
        QVERIFY(omar.leaderboard.isViewerRanked());
    }

    void whoComesOrGoesIsHonoured()
    {
        Visitor omar(m_service, m_engine.rooms());
        QVERIFY(omar.enter("Omar"));
        const QJsonObject visit =
            m_service.control("POST", "supporters/visit", {{"room_number", LivePerson::roomNumber}});
        const QString kind = visit["comes"].toBool() ? "join_supporter" : "leave_supporter";
        // Searches all lines, not just the last, as others may write in between.
        const auto isTold = [&] {
            const QList<ChatMessage> &rows = omar.room.chatLog()->chatMessages();
            return std::ranges::any_of(rows, [&](const ChatMessage &row) {
                return row.systemMessageType == kind &&
                       row.data.value<SupporterPresence>().name == visit["name"].toString();
            });
        };
        // The sound is checked without waiting, so it has to be played by the time the line stands
        // in the chat.
        QTRY_VERIFY(isTold());
        QVERIFY(omar.player.played.contains(visit["comes"].toBool() ? "Gjoin.mp3" : "Gleave.mp3"));
    }

private:
    DevService m_service{QStringList{"--company"}};
    SystemClock m_clock;
    // Declared after the clock, which it is given when it is constructed.
    MediaEngine m_engine{places::data(), m_clock};
};

QTEST_GUILESS_MAIN(LiveSupportersTest)
#include "test_live_supporters.moc"
