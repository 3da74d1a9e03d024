#include "base/Failure.h"
#include "platform/KeychainStorage.h"
#include "support/Wait.h"

#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusInterface>
#include <QDBusReply>
#include <QDBusVirtualObject>
#include <QTest>

namespace {

// Plays the dialog that asks for the key ring's password. The user always refuses.
class Refusal : public QDBusVirtualObject
{
public:
    Refusal()
    {
        QDBusConnection bus = QDBusConnection::sessionBus();
        bus.registerVirtualObject("/org/gnome/keyring/Prompter", this);
        bus.registerService("org.gnome.keyring.SystemPrompter");
    }

    QString introspect(const QString &) const override { return {}; }
    bool handleMessage(const QDBusMessage &message, const QDBusConnection &bus) override
    {
        if (message.member() == "BeginPrompting")
            ++asked;
        return bus.send(message.createErrorReply(QDBusError::AccessDenied, "no"));
    }

    int asked = 0;
};

bool lockKeyRing()
{
    QDBusInterface keyRing("org.freedesktop.secrets", "/org/freedesktop/secrets", "org.freedesktop.Secret.Service");
    const QList<QDBusObjectPath> all{QDBusObjectPath("/org/freedesktop/secrets/collection/login")};
    return keyRing.call("Lock", QVariant::fromValue(all)).type() == QDBusMessage::ReplyMessage;
}

std::optional<Failure::Kind> failureOf(Task<> task)
{
    try {
        wait(std::move(task));
        return std::nullopt;
    } catch (const FailureError &error) {
        return error.failure.kind;
    }
}

Task<> reading(SecureStorage &storage, QString key)
{
    co_await storage.read(key);
}

} // namespace

// CTest runs it twice: without a key ring, and as test_keychain_with_key_ring, which starts one and sets
// TAVU_TEST_KEY_RING.
class KeychainTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // The bus starts a key ring by itself when somebody asks for one. That would be a second, locked one, so the first
    // must be there before.
    void initTestCase()
    {
        const auto isThere = [] {
            return QDBusConnection::sessionBus().interface()->isServiceRegistered("org.freedesktop.secrets").value();
        };
        if (qEnvironmentVariableIsSet("TAVU_TEST_KEY_RING"))
            QTRY_VERIFY(isThere());
    }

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

    void saysWhenItStaysLocked()
    {
        if (!qEnvironmentVariableIsSet("TAVU_TEST_KEY_RING"))
            QSKIP("needs a key ring of its own");
        wait(m_storage.write("test", "سر"));
        Refusal user;
        QVERIFY(lockKeyRing());

        QCOMPARE(failureOf(reading(m_storage, "test")), Failure::NotPermitted);
        QCOMPARE(user.asked, 1);
        QCOMPARE(failureOf(reading(m_storage, "test")), Failure::NotPermitted);
        QCOMPARE(user.asked, 1); // once is enough
        QVERIFY(!wait(m_storage.read("another")));

        // Signing out asks him again, and tells him that the entry is still there.
        QCOMPARE(failureOf(m_storage.remove("test")), Failure::NotPermitted);
        QCOMPARE(user.asked, 2);
        QCOMPARE(failureOf(m_storage.write("test", "x")), Failure::NotPermitted);
        wait(m_storage.remove("another"));
        QCOMPARE(user.asked, 2);
    }

    // The first sign-in stores several new entries in a row.
    void asksOnceForWhatIsNew()
    {
        if (!qEnvironmentVariableIsSet("TAVU_TEST_KEY_RING"))
            QSKIP("needs a key ring of its own");
        KeychainStorage storage;
        Refusal user;
        QVERIFY(lockKeyRing());
        for (const QString key : {"one", "two"})
            QCOMPARE(failureOf(storage.write(key, "x")), Failure::NotPermitted);
        QCOMPARE(user.asked, 1);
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
