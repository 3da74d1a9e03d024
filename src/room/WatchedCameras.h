// The cameras that the user watches, and those whose owners he has asked.
//
// A camera only opens when the user has asked its owner; unrequested answers are ignored. The owner's permission lasts
// until he switches the camera off. When he reconnects or publishes the camera anew, he is asked again: after a break
// his program agrees by itself, but after a restart he has to decide anew.
#pragma once

#include "room/ParticipantNames.h"
#include "room/RoomConnection.h"
#include "room/RoomMessages.h"

#include <QAbstractListModel>
#include <QVideoFrame>

class WatchedCameras : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")

public:
    // `Place` is the camera's place on the screen, counted from 0; each new one gets the first free place. `IsShown`:
    // the owner has agreed, and his camera is on.
    enum Role { Identity = Qt::UserRole, Name, Place, IsShown };

    WatchedCameras(RoomNeeds &needs, const LocalUser &user, RoomConnection &connection, RoomMessages &messages,
                   const ParticipantNames &names);

    bool canViewCameraOf(const QString &identity) const;
    bool isShown(const QString &identity) const;

    // Await the result to learn whether the request was sent.
    Eventual<> requestCameraView(const QString &identity);
    Q_INVOKABLE void stopViewingCamera(const QString &identity);

    // While the window is hidden, no pictures are loaded. The owners aren't told.
    void setSuspended(bool suspended);
    // The same for one of them, when something hides it.
    void setSeen(const QString &identity, bool seen);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_cameras.size()); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override
    {
        return {{Identity, "identity"}, {Name, "name"}, {Place, "place"}, {IsShown, "isShown"}};
    }

Q_SIGNALS:
    void changed();
    void pictured(const QString &identity, const QVideoFrame &picture);

private:
    struct Camera {
        QString identity;
        QString track = {}; // the id of his camera's track while it is on
        int place = -1; // -1 until he agrees
        bool isAgreed = false; // false while he is being asked
        bool isSure = true; // false when he agreed before the connection broke and hasn't confirmed it since
        qint64 askedAt = 0; // when the latest request was sent, by the clock of the user
        bool isSeen = true;
        Clock::Duration lostAt = {}; // when the wait for its return began

        bool wasAgreed() const { return place >= 0; }
        bool isAsked() const { return isAgreed ? !isSure : !track.isEmpty(); } // and hasn't answered yet
    };

    int rowOf(const QString &identity) const;
    int freePlace() const;
    void applyApproval(const QString &owner);
    void applyRefusal(const QString &owner, qint64 askedAt, bool isCameraOff);
    void endAgreement(const QString &owner);
    void watch(const Camera &camera);
    void follow(const MediaParticipant &owner);
    void loseSight(const MediaParticipant &owner);
    void agree(int row);
    void disagree(int row); // stops watching for now; he may still agree
    void remove(int row);
    void update(int row);
    void expectReturn(int row); // keeps the entry for two minutes
    void onReconnected(bool isNewRoom);
    Task<> waitForAnswers();
    Task<> waitForReturn(QString identity);
    Eventual<> ask(Camera &camera);
    Eventual<> tell(QJsonObject message, const QString &owner);

    RoomNeeds &m_needs;
    const LocalUser &m_user;
    RoomConnection &m_connection;
    RoomMessages &m_messages;
    const ParticipantNames &m_names;
    QList<Camera> m_cameras;
    bool m_isSuspended = false;
    QStringList m_untold; // owners who couldn't be told while the connection was broken that the user no longer watches
    Scope m_answering;
    Scope m_returning;
};
