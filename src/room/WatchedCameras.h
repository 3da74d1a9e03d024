// The cameras of others that the user watches, and those whose owners he has asked.
//
// Only who was asked can open his camera here: an answer of anybody else counts for nothing. It holds until he switches
// the camera off. When he comes back with another connection, or publishes the camera anew, he is asked again: after a
// break he lets the user go on, and if it was his program that was started again, he decides anew.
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
    // `Place` counts from 0: the first that no other one has. `IsShown`: he lets the user watch, and his camera is on.
    enum Role { Identity = Qt::UserRole, Name, Place, IsShown };

    WatchedCameras(RoomNeeds &needs, const LocalUser &user, RoomConnection &connection, RoomMessages &messages,
                   const ParticipantNames &names);

    bool canViewCameraOf(const QString &identity) const;
    bool isShown(const QString &identity) const;

    // Await it to learn whether it went out.
    Eventual<> requestCameraView(const QString &identity);
    Q_INVOKABLE void stopViewingCamera(const QString &identity);

    // While the window is hidden no picture is fetched. The owners don't notice.
    void setSuspended(bool suspended);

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
        QString track = {};    // his camera while it is on, by its sid
        int place = -1;        // none until he agrees
        bool isAgreed = false; // else he was asked
        bool isSure = true;    // else he agreed before the connection broke, and hasn't answered since

        bool wasAgreed() const { return place >= 0; }
    };

    int rowOf(const QString &identity) const;
    int freePlace() const;
    void applyCameraViewResponse(const QString &owner, bool approved);
    void watch(const Camera &camera);
    void follow(const MediaParticipant &owner);
    void loseSight(const MediaParticipant &owner);
    void agree(int row);
    void disagree(int row); // for now: he may still answer
    void remove(int row);
    void update(int row);
    void expectReturn(int row); // for two minutes
    void onReconnected(bool isNewRoom);
    Task<> waitForAnswers();
    Task<> waitForReturn(QString identity);
    Eventual<> ask(const Camera &camera);
    Eventual<> tell(QJsonObject message, const QString &owner);

    RoomNeeds &m_needs;
    const LocalUser &m_user;
    RoomConnection &m_connection;
    RoomMessages &m_messages;
    const ParticipantNames &m_names;
    QList<Camera> m_cameras;
    bool m_isSuspended = false;
    QStringList m_untold; // owners whose cameras he closed while the connection was broken
    Scope m_answering;
    Scope m_returning;
};
