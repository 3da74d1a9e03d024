#include "base/Failure.h"
#include "platform/KeychainStorage.h"
#include "support/Wait.h"

#include <QTest>

class KeychainTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void keepsSecrets()
    {
        if (!qEnvironmentVariableIsSet("TAVU_TEST_KEY_RING"))
            QSKIP("needs a key ring of its own");
        QVERIFY(!wait(m_storage.read("test")));
        wait(m_storage.write("test", "سر"));
        QCOMPARE(wait(m_storage.read("test")), "سر");
        wait(m_storage.remove("test"));
        QVERIFY(!wait(m_storage.read("test")));
        wait(m_storage.remove("test"));
    }

    void failsCleanlyWithoutAKeyRing()
    {
        if (qEnvironmentVariableIsSet("TAVU_TEST_KEY_RING"))
            QSKIP("there is a key ring");
        QVERIFY_EXCEPTION_THROWN(wait(m_storage.read("test")), FailureError);
        QVERIFY_EXCEPTION_THROWN(wait(m_storage.write("test", "x")), FailureError);
        wait(m_storage.remove("test")); // nothing is there, as asked
    }

private:
    KeychainStorage m_storage;
};

QTEST_GUILESS_MAIN(KeychainTest)
#include "test_keychain.moc"
