/*
 * Moves the user in and out of rooms by replacing one RoomSession with another: an empty one
 * outside of rooms, a full one once the service has granted a token. connectToRoom ends the
 * present session and starts enter, which waits for the previous media room to close, gets the
 * token, sets the new session and connects it. A RoomRefusal or FailureError thrown on this way
 * ends in fail, which keeps and reports the reason and goes back to an empty session. Two shared
 * results tie the steps together: m_joined tells how the attempt went, m_closed when the room that
 * was left is closed. Whatever replaces a session must first have ended the attempt that uses it.
 */
#include "RoomController.h"

#include "base/Addresses.h"
#include "base/JoinErrorCodes.h"
#include "room/ConnectError.h"
#include "room/SoundEffectsPlayer.h"

#include <QLoggingCategory>

Q_LOGGING_CATEGORY(logEntry, "tavu.room")

RoomController::RoomController(RoomNeeds needs, QObject *parent)
    : QObject(parent), m_needs(std::move(needs)), m_reports(m_needs.clock, m_needs.api)
{
    m_join.avatarUrl = m_needs.api.addresses().defaultAvatar();
    // There is no earlier room to wait for yet. Without this the first tryToEnter would never get
    // past its wait for m_closed.
    m_closed.set();
    setSession(std::make_unique<RoomSession>(m_needs));
}

RoomController::~RoomController() = default;

RoomConnectionState RoomController::connectionState() const
{
    // Until connectMediaRoom takes over, the session can't tell that an attempt is running. A
    // silent return shows as Reconnecting, so isInRoom is already true during it.
    if (m_isEntering)
        return m_join.isSilent ? RoomConnectionState::Reconnecting : RoomConnectionState::Connecting;
    return m_session->connection().state();
}

bool RoomController::isInRoom() const
{
    return connectionState() == RoomConnectionState::Connected ||
           connectionState() == RoomConnectionState::Reconnecting;
}

QString RoomController::currentRoomDisplayName() const
{
    // A room without a name is shown by its number, such as 77. With number 0 there is no room,
    // and the empty name is returned.
    if (!m_join.roomName.isEmpty() || m_join.roomNumber == 0)
        return m_join.roomName;
    return m_needs.text("error.room_fallback_name", {{"number", QString::number(m_join.roomNumber)}});
}

void RoomController::setOwnAvatar(const QString &address)
{
    // Kept for the next room too, as connectToRoom carries it over into the new m_join.
    m_join.avatarUrl = address;
    m_session->localUser().setDefaultAvatarUrl(address);
}

void RoomController::setRoomDetails(bool isPremium, const QString &description)
{
    // Emits nothing. connectToRoom leaves these details alone, so they can be set just before it,
    // but forgetRoom clears them.
    m_roomIsPremium = isPremium;
    m_roomDescription = description;
}

void RoomController::setErrorText(const QString &text)
{
    if (std::exchange(m_errorText, text) != text)
        Q_EMIT changed();
}

void RoomController::setRemovalNotice(const QString &notice)
{
    if (std::exchange(m_removalNotice, notice) != notice)
        Q_EMIT changed();
}

Task<bool> RoomController::connectToRoom(QString displayName, QString roomName, qint64 roomNumber, bool isSilent,
                                         bool wasHeard)
{
    // Must come before endSession, as it reads the session that is replaced there.
    giveUpAttempt();
    // Copies of an Eventual share one result. The earlier caller's is kept to be answered below,
    // and this call keeps its own copy, since a later call replaces m_joined.
    const Eventual<bool> older = std::exchange(m_joined, Eventual<bool>());
    const Eventual<bool> joined = m_joined;
    endSession(std::chrono::seconds(1));

    // The session token stays empty here: tryToEnter fills it into its own copy, which goes to the
    // session. Reports therefore take the token from there, not from m_join.
    m_join = {.displayName = displayName,
              .roomName = roomName,
              .roomNumber = roomNumber,
              .avatarUrl = m_join.avatarUrl,
              .isSilent = isSilent,
              .wasHeard = wasHeard};
    m_errorText.clear();
    m_refusal = {};
    m_removalNotice.clear();
    m_isEntering = true;
    Q_EMIT changed();

    m_attempt.run(enter(m_join, joined));
    older.set(false); // last, as whoever waits for it goes on at once, and may begin another attempt
    co_return co_await joined;
}

Task<> RoomController::enter(RoomJoin join, Eventual<bool> joined)
{
    try {
        co_await tryToEnter(join);
        joined.set(true);
    } catch (const RoomRefusal &refusal) {
        // Comes before the result is set, so that the waiting caller already finds the error text
        // and the empty session.
        fail(refusal, join);
        joined.set(false);
    } catch (const FailureError &error) {
        const QString text = m_needs.text("error.connection_failed_generic");
        fail({"W1050", "connect_exception", text, error.failure.message}, join);
        joined.set(false);
    }
}

Task<> RoomController::tryToEnter(RoomJoin join)
{
    // When no room was left, this is set already and the attempt goes on at once.
    co_await m_closed;

    SecureSessionStore &store = m_needs.sessionStore;
    if (join.isSilent)
        join.sessionToken = co_await store.waitForSessionToken();
    else
        join.sessionToken = co_await store.readSessionToken();
    if (join.sessionToken.isEmpty()) {
        throw RoomRefusal{"W1001", "session_missing", m_needs.text("error.please_sign_in"), "session_token null"};
    }
    // A missing account doesn't stop the attempt; an empty one takes its place.
    const auto account = co_await store.loadSavedAccount();
    join.account = account.value_or(StoredAccount());

    Scope looking; // finds the microphones while the service prepares its answer
    looking.run(m_needs.devices.look());
    const auto options = join.isSilent ? RoomTokens::Options(RoomTokens::WaitForStableIdentity) : RoomTokens::Options();
    const RoomTokenResult grant =
        co_await m_needs.tokens.requestRoomToken(join.displayName, join.roomNumber, join.sessionToken, options);
    if (!grant.success) {
        // Trimming removes the line breaks that empty parts leave at the ends: with only
        // "room_full" given, "room_full\n\n" becomes "room_full".
        const QString notes = QStringList{grant.errorCode, grant.refusal, grant.errorDetail}.join(u'\n').trimmed();
        // The values follow the order of RoomRefusal's fields. Most are strings, so swapped ones
        // would still compile.
        throw RoomRefusal{joinErrorCode(grant.errorCode).reported,
                          "token_failed",
                          grant.refusal,
                          notes,
                          grant.errorCode,
                          grant.errorDetail,
                          grant.banExpiresAt};
    }
    m_needs.tokens.forgetPrefetched();
    m_needs.traces.reportJoinTrace(
        {.phase = "token_ok", .roomNumber = join.roomNumber, .sessionToken = join.sessionToken});

    // From here on the session isn't empty, so giving up is reported as an unused token, and
    // endSession has something to close.
    setSession(std::make_unique<RoomSession>(m_needs, join, grant));
    co_await connectMediaRoom(join);
}

Task<> RoomController::connectMediaRoom(RoomJoin join)
{
    const auto trace = [this, join](const QString &code, const QString &phase, const QString &detail = {}) {
        m_needs.traces.reportJoinTrace({.code = code,
                                        .phase = phase,
                                        .roomNumber = join.roomNumber,
                                        .detail = withoutQueries(detail),
                                        .sessionToken = join.sessionToken});
    };
    // Stays valid during the waiting below because connectToRoom and leave end this attempt before
    // they replace the session.
    RoomConnection &connection = m_session->connection();
    try {
        // From now on connectionState asks the connection, whose stateChanged is passed on as
        // `changed`.
        m_isEntering = false;
        connection.prepareMediaRoom();
        const auto microphones = m_needs.devices.list(MediaDevice::AudioInput).size();
        // The service's records have four steps for what is one here.
        trace({}, "livekit_client_init_ok");
        trace({}, "livekit_audio_inputs_ok", QString("%1 device(s)").arg(microphones));
        trace({}, "livekit_room_created");
        trace({}, "livekit_listeners_ready");
    } catch (const FailureError &error) {
        throw RoomRefusal{"W1005", "livekit_client_init_failed", m_needs.text("error.connection_failed_generic"),
                          error.failure.message};
    }
    try {
        const auto start = m_needs.clock.elapsed();
        trace("W1010", "livekit_connect_start", m_session->standing().mediaServer().toString());
        co_await connection.connectMediaRoom();
        // With a start at 5000 and an end at 6200, "1200ms" is traced.
        const auto took = m_needs.clock.elapsed() - start;
        trace("W1020", "livekit_connect_ok", QString::number(took.count()) + "ms");
    } catch (const FailureError &error) {
        throw RoomRefusal{classifyConnectError(error.failure), "livekit_connect_failed",
                          describeConnectError(m_needs.texts, error.failure), error.failure.message};
    }
}

// Reports that the user won't use the token, as the service would otherwise miss him in the room.
void RoomController::giveUpAttempt()
{
    m_attempt.end();
    // An empty session means that no token was granted or that the failure was already reported by
    // fail. After a connection the token has been used.
    if (m_session->isEmpty() || m_session->connection().wasConnected())
        return;
    const RoomJoin &join = m_session->localUser().join();
    m_needs.traces.reportJoinTrace({.code = "W1003",
                                    .phase = "connect_superseded_after_token",
                                    .roomNumber = join.roomNumber,
                                    .success = false,
                                    .sessionToken = join.sessionToken});
}

void RoomController::reportRoomShown()
{
    // A call before the connection stands reports nothing, and it isn't made up for later.
    if (connectionState() == RoomConnectionState::Connected) {
        m_needs.traces.reportJoinTrace({.code = "W1030",
                                        .phase = "room_ui_shown",
                                        .roomNumber = m_join.roomNumber,
                                        .sessionToken = m_session->localUser().join().sessionToken});
    }
}

void RoomController::enterBackground()
{
    // Repeated calls do nothing, so the features are told once for each time the window is hidden.
    if (std::exchange(m_isInBackground, true))
        return;
    m_session->idleMicrophone().setSuspended(true);
    m_session->watchedCameras().setSuspended(true);
    for (RoomFeature *feature : std::as_const(m_needs.features))
        feature->wentToBackground();
}

void RoomController::resumeForeground()
{
    if (!std::exchange(m_isInBackground, false))
        return;
    m_session->idleMicrophone().setSuspended(false);
    m_session->watchedCameras().setSuspended(false);
    for (RoomFeature *feature : std::as_const(m_needs.features))
        feature->returned();
}

void RoomController::fail(const RoomRefusal &refusal, const RoomJoin &join)
{
    qCInfo(logEntry, "The room isn't entered: %s, %s %s", qUtf8Printable(refusal.phase), qUtf8Printable(refusal.code),
           qUtf8Printable(refusal.serviceCode));
    // Nothing is emitted here; `changed` in forgetRoom announces the error, so it must be stored
    // before that.
    m_errorText = refusal.errorText;
    m_refusal = refusal;
    // An address in the notes may contain the room's token, so its query is removed.
    m_refusal.notes = withoutQueries(refusal.notes);
    m_needs.traces.reportJoinTrace({.code = refusal.code,
                                    .phase = refusal.phase,
                                    .roomNumber = join.roomNumber,
                                    .success = false,
                                    .detail = m_refusal.notes,
                                    .sessionToken = join.sessionToken});
    // Does nothing when the refusal came before the token. forgetRoom is then what ends the
    // Connecting state.
    endSession(std::chrono::seconds(1));
    forgetRoom();
}

// The views must have switched to the new session before the old one is deleted.
void RoomController::setSession(std::unique_ptr<RoomSession> session)
{
    // The old session lives in this local until the function returns, which is after
    // sessionChanged.
    const auto previous = std::exchange(m_session, std::move(session));
    RoomSession *present = m_session.get();
    // An attempt may finish while the window is hidden, so the new session takes over that state.
    present->idleMicrophone().setSuspended(m_isInBackground);
    present->watchedCameras().setSuspended(m_isInBackground);
    RoomConnection &connection = present->connection();
    // Qt drops these connections when the session and its parts are deleted, so the old ones
    // needn't be disconnected.
    connect(&connection, &RoomConnection::stateChanged, this, &RoomController::changed);
    connect(&connection, &RoomConnection::connected, this, [this] { m_needs.setKeepScreenAwake(true); });
    connect(&connection, &RoomConnection::roomAudioOffChanged, this,
            [this, &connection] { m_needs.sounds.setRoomSilent(connection.roomAudioOff()); });
    // The signal tells only of changes, so the previous room's value would otherwise remain.
    m_needs.sounds.setRoomSilent(false);
    connect(&present->floor(), &Floor::changed, this,
            [this, floor = &present->floor()] { m_needs.sounds.setTalking(floor->isSelfSpeaker()); });
    m_needs.sounds.setTalking(false);

    // Queued: the session emits this from its own code, and must not be deleted before that code has returned. By then
    // another session may be the present one.
    const auto endPresent = [this, session = QPointer(present)](const QString &errorText) {
        // The QPointer is null once its session is deleted, and m_session is not, so a late call
        // ends here.
        if (session != m_session.get())
            return;
        m_errorText = errorText;
        // Must come before leaveRoom, which sets the room number to 0.
        m_needs.tokens.putOutOf(m_join.roomNumber);
        leaveRoom();
    };
    connect(present, &RoomSession::over, this, endPresent, Qt::QueuedConnection);
    connect(present, &RoomSession::removed, this, &RoomController::setRemovalNotice);
    Q_EMIT sessionChanged();
}

void RoomController::endSession(Clock::Duration patience)
{
    // m_closed stays as it is. If the user goes from room A to B and on to C before B has a
    // session, C still waits for A to close.
    if (m_session->isEmpty())
        return;
    m_needs.setKeepScreenAwake(false);
    m_closed = {};
    // end() hands over the media room, so it can be closed after its session is deleted below.
    m_leaving.run(close(m_session->end(), patience, m_closed));
    setSession(std::make_unique<RoomSession>(m_needs));
}

// The reports need the user's login. So they are started before `closed` is set: whoever waits
// for that may sign him out.
Task<> RoomController::close(RoomSession::End end, Clock::Duration patience, Eventual<> closed)
{
    co_await disconnectMediaRoom(m_needs.clock, std::move(end.media));
    if (end.leave)
        m_leaving.run(m_reports.send(std::move(*end.leave), patience));
    // Sets the result of this room. m_closed may already belong to a later one.
    closed.set();
}

Eventual<> RoomController::leave(Clock::Duration patience)
{
    giveUpAttempt();
    m_needs.tokens.forgetPrefetched();
    endSession(patience);
    forgetRoom();
    // Answers a caller of connectToRoom whose attempt was ended above and so can't set its result
    // itself.
    m_joined.set(false);
    return m_closed;
}

Task<> RoomController::leaveAndReport()
{
    // By the time this is done, close has started the report, so allSent includes it.
    co_await leave(std::chrono::seconds(3));
    co_await m_reports.allSent();
}

void RoomController::forgetRoom()
{
    m_isEntering = false;
    // The display name and avatar stay for the next room.
    m_join.roomNumber = 0;
    m_join.roomName.clear();
    setRoomDetails(false, {});
    Q_EMIT changed();
}
