#include "CameraViewers.h"

static QJsonObject answer(bool approved)
{
    return {{"type", "camera_view_response"}, {"approved", approved}};
}

static const QJsonObject revocation{{"type", "camera_view_revoke"}};

static QJsonObject asCameraIsOff(QJsonObject message)
{
    message.insert("reason", "camera_disabled");
    return message;
}

CameraViewers::CameraViewers(const Clock &clock, const ParticipantNames &names, RoomConnection &connection,
                             RoomMessages &messages, OwnCamera &camera)
    : m_clock(clock), m_connection(connection), m_messages(messages), m_camera(camera), m_approved(names),
      m_requests(names)
{
    messages.on("camera_view_request",
                [this](const RoomMessage &message) { receiveCameraViewRequest(message.sender); });
    messages.on("camera_view_stop", [this](const RoomMessage &message) { m_approved.remove(message.sender); });
    connect(&connection, &RoomConnection::participantLeft, this, [this](const MediaParticipant &participant) {
        m_approved.remove(participant.identity);
        m_requests.remove(participant.identity);
    });
    // Some may have seen him leave. They watch again, and who no longer wants to says so.
    connect(&connection, &RoomConnection::reconnected, this, [this] { tell(m_approved.identities(), answer(true)); });
    connect(&camera, &OwnCamera::stopped, this, &CameraViewers::end);
}

void CameraViewers::receiveCameraViewRequest(const QString &identity)
{
    if (identity.isEmpty() || m_camera.state() == OwnCamera::Off)
        return;
    if (m_approved.contains(identity)) {
        tell({identity}, answer(true));
        return;
    }
    m_requests.add(identity);
    answerByMode(identity);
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
    const QStringList waiting = m_requests.identities();
    for (const QString &identity : waiting)
        answerByMode(identity);
    Q_EMIT changed();
}

Eventual<> CameraViewers::approveCameraViewRequest(const QString &identity)
{
    m_requests.remove(identity);
    m_approved.add(identity);
    return tell({identity}, answer(true));
}

Eventual<> CameraViewers::rejectCameraViewRequest(const QString &identity)
{
    m_requests.remove(identity);
    m_approved.remove(identity);
    return tell({identity}, answer(false));
}

Eventual<> CameraViewers::revokeCameraViewer(const QString &identity)
{
    if (m_connection.isConnected())
        m_approved.remove(identity);
    return tell({identity}, revocation);
}

void CameraViewers::end()
{
    tell(m_approved.takeAll(), asCameraIsOff(revocation));
    tell(m_requests.takeAll(), asCameraIsOff(answer(false)));
    m_mode = Manual;
    Q_EMIT changed();
}

Eventual<> CameraViewers::tell(const QStringList &identities, QJsonObject message)
{
    if (identities.isEmpty())
        return {}; // to nobody in particular would be to all
    message.insert("ts", m_clock.msSinceEpoch());
    return m_messages.send(message, identities);
}
