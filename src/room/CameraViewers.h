// Who may watch the user's camera. Nobody does without being asked for: a member requests it, and the user, or the mode
// that he has set, agrees or refuses. The media server gives the pictures to nobody else, so the list tells who sees them.
//
// All of it ends when the camera is switched off. Until then a connection that breaks, on either side, costs nobody his
// place: his program asks again, and says so. One that was started anew can't say that, and the user decides anew.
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
    struct Request {
        bool isAgain = false; // he was let in before, and his program knows it
        Clock::Duration time = {};
    };

    void receiveCameraViewRequest(const QString &identity, const Request &request);
    void answerByMode(const QString &identity);
    void answerAllByMode();
    void forget(const MediaParticipant &participant);
    void renew(const MediaParticipant &participant);
    Eventual<> tell(const QStringList &identities, QJsonObject message);
    void tellUntold();
    void onReconnected();
    void end();

    const Clock &m_clock;
    RoomConnection &m_connection;
    RoomMessages &m_messages;
    OwnCamera &m_camera;
    PeopleRows m_approved; // who is there, and watches
    PeopleRows m_requests;
    QHash<QString, Request> m_latest; // by the identity
    QSet<QString> m_letIn; // since the camera is on; some may be away
    QList<std::pair<QStringList, QJsonObject>> m_untold; // what has to be said after a break
    CameraRequestMode m_mode = Manual;
};
