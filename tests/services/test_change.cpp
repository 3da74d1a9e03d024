/*
 * Checks how a reply is sorted into Done, Refused or Unknown, and how makeChange() settles a
 * change whose answer got lost. The first table runs decodeApiResponse() and resultOf() alone. The
 * other cases fill a Change with two scripted callbacks: send yields one reply for each try, and
 * holds tells whether the wanted state exists, an empty optional meaning that this can't be found
 * out. makeChange() then runs in a Scope on a manual clock, and the result must be there without
 * any real waiting.
 */
#include "services/Change.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QTest>

using namespace std::chrono_literals;

class ChangeTest : public QObject
{
    Q_OBJECT

    using Kind = ChangeResult::Kind;

    static inline const HttpReply done = ScriptedHttp::json({{"success", true}});
    static inline const HttpReply refused = ScriptedHttp::json({{"success", false}, {"message", "No."}});
    // Its page contains the words "not found", but it has no JSON, so it must count as a lost
    // answer and not as a refusal.
    static inline const HttpReply lost{.status = 502, .body = "<html>Bad gateway, not found"};

private Q_SLOTS:
    void tellsOnlyTheServicesOwnWordsAsItsAnswer_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<Kind>("kind");
        const auto row = [](int status, const char *body, Kind kind) {
            QTest::addRow("%d %s", status, body) << status << QByteArray(body) << kind;
        };
        row(200, R"({"success": true})", Kind::Done);
        row(200, R"({"success": false})", Kind::Refused);
        row(200, R"({"error": "room_full"})", Kind::Refused);
        // JSON with neither success nor error doesn't tell how the change went, so it settles no
        // more than a page does.
        row(200, R"({"online": 3})", Kind::Unknown);
        row(200, "<html>Sign in to this network", Kind::Unknown);
        row(200, "", Kind::Unknown);
        // The same status gives Refused with a JSON error and Unknown with a page, so the body
        // decides here and not the status.
        for (const int status : {401, 403, 404, 409, 429}) {
            row(status, R"({"error": "no"})", Kind::Refused);
            row(status, "<html>not found", Kind::Unknown);
        }
        // An internal error leaves open whether the change took effect, even when it comes as
        // proper JSON.
        row(500, R"({"error": "internal"})", Kind::Unknown);
        row(500, "not found", Kind::Unknown);
    }

    void tellsOnlyTheServicesOwnWordsAsItsAnswer()
    {
        QFETCH(int, status);
        QFETCH(QByteArray, body);
        QTEST(resultOf(ServiceApi::decodeApiResponse({.status = status, .body = body})), "kind");
    }

    void looksAfterALostAnswer_data()
    {
        QTest::addColumn<QList<HttpReply>>("replies"); // one for each try
        QTest::addColumn<std::optional<bool>>("holds");
        QTest::addColumn<bool>("looks");
        QTest::addColumn<Kind>("kind");
        const auto row = [](const char *name, const QList<HttpReply> &replies, std::optional<bool> holds, bool looks,
                            Kind kind) { QTest::newRow(name) << replies << holds << looks << kind; };
        row("done", {done}, false, false, Kind::Done);
        row("refused", {refused}, true, false, Kind::Refused);
        row("done at the second try", {lost, done}, false, false, Kind::Done);
        // The refusal alone would read as a failure. As an answer was lost before it and holds
        // says true, the result is Done.
        row("refused, as the first try has done it", {lost, refused}, true, true, Kind::Done);
        row("lost, then refused", {lost, refused}, false, true, Kind::Refused);
        row("lost, then refused, and nobody can tell", {lost, refused}, {}, true, Kind::Unknown);
        row("lost, but done", {lost, lost, lost}, true, true, Kind::Done);
        // No try brought a refusal here, so a state that doesn't hold gives NotDone, while the
        // same finding after {lost, refused} gives Refused.
        row("lost on the way there", {lost, lost, lost}, false, true, Kind::NotDone);
        row("lost, and nobody can tell", {lost, lost, lost}, {}, true, Kind::Unknown);
    }

    // What the user wants to delete may be gone already, because somebody else has deleted it.
    void looksAfterARefusalWhereSomebodyElseMayHaveDoneIt_data()
    {
        QTest::addColumn<std::optional<bool>>("holds");
        QTest::addColumn<Kind>("kind");
        QTest::newRow("it is so") << std::optional(true) << Kind::Done;
        QTest::newRow("it isn't") << std::optional(false) << Kind::Refused;
        QTest::newRow("nobody can tell") << std::optional<bool>() << Kind::Refused;
    }
    void looksAfterARefusalWhereSomebodyElseMayHaveDoneIt()
    {
        QFETCH(std::optional<bool>, holds);
        Change change;
        // Without this flag a refusal at the first try is final and holds isn't called, as the row
        // "refused" in the other table shows.
        change.looksWhenRefused = true;
        change.send = []() -> Task<ApiReply> { co_return ServiceApi::decodeApiResponse(refused); };
        change.holds = [&]() -> Task<std::optional<bool>> { co_return holds; };
        std::optional<ChangeResult> result;
        Scope flow;
        flow.run([&]() -> Task<> { result = co_await makeChange(m_clock, change); });
        QVERIFY(result);
        QTEST(result->kind, "kind");
    }

    void looksAfterALostAnswer()
    {
        QFETCH(QList<HttpReply>, replies);
        QFETCH(std::optional<bool>, holds);
        bool hasLooked = false;
        qsizetype tries = 0;
        Change change;
        change.tries = 3;
        // Each call takes the next reply, so a try beyond the scripted ones would read past the
        // end of the list.
        change.send = [&]() -> Task<ApiReply> { co_return ServiceApi::decodeApiResponse(replies[tries++]); };
        change.holds = [&]() -> Task<std::optional<bool>> {
            hasLooked = true;
            co_return holds;
        };
        std::optional<ChangeResult> result;
        Scope flow;
        flow.run([&]() -> Task<> { result = co_await makeChange(m_clock, change); });
        // The pauses between all three tries have to fit into these 3 s, or the result is still
        // missing below.
        m_clock.advance(3s);
        QVERIFY(result);
        QTEST(result->kind, "kind");
        QTEST(hasLooked, "looks");
        // Also catches a change that is sent again after it has been settled: {lost, done} must
        // stop at 2 tries although 3 are allowed.
        QCOMPARE(tries, replies.size());
    }

private:
    ManualClock m_clock;
};

QTEST_GUILESS_MAIN(ChangeTest)
#include "test_change.moc"
