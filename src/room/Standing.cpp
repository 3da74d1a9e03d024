#include "Standing.h"

#include "base/JoinErrorCodes.h"
#include "base/Json.h"

#include <QLoggingCategory>
#include <QRandomGenerator>

using namespace std::chrono_literals;

Q_LOGGING_CATEGORY(logStanding, "tavu.room")

// An answer that is younger than this when the connection is there needs no second question.
static constexpr Clock::Duration freshness = 5s;

Clock::Duration roughly(Clock::Duration time)
{
    return time * (667 + QRandomGenerator::global()->bounded(667)) / 1000;
}

// A time within the first seconds, the longer the more people are there.
static Clock::Duration momentAmong(qsizetype people)
{
    const auto span = std::min<Clock::Duration>(people * 40ms, 4s);
    return 1ms + span * QRandomGenerator::global()->bounded(1000) / 1000;
}

static QUrl defaultMediaServer(const QString &serviceOrigin)
{
    QUrl address(serviceOrigin);
    address.setScheme(address.scheme() == "http" ? "ws" : "wss");
    return address;
}

Standing::Standing(RoomNeeds &needs, const RoomJoin &join, const RoomTokenResult &grant, LocalUser &user)
    : m_needs(needs), m_clock(needs.clock), m_join(join), m_user(user), m_askedAt(grant.askedAt)
{
    if (grant.success) {
        take(grant);
        takeAddresses(grant);
    }
}

void Standing::take(const RoomTokenResult &grant)
{
    m_askedAt = grant.askedAt;
    m_roomToken = grant.token;
    m_user.takeRights(grant);
    Q_EMIT granted(grant);
}

void Standing::takeAddresses(const RoomTokenResult &grant)
{
    const QUrl given(grant.mediaServerUrl.trimmed());
    m_mediaServer = given.isEmpty() ? defaultMediaServer(m_needs.api.addresses().serviceOrigin()) : given;
    m_needs.api.addresses().setApiBaseOverride(grant.apiBaseUrl);
    m_needs.api.addresses().setKitBaseOverride(grant.kitBaseUrl);
}

bool Standing::keepsOut(const RoomTokenResult &refusal)
{
    return joinErrorCode(refusal.errorCode).concerned >= JoinErrorCode::Returning;
}

// Agreed: the servers' addresses stay as they are when he enters anew; only renew() takes new ones.
Task<RoomTokenResult> Standing::ask()
{
    const RoomTokenResult answer = co_await m_needs.tokens.requestRoomToken(
        m_join.displayName, m_join.roomNumber, m_join.sessionToken, RoomTokens::BypassPrefetched);
    if (answer.success && answer.askedAt >= m_askedAt) // otherwise a later question has already been answered
        take(answer);
    co_return answer;
}

Task<> Standing::renew()
{
    const auto wantedAt = m_clock.elapsed();
    const auto turn = co_await m_turns.next();
    if (m_askedAt > wantedAt)
        co_return; // somebody else has asked meanwhile
    // A connection from before a break may stay silent for long, so the first question isn't given much time. Whoever was
    // banned meanwhile has to be out ten seconds after the break, in a full room, too.
    for (Clock::Duration pause = 4s;; pause = std::min<Clock::Duration>(pause * 2, 1min)) {
        const bool isAnswered = co_await within(m_clock, pause, hasAnswer(), false);
        if (isAnswered)
            co_return;
        if (pause == 4s)
            qCInfo(logStanding, "The service doesn't say whether the user may be here, and is asked until it does");
        co_await m_clock.sleep(roughly(pause) / 4);
    }
}

Task<bool> Standing::hasAnswer()
{
    try {
        const RoomTokenResult answer = co_await ask();
        if (answer.success) {
            qCInfo(logStanding, "The service lets the user stay, with role %d", answer.roleCode);
            takeAddresses(answer);
            m_isAdmitted = true;
            co_return true;
        }
        const JoinErrorCode &reason = joinErrorCode(answer.errorCode);
        const bool isOver = reason.concerned >= (m_isAdmitted ? JoinErrorCode::Present : JoinErrorCode::Newcomers);
        const bool isDemoted = !isOver && reason.sparesStaff && m_user.localRole() >= roles::admin;
        const bool isAnswer = !answer.lost && reason.concerned != JoinErrorCode::Everybody;
        const char *result = isOver ? "has to leave" : isDemoted ? "stays, but isn't staff any more" : "stays";
        if (isAnswer)
            qCInfo(logStanding, "The service refuses the room (%s): the user %s", qUtf8Printable(answer.errorCode),
                   result);
        if (isOver)
            Q_EMIT over(answer.refusal);
        else if (isDemoted)
            m_user.setRole(roles::member, defaultPermissionMask(roles::member));
        co_return isAnswer;
    } catch (const FailureError &) {
        co_return false; // the latest token is still valid
    }
}

void Standing::follow(qsizetype others, bool isBack)
{
    const bool isKnown = m_clock.elapsed() - m_askedAt <= freshness;
    m_isAdmitted |= isKnown;
    m_following.restart(keepAsking(isBack ? momentAmong(others) : 0ms, isKnown, isBack));
}

void Standing::renewAmong(qsizetype others)
{
    m_following.restart(keepAsking(momentAmong(others), false, false));
}

Task<> Standing::keepAsking(Clock::Duration moment, bool isKnown, bool isBack)
{
    if (moment > 0ms)
        co_await m_clock.sleep(moment);
    if (isBack)
        Q_EMIT returned();
    if (!isKnown)
        co_await renew();
    for (;;) {
        co_await m_clock.sleep(timeUntilRefresh());
        co_await renew();
    }
}

// The next reconnection needs a valid token. It is renewed half an hour before it expires, or after half its life when
// that is shorter than an hour, but never more often than three times a minute.
Clock::Duration Standing::timeUntilRefresh() const
{
    const QJsonValue expiry = decodeJwtPayload(m_roomToken)["exp"];
    if (!expiry.isDouble())
        return 2h;
    const auto life = std::chrono::seconds(expiry.toInteger() - m_clock.msSinceEpoch() / 1000);
    return std::max<Clock::Duration>({life - 30min, life / 2, 20s});
}
