// The user's own camera. It is on while the others can get its pictures.
//
// Like the microphone on the stage, events only change one of these facts, and update() then opens or closes
// the camera by all of them:
//
//     m_isWanted    the user has switched it on. Ends when staff mute his camera, or when it fails.
//     connection    it must stand, and the user must have the right to publish. When both are back, so is the camera.
//     isOpen()      it is published and gives pictures
//
// A camera that was published once is only muted when it is switched off, not unpublished: the media engine keeps some
// ten megabytes for each publication until the user leaves the room.
#pragma once

#include "room/Mutes.h"
#include "room/SeenSwitch.h"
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
    bool isMuted() const { return m_mutes.localCameraMuted(); } // staff have muted it
    qint64 cameraSeconds() const { return m_onTime.seconds(); }

    // Tells the user why it can't be switched on. Switching it off is always possible.
    Q_INVOKABLE void toggleCamera();
    void enableCamera();
    Q_INVOKABLE void stopCameraSharing();

    // Switches between front and back camera, on computers that have both.
    Q_INVOKABLE void flipCameraFacing();
    bool canFlip() const;
    // How the user sees himself; the others see the camera's picture unchanged.
    bool isMirrored() const { return m_camera.facing != MediaDevice::Back; }

Q_SIGNALS:
    void changed();
    void stopped(); // for any reason; the viewers must be told
    void pictured(const QVideoFrame &picture);

private:
    QString cameraDeniedText() const;
    QString brokenRule() const;
    bool mayPublish() const;
    bool isSending() const;
    bool isOpen() const { return isSending() && m_firstPicture.isSet(); }
    void update();
    void switchOff();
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
    SeenSwitch m_seen;
    bool m_wasOn = false; // the camera has given pictures since the user switched it on
    MediaDevice m_camera; // the camera in use
    PreferredDevice m_preferred;
    bool m_isFlipped = false;
    bool m_isFlipping = false; // until the other camera gives pictures
    Eventual<> m_firstPicture; // set with the first picture
    Stopwatch m_onTime;
    Scope m_opening;
};
