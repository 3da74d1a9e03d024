#include "KeychainStorage.h"

#include "base/Clock.h"
#include "base/Failure.h"
#include "base/Signal.h"

#include <qt6keychain/keychain.h>

#ifdef Q_OS_LINUX
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusMetaType>
#include <QDBusPendingReply>
#endif

namespace {

const QString service = QStringLiteral("Tavu");

// On Windows the entries of all programs lie in one list, where nothing but this name tells whose they are.
QString entryFor(const QString &key)
{
#ifdef Q_OS_WIN
    return service + u'/' + key;
#else
    return key;
#endif
}

// A failed job doesn't tell whether there is a key ring at all.
bool hasKeyRing()
{
#ifdef Q_OS_LINUX
    const QDBusConnection bus = QDBusConnection::sessionBus();
    if (!bus.isConnected())
        return false;
    const QStringList names =
        bus.interface()->registeredServiceNames().value() + bus.interface()->activatableServiceNames().value();
    return std::any_of(names.begin(), names.end(), [](const QString &name) {
        return name == "org.freedesktop.secrets" || name.startsWith("org.kde.kwalletd");
    });
#else
    return true;
#endif
}

// Whether there is such an entry that can't be read or deleted before the user unlocks the key ring. This call doesn't
// ask him. It is needed because the jobs report such an entry as missing, or as deleted. Nothing when it can't be told.
Task<std::optional<bool>> isLocked(QString key)
{
#ifdef Q_OS_LINUX
    using Attributes = QMap<QString, QString>;
    using Entries = QList<QDBusObjectPath>;
    qDBusRegisterMetaType<Attributes>();
    auto search = QDBusMessage::createMethodCall("org.freedesktop.secrets", "/org/freedesktop/secrets",
                                                 "org.freedesktop.Secret.Service", "SearchItems");
    // QtKeychain stores its entries with these two attributes.
    search << QVariant::fromValue(Attributes{{"server", service}, {"user", key}});
    QDBusPendingCallWatcher answer(QDBusConnection::sessionBus().asyncCall(search));
    if (!answer.isFinished())
        co_await emitted(&answer, &QDBusPendingCallWatcher::finished);
    const QDBusPendingReply<Entries, Entries> found = answer;
    if (found.isValid())
        co_return !found.argumentAt<1>().isEmpty(); // the second list holds the locked entries
#else
    Q_UNUSED(key)
#endif
    co_return std::nullopt;
}

// Whether the key ring asks the user for a password before it takes a new entry: it is locked, or still to be made.
// Nothing where it can't be told.
Task<std::optional<bool>> isClosed()
{
#ifdef Q_OS_LINUX
    const QString keyRings = "org.freedesktop.secrets";
    auto ask = QDBusMessage::createMethodCall(keyRings, "/org/freedesktop/secrets", "org.freedesktop.Secret.Service",
                                              "ReadAlias");
    ask << "default";
    QDBusPendingCallWatcher alias(QDBusConnection::sessionBus().asyncCall(ask));
    if (!alias.isFinished())
        co_await emitted(&alias, &QDBusPendingCallWatcher::finished);
    const QDBusPendingReply<QDBusObjectPath> keyRing = alias;
    if (!keyRing.isValid())
        co_return std::nullopt;
    if (keyRing.value().path() == "/") // there is no key ring yet
        co_return true;
    auto look =
        QDBusMessage::createMethodCall(keyRings, keyRing.value().path(), "org.freedesktop.DBus.Properties", "Get");
    look << "org.freedesktop.Secret.Collection" << "Locked";
    QDBusPendingCallWatcher property(QDBusConnection::sessionBus().asyncCall(look));
    if (!property.isFinished())
        co_await emitted(&property, &QDBusPendingCallWatcher::finished);
    const QDBusPendingReply<QDBusVariant> locked = property;
    if (locked.isValid())
        co_return locked.value().variant().toBool();
#endif
    co_return std::nullopt;
}

// The job deletes itself after it has told that it is done.
Task<QKeychain::Error> finish(QKeychain::Job *job)
{
    job->start();
    co_await emitted(job, &QKeychain::Job::finished);
    co_return job->error();
}

bool isDenial(QKeychain::Error error)
{
    return error == QKeychain::AccessDenied || error == QKeychain::AccessDeniedByUser;
}

FailureError failure(const QKeychain::Job *job)
{
    const bool denied = isDenial(job->error());
    return FailureError({.kind = denied ? Failure::NotPermitted : Failure::Other,
                         .message = (denied ? "key ring: access denied: " : "key ring: ") + job->errorString()});
}

FailureError refusal()
{
    return FailureError({.kind = Failure::NotPermitted, .message = "key ring: it stays locked"});
}

} // namespace

// A call goes on even if its caller has given up, as the user's answer to the key ring's question then counts for the
// next call.
template <typename T>
Task<T> KeychainStorage::finishAnyway(Task<T> call)
{
    const Eventual<std::optional<T>> result;
    m_jobs.run(flow::pass(std::move(call), result));
    auto value = co_await result;
    co_return std::move(*value);
}

Task<std::optional<QString>> KeychainStorage::read(QString key)
{
    return finishAnyway(readInTurn(entryFor(key)));
}

Task<> KeychainStorage::write(QString key, QString value)
{
    co_await finishAnyway(flow::finished(writeInTurn(entryFor(key), value)));
}

Task<> KeychainStorage::remove(QString key)
{
    co_await finishAnyway(flow::finished(removeInTurn(entryFor(key))));
}

Task<std::optional<QString>> KeychainStorage::readInTurn(QString key)
{
    const auto turn = co_await m_turns.next();
    if (m_isRefused) {
        const auto locked = co_await isLocked(key);
        if (locked.value_or(true))
            throw refusal();
    }
    const auto job = new QKeychain::ReadPasswordJob(service);
    job->setKey(key);
    const QKeychain::Error error = co_await finish(job);
    if (error == QKeychain::NoError) {
        m_isRefused = false;
        co_return job->textData();
    }
    if (error != QKeychain::EntryNotFound) {
        m_isRefused = m_isRefused || isDenial(error);
        throw failure(job);
    }
    const auto locked = co_await isLocked(key);
    if (!locked.value_or(false))
        co_return std::nullopt;
    m_isRefused = true;
    throw refusal();
}

Task<> KeychainStorage::writeInTurn(QString key, QString value)
{
    const auto turn = co_await m_turns.next();
    if (m_isRefused) {
        const auto closed = co_await isClosed();
        if (closed.value_or(true))
            throw refusal();
    }
    const auto job = new QKeychain::WritePasswordJob(service);
    job->setKey(key);
    job->setTextData(value);
    const QKeychain::Error error = co_await finish(job);
    m_isRefused = isDenial(error);
    if (error == QKeychain::NoError)
        co_return;
    // The error doesn't tell whether the user has refused to make a key ring, so that is asked below.
    const FailureError reason = failure(job);
    const auto closed = co_await isClosed();
    m_isRefused = m_isRefused || closed.value_or(false);
    if (m_isRefused)
        throw refusal();
    throw reason;
}

Task<> KeychainStorage::removeInTurn(QString key)
{
    const auto turn = co_await m_turns.next();
    const auto wasLocked = co_await isLocked(key);
    if (wasLocked.value_or(false)) { // reading asks the user for his password, deleting alone would not
        const auto unlocking = new QKeychain::ReadPasswordJob(service);
        unlocking->setKey(key);
        co_await finish(unlocking);
    }
    const auto job = new QKeychain::DeletePasswordJob(service);
    job->setKey(key);
    const QKeychain::Error error = co_await finish(job);
    if (error != QKeychain::NoError && error != QKeychain::EntryNotFound && hasKeyRing())
        throw failure(job);
    const auto isStillThere = co_await isLocked(key);
    if (isStillThere.value_or(false))
        throw refusal();
}
