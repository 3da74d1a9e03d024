// Decides who may watch the user's camera. Each viewer has to ask, and the user accepts or refuses him, by
// hand or by the mode that he has set. The media server sends the pictures to nobody else, so this list
// shows exactly who sees them. Members whom the user ignores can neither ask nor watch, and aren't told why.
//
// The list ends when the camera is switched off. Until then a viewer keeps his place when his connection, or the
// user's, breaks: his program asks again and says that he was accepted before. A program that was started anew can't
// say that, so the user decides again.
#pragma once

#include "room/CameraPeople.h"
#include "room/OwnCamera.h"
#include "room/RoomMessages.h"

class CameraViewers : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(CameraPeople *cameraViewersApproved READ cameraViewersApproved CONSTANT)
    Q_PROPERTY(
        CameraPeople *cameraViewRequests READ cameraViewRequests CONSTANT) // members who are waiting for an answer
    Q_PROPERTY(CameraRequestMode cameraRequestMode READ cameraRequestMode WRITE setCameraRequestMode NOTIFY changed)

public:
    enum CameraRequestMode { Manual, AutoAccept, AutoReject };
    Q_ENUM(CameraRequestMode)

    CameraViewers(const Clock &clock, const IgnoredUsers &ignored, const ParticipantNames &names,
                  RoomConnection &connection, RoomMessages &messages, OwnCamera &camera);

    CameraPeople *cameraViewersApproved() { return &m_approved; }
    CameraPeople *cameraViewRequests() { return &m_requests; }
    CameraRequestMode cameraRequestMode() const { return m_mode; }
    void setCameraRequestMode(CameraRequestMode mode); // also answers those who are waiting

    // Each function tells the other member. Await the result to learn whether the message was sent.
    Eventual<> approveCameraViewRequest(const QString &identity);
    Eventual<> rejectCameraViewRequest(const QString &identity);
    Eventual<> revokeCameraViewer(const QString &identity); // changes nothing when the message can't be sent

Q_SIGNALS:
    void changed();

private:
    struct Request {
        bool isAgain = false; // his program says that he was accepted before
        Clock::Duration time = {};
        qint64 sentAt = 0; // by the viewer's clock
    };

    void receiveCameraViewRequest(const QString &identity, Request request);
    void answerByMode(const QString &identity);
    void answerAllByMode();
    void dismissIgnored();
    void forget(const MediaParticipant &participant);
    void renew(const MediaParticipant &participant);
    QJsonObject refusal(const QString &identity) const;
    Eventual<> tell(const QStringList &identities, QJsonObject message);
    void tellUntold();
    void onReconnected();
    void end();

    const Clock &m_clock;
    const IgnoredUsers &m_ignored;
    RoomConnection &m_connection;
    RoomMessages &m_messages;
    OwnCamera &m_camera;
    CameraPeople m_approved; // accepted members who are in the room
    CameraPeople m_requests;
    QHash<QString, Request> m_latest; // by the member's identity
    QSet<QString> m_letIn; // everybody accepted since the camera was switched on, also those who are away
    // Messages that couldn't be sent while the connection was broken.
    QList<std::pair<QStringList, QJsonObject>> m_untold;
    CameraRequestMode m_mode = Manual;
};
