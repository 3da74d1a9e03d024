// What users do with cameras, except for the windows. Through the doors
//     "camera"         the user's own: on and off; a long press changes between front and back camera
//     "member_camera"  identity, name: watches a member, or asks him for permission
#pragma once

#include "room/RoomController.h"

class CameraDialogs : public QObject, public AppWide<CameraDialogs>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool isShown READ isShown NOTIFY isShownChanged) // the dialog shows the picture

public:
    CameraDialogs(const Ui &ui, RoomController &room);

    Q_INVOKABLE void showRequests() { show("CameraRequestsSheet"); }
    Q_INVOKABLE void showViewers() { show("CameraViewersSheet"); }

    // Lets somebody watch. The user is told when the answer was sent.
    Q_INVOKABLE void approve(const QString &identity);
    Q_INVOKABLE void deny(const QString &identity);
    Q_INVOKABLE void removeViewer(const QString &identity);

    bool isShown() const { return m_room.watchedCameras()->isShown(m_identity); }

Q_SIGNALS:
    void isShownChanged();

private:
    void offerDoors();
    void show(const QString &sheet);
    Task<> showParticipantCameraDialog(QString identity, QString name);
    void requestCameraViewWithNotice(const QString &identity);
    void tellWhenSent(const Eventual<> &sent, const QString &key, const QString &identity, Notices::Kind kind);
    Task<> waitAndTell(Eventual<> sent, QString text, Notices::Kind kind);

    const Ui m_ui;
    RoomController &m_room;
    QString m_identity; // of the camera's owner
};
