/*
 * Checks how a failed connection is put into words: classifyConnectError turns a Failure into a
 * short code, and describeConnectError turns the same Failure into a sentence. Each row of the
 * table holds one Failure with both expected results.
 */
#include "room/ConnectError.h"

#include <QTest>

class ConnectErrorTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void tellsWhatBroke_data()
    {
        QTest::addColumn<Failure>("failure");
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("sentence");
        const auto row = [](const char *name, const Failure &failure, const char *code, const char *sentence) {
            QTest::newRow(name) << failure << code << sentence;
        };
        row("silent", {Failure::TimedOut}, "W1011", "connection_timeout");
        row("no way for sound", {Failure::RoomUnreachable}, "W1012", "network_closed");
        row("offline", {Failure::Offline}, "W1013", "internet_issue");
        row("nobody listens", {Failure::Unavailable}, "W1013", "server_unavailable");
        // The HTTP status counts as well as the kind: Unavailable alone gives W1013, with 502 it
        // gives W1015, while the sentence stays the same.
        row("a proxy can't reach it", {Failure::Unavailable, 502}, "W1015", "server_unavailable");
        row("token refused", {Failure::SessionEnded, 401}, "W1014", "unauthorized");
        row("not allowed", {Failure::Forbidden, 403}, "W1014", "unauthorized");
        row("no such room", {Failure::NotFound, 404}, "W1015", "room_not_found");
        row("no such call", {Failure::NotFound, 404, "endpoint_not_found"}, "W1015", "server_unavailable");
        row("out of order", {Failure::Server, 500}, "W1015", "server_unavailable");
        row("certificate", {Failure::InsecureConnection}, "W1015", "secure_connection");
        row("anything else", {Failure::RoomFailed}, "W1015", "connection_failed_generic");
    }
    void tellsWhatBroke()
    {
        QFETCH(Failure, failure);
        QTEST(classifyConnectError(failure), "code");
        QFETCH(QString, sentence);
        // With an empty Translations the key itself comes back, so "token refused" is compared
        // with error.unauthorized.
        QCOMPARE(describeConnectError(Translations(), failure), "error." + sentence);
    }
};

QTEST_GUILESS_MAIN(ConnectErrorTest)
#include "test_connect_error.moc"
