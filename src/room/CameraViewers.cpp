#include "CameraViewers.h"

using namespace std::chrono_literals;

static const QJsonObject approval{{"type", "camera_view_response"}, {"approved", true}};
static const QJsonObject revocation{{"type", "camera_view_revoke"}};

static QJsonObject asCameraIsOff(QJsonObject message)
{
    message.insert("reason", "camera_disabled");
    return message;
}

CameraViewers::CameraViewers(const Clock &clock, const IgnoredUsers &ignored, const ParticipantNames &names,
                             RoomConnection &connection, RoomMessages &messages, OwnCamera &camera)
    : m_clock(clock), m_ignored(ignored), m_connection(connection), m_messages(messages), m_camera(camera),
      m_approved(names), m_requests(names)
{
    messages.on("camera_view_request", [this](const RoomMessage &message) {
        const qint64 sentAt = message.content.value("ts").toInteger();
        receiveCameraViewRequest(message.sender, {message.content.truth("again"), m_clock.elapsed(), sentAt});
    });
    messages.on("camera_view_stop", [this](const RoomMessage &message) {
        m_letIn.remove(message.sender);
        m_approved.remove(message.sender);
    });
    connect(&connection, &RoomConnection::participantLeft, this, &CameraViewers::forget);
    connect(&connection, &RoomConnection::participantRenewed, this, &CameraViewers::renew);
    connect(&connection, &RoomConnection::reconnected, this, &CameraViewers::onReconnected);
    connect(&camera, &OwnCamera::stopped, this, &CameraViewers::end);
    connect(&ignored, &IgnoredUsers::changed, this, &CameraViewers::dismissIgnored);
    connect(&m_approved, &CameraPeople::changed, this, [this] {
        if (MediaRoom *media = m_connection.media())
            media->showCameraTo(m_approved.identities());
    });
}

void CameraViewers::receiveCameraViewRequest(const QString &identity, Request request)
{
    if (identity.isEmpty() || m_camera.state() == OwnCamera::Off || m_ignored.isUserIgnored(identity))
        return;
    m_latest[identity] = request;
    if (m_approved.contains(identity) || (request.isAgain && m_letIn.contains(identity))) {
        approveCameraViewRequest(identity);
        return;
    }
    m_requests.add(identity);
    answerByMode(identity);
}

void CameraViewers::dismissIgnored()
{
    const QStringList everybody = m_approved.identities() + m_requests.identities();
    for (const QString &identity : everybody) {
        if (!m_ignored.isUserIgnored(identity))
            continue;
        m_requests.remove(identity);
        if (m_approved.contains(identity))
            revokeCameraViewer(identity);
    }
}

// When this member comes back, his program has to ask again.
void CameraViewers::forget(const MediaParticipant &participant)
{
    m_approved.remove(participant.identity);
    m_requests.remove(participant.identity);
}

// The media server reports a member's new connection up to three seconds late. If his program has already sent its
// request over that connection, the request must not be forgotten.
void CameraViewers::renew(const MediaParticipant &participant)
{
    const QString identity = participant.identity;
    const auto latest = m_latest.constFind(identity);
    const bool hasAsked = latest != m_latest.constEnd() && m_clock.elapsed() - latest->time < 5s;
    if (hasAsked && latest->isAgain && m_approved.contains(identity))
        return;
    forget(participant);
    if (hasAsked)
        receiveCameraViewRequest(identity, *latest);
}

void CameraViewers::answerByMode(const QString &identity)
{
    if (m_mode == AutoAccept)
        approveCameraViewRequest(identity);
    else if (m_mode == AutoReject)
        rejectCameraViewRequest(identity);
}

void CameraViewers::setCameraRequestMode(CameraRequestMode mode)
{
    if (std::exchange(m_mode, mode) == mode)
        return;
    answerAllByMode();
    Q_EMIT changed();
}

void CameraViewers::answerAllByMode()
{
    const QStringList waiting = m_requests.identities();
    for (const QString &identity : waiting)
        answerByMode(identity);
}

Eventual<> CameraViewers::approveCameraViewRequest(const QString &identity)
{
    if (m_connection.isConnected()) {
        m_requests.remove(identity);
        m_letIn.insert(identity);
        m_approved.add(identity);
    }
    return tell({identity}, approval);
}

Eventual<> CameraViewers::rejectCameraViewRequest(const QString &identity)
{
    if (m_connection.isConnected()) {
        m_requests.remove(identity);
        m_letIn.remove(identity);
        m_approved.remove(identity);
    }
    return tell({identity}, refusal(identity));
}

Eventual<> CameraViewers::revokeCameraViewer(const QString &identity)
{
    if (m_connection.isConnected()) {
        m_letIn.remove(identity);
        m_approved.remove(identity);
    }
    return tell({identity}, revocation);
}

// It names the request that it answers, because the member may have sent another one meanwhile. Older programs ignore
// that.
QJsonObject CameraViewers::refusal(const QString &identity) const
{
    const qint64 request = m_latest.value(identity).sentAt;
    return {{"type", "camera_view_response"}, {"approved", false}, {"request_ts", request}};
}

void CameraViewers::end()
{
    m_untold.append({m_approved.takeAll(), asCameraIsOff(revocation)});
    const QStringList waiting = m_requests.takeAll();
    for (const QString &identity : waiting)
        m_untold.append({{identity}, asCameraIsOff(refusal(identity))});
    m_letIn.clear();
    m_latest.clear();
    tellUntold();
    m_mode = Manual;
    Q_EMIT changed();
}

void CameraViewers::tellUntold()
{
    if (!m_connection.isConnected())
        return;
    for (const auto &[identities, message] : std::exchange(m_untold, {}))
        tell(identities, message);
}

void CameraViewers::onReconnected()
{
    dismissIgnored(); // while the connection was broken, they couldn't be told
    // After the reconnection this may be another media room.
    m_connection.media()->showCameraTo(m_approved.identities());
    tellUntold();
    // Some viewers may have seen the user leave, and therefore closed his camera. This tells them that they can watch
    // again; a viewer who no longer wants to answers that.
    tell(m_approved.identities(), approval);
    answerAllByMode();
}

Eventual<> CameraViewers::tell(const QStringList &identities, QJsonObject message)
{
    if (identities.isEmpty())
        return {}; // an empty list of receivers would mean everybody
    message.insert("ts", m_clock.msSinceEpoch());
    return m_messages.send(message, identities);
}
