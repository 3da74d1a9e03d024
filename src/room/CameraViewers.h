// Who may watch the user's camera. Nobody does without being asked for: a member requests it, and the user, or the mode
// that he has set, agrees or refuses. All of it ends when the camera is switched off.
#pragma once

#include "room/OwnCamera.h"
#include "room/PeopleRows.h"
#include "room/RoomMessages.h"

class CameraViewers : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(PeopleRows *cameraViewersApproved READ cameraViewersApproved CONSTANT)
    Q_PROPERTY(PeopleRows *cameraViewRequests READ cameraViewRequests CONSTANT) // who waits for an answer
    Q_PROPERTY(CameraRequestMode cameraRequestMode READ cameraRequestMode WRITE setCameraRequestMode NOTIFY changed)

public:
    enum CameraRequestMode { Manual, AutoAccept, AutoReject };
    Q_ENUM(CameraRequestMode)

    CameraViewers(const Clock &clock, const ParticipantNames &names, RoomConnection &connection, RoomMessages &messages,
                  OwnCamera &camera);

    PeopleRows *cameraViewersApproved() { return &m_approved; }
    PeopleRows *cameraViewRequests() { return &m_requests; }
    CameraRequestMode cameraRequestMode() const { return m_mode; }
    void setCameraRequestMode(CameraRequestMode mode); // also answers who waits

    // Each tells the other one. Await it to learn whether that went out.
    Eventual<> approveCameraViewRequest(const QString &identity);
    Eventual<> rejectCameraViewRequest(const QString &identity);
    Eventual<> revokeCameraViewer(const QString &identity); // nothing changes when it doesn't

Q_SIGNALS:
    void changed();

private:
    void receiveCameraViewRequest(const QString &identity);
    void answerByMode(const QString &identity);
    Eventual<> tell(const QStringList &identities, QJsonObject message);
    void end();

    const Clock &m_clock;
    RoomConnection &m_connection;
    RoomMessages &m_messages;
    OwnCamera &m_camera;
    PeopleRows m_approved;
    PeopleRows m_requests;
    CameraRequestMode m_mode = Manual;
};
