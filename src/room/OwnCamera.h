// The user's own camera. It is on while the others can have its pictures.
//
// Whatever happens only changes one of these facts, and update() opens or closes it by all of them together, as the
// microphone on the stage:
//
//     m_isWanted    the user has switched it on; that ends when staff mute him, or when it fails
//     connection    it stands, and he may publish now. When either comes back, the camera does, too.
//     isOpen()      it is published, and gives pictures
//
// Once published it is only muted when it is switched off: the engine keeps some ten megabytes for each publication until
// the room is left.
#pragma once

#include "room/Mutes.h"
#include "room/Stopwatch.h"

#include <QVideoFrame>

class OwnCamera : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(State state READ state NOTIFY changed)
    Q_PROPERTY(bool isMirrored READ isMirrored NOTIFY changed)
    Q_PROPERTY(bool canFlip READ canFlip NOTIFY changed)

public:
    enum State { Off, Starting, On, Interrupted };
    Q_ENUM(State)

    OwnCamera(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user, const Mutes &mutes);

    State state() const;
    bool localCameraOn() const { return state() == On; }
    bool isMuted() const { return m_mutes.localCameraMuted(); } // by the staff
    qint64 cameraSeconds() const { return m_on.seconds(); }

    // He is told why, if it isn't possible. To switch off always is.
    Q_INVOKABLE void toggleCamera();
    void enableCamera();
    Q_INVOKABLE void stopCameraSharing();

    // From the front to the back and again, on machines that have both.
    Q_INVOKABLE void flipCameraFacing();
    bool canFlip() const;
    bool isMirrored() const { return m_camera.facing != MediaDevice::Back; } // to himself

Q_SIGNALS:
    void changed();
    void stopped(); // by whatever; who watches has to be told
    void pictured(const QVideoFrame &picture);

private:
    bool isAllowed() const;
    QString cameraDeniedText() const;
    bool mayPublish() const;
    bool isSending() const;
    bool isOpen() const { return isSending() && m_firstPicture.isSet(); }
    void update();
    Task<> open();
    Task<> tryToOpen();
    void fail(const QString &key);
    void choose();
    void onTracksChanged(const MediaParticipant &participant);
    void onPictured(const QVideoFrame &picture);
    void onFailed();
    void onSettingsChanged();

    RoomNeeds &m_needs;
    RoomConnection &m_connection;
    const LocalUser &m_user;
    const Mutes &m_mutes;

    bool m_isWanted = false;
    bool m_wasOn = false; // since he has switched it on
    MediaDevice m_camera; // the one in use
    PreferredDevice m_preferred;
    bool m_isFlipped = false;
    bool m_isFlipping = false; // until the other one gives pictures
    Eventual<> m_firstPicture; // since it sends
    Stopwatch m_on;
    Scope m_opening;
};
