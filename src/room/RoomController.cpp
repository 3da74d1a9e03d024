#include "RoomController.h"

#include "base/Addresses.h"
#include "base/JoinErrorCodes.h"

RoomController::RoomController(const Translations &texts, SecureSessionStore &sessionStore, RoomTokens &tokens,
                               QObject *parent)
    : QObject(parent), m_texts(texts), m_sessionStore(sessionStore), m_tokens(tokens)
{
}

bool RoomController::isInRoom() const
{
    return m_connectionState == RoomConnectionState::Connected
        || m_connectionState == RoomConnectionState::Reconnecting;
}

void RoomController::setConnectionState(RoomConnectionState state)
{
    m_connectionState = state;
    Q_EMIT changed();
}

void RoomController::setRoomDetails(bool isPremium, const QString &description)
{
    m_roomIsPremium = isPremium;
    m_roomDescription = description;
}

Task<bool> RoomController::connectToRoom(QString displayName, QString roomName, qint64 roomNumber)
{
    m_attempt.end();
    const Eventual<bool> older = std::exchange(m_joined, {});
    const Eventual<bool> joined = m_joined;

    m_displayName = displayName;
    m_roomName = roomName;
    m_roomNumber = roomNumber;
    m_errorText.clear();
    m_lastConnectErrorCode.clear();
    m_lastConnectErrorNotes.clear();
    m_restrictionEndsAt = {};
    setConnectionState(RoomConnectionState::Connecting);

    m_attempt.run(connect(joined));
    older.set(false);
    co_return co_await joined;
}

Task<> RoomController::connect(Eventual<bool> joined)
{
    const QString sessionToken = co_await m_sessionStore.readSessionToken();
    if (sessionToken.isEmpty()) {
        fail("W1001", m_texts.text("error.please_sign_in"), "no session");
        joined.set(false);
        co_return;
    }
    try {
        const auto result = co_await m_tokens.requestRoomToken(m_displayName, m_roomNumber, sessionToken);
        if (result.success) {
            m_tokens.forgetPrefetched();
            setConnectionState(RoomConnectionState::Connected);
        } else {
            const QString code = result.errorCode.isEmpty() ? joinErrorCode(result.errorText) : result.errorCode;
            m_restrictionEndsAt = result.banExpiresAt;
            fail(roomErrorCode(code), result.errorText, result.errorText);
        }
        joined.set(result.success);
    } catch (const FailureError &error) {
        fail("W1050", m_texts.text("error.connection_failed_generic"), error.failure.message);
        joined.set(false);
    }
}

void RoomController::fail(const QString &code, const QString &text, const QString &notes)
{
    m_errorText = text;
    m_lastConnectErrorCode = code;
    // An address in it may carry the room's token.
    m_lastConnectErrorNotes = withoutQueries(notes);
    forgetRoom();
}

void RoomController::forgetRoom()
{
    m_roomNumber = 0;
    m_roomName.clear();
    setRoomDetails(false, {});
    setConnectionState(RoomConnectionState::Disconnected);
}

Eventual<> RoomController::leaveRoom()
{
    m_attempt.end();
    m_joined.set(false);
    m_tokens.forgetPrefetched();
    forgetRoom();
    const Eventual<> left;
    left.set();
    return left;
}
