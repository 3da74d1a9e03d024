#include "KeychainStorage.h"

#include "base/Failure.h"
#include "base/Signal.h"

#include <qt6keychain/keychain.h>

#ifdef Q_OS_LINUX
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#endif

namespace {

const QString service = QStringLiteral("Tavu");

// The jobs' own answer doesn't tell a missing key ring from other failures.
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

// One at a time, also when nobody waits for the last one any more: a locked key ring asks the user for his password
// with each. The job deletes itself after it has told that it is done.
Task<QKeychain::Error> finish(QKeychain::Job *job, Turns &turns)
{
    std::unique_ptr<QKeychain::Job> waiting(job);
    const auto turn = std::make_shared<Turns::Turn>(co_await turns.next());
    waiting.release();
    QObject::connect(job, &QKeychain::Job::finished, job, [held = turn]() mutable { held.reset(); });
    job->start();
    co_await emitted(job, &QKeychain::Job::finished);
    co_return job->error();
}

FailureError failure(const QKeychain::Job *job)
{
    const bool denied = job->error() == QKeychain::AccessDenied || job->error() == QKeychain::AccessDeniedByUser;
    return FailureError({.kind = denied ? Failure::NotPermitted : Failure::Other,
                         .message = (denied ? "key ring: access denied: " : "key ring: ") + job->errorString()});
}

} // namespace

Task<std::optional<QString>> KeychainStorage::read(QString key)
{
    const auto job = new QKeychain::ReadPasswordJob(service);
    job->setKey(key);
    const QKeychain::Error error = co_await finish(job, m_turns);
    if (error == QKeychain::EntryNotFound)
        co_return std::nullopt;
    if (error != QKeychain::NoError)
        throw failure(job);
    co_return job->textData();
}

Task<> KeychainStorage::write(QString key, QString value)
{
    const auto job = new QKeychain::WritePasswordJob(service);
    job->setKey(key);
    job->setTextData(value);
    if (co_await finish(job, m_turns) != QKeychain::NoError)
        throw failure(job);
}

Task<> KeychainStorage::remove(QString key)
{
    const auto job = new QKeychain::DeletePasswordJob(service);
    job->setKey(key);
    const QKeychain::Error error = co_await finish(job, m_turns);
    if (error != QKeychain::NoError && error != QKeychain::EntryNotFound && hasKeyRing())
        throw failure(job);
}
