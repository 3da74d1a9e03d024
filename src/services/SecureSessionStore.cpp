#include "SecureSessionStore.h"

#include "base/Failure.h"
#include "base/Numbers.h"

namespace {

const QString tokenKey = QStringLiteral("secure_session_token");
const QString expiryKey = QStringLiteral("secure_session_expires_at");
const QString userIdKey = QStringLiteral("secure_user_id");
const QString googleIdKey = QStringLiteral("secure_google_id");

const QString emailKey = QStringLiteral("user_email");
const QString nameKey = QStringLiteral("user_name");
const QString providerKey = QStringLiteral("auth_provider");
const QString describedKey = QStringLiteral("user_described_v1"); // the number of the account that these three describe
const QString expiryMirrorKey = QStringLiteral("session_expires_at_mirror_v1");
// Set while the key ring holds a session that doesn't count: an older one, perhaps somebody else's, because it hasn't
// taken the latest; or one that the service has ended.
const QString outdatedKey = QStringLiteral("key_ring_outdated_v1");
// Agreed: it is stored beside the expiry, although the program never reads it.
const QString activeMirrorKey = QStringLiteral("session_active_mirror_v1");

} // namespace

SecureSessionStore::SecureSessionStore(Clock &clock, SecureStorage &storage, Preferences &preferences)
    : m_clock(clock), m_storage(storage), m_preferences(preferences)
{}

Task<QString> SecureSessionStore::readSessionToken()
{
    const bool isValid = co_await hasValidStoredSession();
    if (!isValid && m_session)
        onEnded(); // it has run out since the user signed in
    co_return isValid ? m_session->token : QString();
}

Task<bool> SecureSessionStore::hasValidStoredSession()
{
    const auto isValid = co_await load();
    co_return isValid.value_or(false);
}

// No result when the key ring didn't answer.
Task<std::optional<bool>> SecureSessionStore::load()
{
    if (!m_session) {
        const int generation = m_generation;
        m_isLockedAway = false;
        try {
            const auto expiresAt = co_await m_storage.read(expiryKey);
            std::optional<QString> token;
            if (expiresAt) // for each entry that is read, a locked key ring asks for its password
                token = co_await m_storage.read(tokenKey);
            const qint64 expiry = readWholeNumber(expiresAt.value_or(QString())).value_or(0);
            const bool isLatest = !m_preferences.boolean(outdatedKey).value_or(false);
            if (generation == m_generation && token && !token->isEmpty() && isLatest) {
                m_session = Session{*token, expiry};
                if (isAhead(m_session->expiresAt))
                    writeMirrors(m_session->expiresAt);
            }
        } catch (const FailureError &error) {
            // Who has refused to unlock the key ring isn't asked again: each further try would open the question anew.
            const bool isRefused = error.failure.kind == Failure::NotPermitted;
            if (generation == m_generation && !isRefused)
                co_return std::nullopt;
            m_isLockedAway = generation == m_generation && isAhead(m_preferences.integer(expiryMirrorKey).value_or(0));
        }
    }
    co_return (m_session && isAhead(m_session->expiresAt));
}

Task<bool> SecureSessionStore::tryToLoad(int tries)
{
    for (int attempt = 1;; ++attempt) {
        const auto isValid = co_await load();
        if (isValid || attempt >= tries)
            co_return isValid.value_or(false);
        co_await m_clock.sleep(std::chrono::milliseconds(100) * attempt);
    }
}

Task<bool> SecureSessionStore::waitForValidSession(int tries, std::optional<Clock::Duration> limit)
{
    return limit ? within(m_clock, *limit, tryToLoad(tries), false) : tryToLoad(tries);
}

Task<QString> SecureSessionStore::waitForSessionToken()
{
    const bool isValid = co_await waitForValidSession(25);
    co_return isValid ? m_session->token : QString();
}

Eventual<bool> SecureSessionStore::saveSession(const QString &token, qint64 expiresAt, const StoredAccount &account)
{
    ++m_generation;
    m_session = Session{token, expiresAt};
    m_account = account;

    m_preferences.write(emailKey, account.email);
    m_preferences.write(nameKey, account.name);
    m_preferences.write(providerKey, account.authProvider);
    m_preferences.write(describedKey, account.id);
    writeMirrors(expiresAt);
    m_preferences.write(outdatedKey, true);
    const Eventual<bool> isKept;
    m_storing.run(store(*m_session, account, isKept));
    return isKept;
}

// The old expiry is made invalid first and the new one is written last, so that the entries of two sessions never count
// together. It is overwritten, as removing it would make a locked key ring ask for its password once more.
Task<> SecureSessionStore::store(Session session, StoredAccount account, Eventual<bool> isKept)
{
    const auto turn = co_await m_changes.next();
    try {
        co_await m_storage.write(expiryKey, "0");
        co_await m_storage.write(tokenKey, session.token);
        co_await m_storage.write(userIdKey, QString::number(account.id));
        co_await m_storage.write(googleIdKey, account.googleId);
        co_await m_storage.write(expiryKey, QString::number(session.expiresAt));
        m_preferences.remove(outdatedKey);
        isKept.set(true);
    } catch (const FailureError &error) {
        qWarning("SecureSessionStore: the session is not stored: %s", error.what());
        isKept.set(false);
    }
}

void SecureSessionStore::endSessionOf(const HttpRequest &refused)
{
    if (!m_session || !isAhead(m_session->expiresAt))
        return;
    const QByteArray token = m_session->token.toUtf8();
    const QByteArray query = refused.address.query(QUrl::FullyEncoded).toLatin1();
    const auto carries = [&](const QByteArray &text) { return refused.body.contains(text) || query.contains(text); };
    if (!carries(token) && !carries(token.toPercentEncoding()))
        return;
    m_session->expiresAt = 0;
    m_preferences.write(outdatedKey, true);
    m_preferences.remove(expiryMirrorKey);
    onEnded();
}

Task<> SecureSessionStore::clearSession()
{
    const auto turn = co_await m_changes.next();
    std::exception_ptr failure;
    bool isRefused = false;
    for (const QString &key : {expiryKey, tokenKey, userIdKey, googleIdKey}) {
        try {
            co_await m_storage.remove(key);
        } catch (const FailureError &error) {
            failure = std::current_exception();
            isRefused = error.failure.kind == Failure::NotPermitted;
            if (isRefused)
                break; // for each further entry the key ring would ask again, although the user has said no
        }
    }
    // A key ring that stayed locked has never taken this session: its user may be a visitor at somebody else's computer, who
    // can't unlock it. What it holds still doesn't count.
    const bool isElsewhere = isRefused && m_preferences.boolean(outdatedKey).value_or(false);
    if (failure && !isElsewhere)
        std::rethrow_exception(failure);

    for (const QString &key : {emailKey, nameKey, providerKey, describedKey, expiryMirrorKey, activeMirrorKey})
        m_preferences.remove(key);
    if (!isElsewhere)
        m_preferences.remove(outdatedKey);
    ++m_generation;
    m_session.reset();
    m_account.reset();
}

Task<std::optional<StoredAccount>> SecureSessionStore::loadSavedAccount()
{
    if (m_account)
        co_return m_account;
    const int generation = m_generation;
    try {
        const auto userId = co_await m_storage.read(userIdKey);
        const auto googleId = co_await m_storage.read(googleIdKey);
        const auto id = readWholeNumber(userId.value_or(QString()));
        if (id && generation == m_generation) {
            // When the settings couldn't be saved, they still describe who was signed in before. Nobody must believe
            // that he gives or redeems something as that one.
            const bool isDescribed = m_preferences.integer(describedKey) == *id;
            const auto described = [&](const QString &key, const QString &unknown = {}) {
                return isDescribed ? m_preferences.text(key).value_or(unknown) : unknown;
            };
            m_account = StoredAccount{
                .id = *id,
                .email = described(emailKey),
                .name = described(nameKey),
                .googleId = googleId.value_or(QString()),
                .authProvider = described(providerKey, "google"),
            };
        }
    } catch (const FailureError &) {
        // no key ring: nobody is remembered
    }
    co_return m_account;
}

void SecureSessionStore::writeMirrors(qint64 expiresAt)
{
    m_preferences.write(expiryMirrorKey, expiresAt);
    m_preferences.write(activeMirrorKey, true);
}
