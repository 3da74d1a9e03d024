#include "room/ConnectError.h"

#include <QTest>

class ConnectErrorTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void findsTheFirstKnownWords_data()
    {
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("sentence");
        QTest::newRow("LiveKit connect timeout") << "W1011" << "connection_timeout";
        QTest::newRow("peerconnection: connect\ntimeout") << "W1011" << "connection_failed_check_internet";
        QTest::newRow("timed out waiting for the answer") << "W1012" << "connection_failed_check_internet";
        QTest::newRow("Failed host lookup") << "W1013" << "connection_failed_generic";
        QTest::newRow("Connection refused") << "W1013" << "server_unavailable";
        QTest::newRow("401 UNAUTHORIZED") << "W1014" << "unauthorized";
        QTest::newRow("room not found") << "W1015" << "room_not_found";
        QTest::newRow("TLS Handshake") << "W1015" << "secure_connection";
        QTest::newRow("") << "W1015" << "connection_failed_generic";
    }
    void findsTheFirstKnownWords()
    {
        const QString error = QString::fromLatin1(QTest::currentDataTag());
        QTEST(classifyConnectError(error), "code");
        QFETCH(QString, sentence);
        QCOMPARE(describeConnectError(Translations(), error), "error." + sentence);
    }
};

QTEST_GUILESS_MAIN(ConnectErrorTest)
#include "test_connect_error.moc"
