#include "OwnCamera.h"

using namespace std::chrono_literals;

OwnCamera::OwnCamera(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user, const Mutes &mutes)
    : m_needs(needs), m_connection(connection), m_user(user), m_mutes(mutes), m_seen(needs.clock),
      m_preferred(needs.settings.preferredCamera()), m_onTime(needs.clock)
{
    connect(this, &OwnCamera::changed, this, [this] { m_seen.follow(m_isWanted); });
    connect(&connection, &RoomConnection::reconnected, this, [this] {
        m_opening.end(); // it waits for an answer over the old connection, which may never arrive
        update();
    });
    connect(&connection, &RoomConnection::slept, this, [this] {
        if (m_isWanted)
            fail("error.camera_slept");
    });
    // Staff have changed who may show a camera, or his role.
    connect(&user, &LocalUser::changed, this, [this] {
        if (const QString rule = brokenRule(); m_isWanted && !rule.isEmpty())
            fail(rule);
    });
    // The user may have got back the right to publish.
    connect(&connection, &RoomConnection::participantChanged, this, &OwnCamera::update);
    connect(&connection, &RoomConnection::tracksChanged, this, &OwnCamera::onTracksChanged);
    connect(&mutes, &Mutes::ownChanged, this, [this] {
        update();
        Q_EMIT changed();
        m_seen.markNoticed(); // a muted camera doesn't open by a click
    });
    connect(&needs.devices, &MediaDevices::cameraPictured, this, &OwnCamera::onPictured);
    connect(&needs.devices, &MediaDevices::cameraFailed, this, &OwnCamera::onFailed);
    // A second camera may have been plugged in.
    connect(&needs.devices, &MediaDevices::changed, this, &OwnCamera::changed);
    connect(&needs.settings, &UserSettings::changed, this, &OwnCamera::onSettingsChanged);
}

OwnCamera::State OwnCamera::state() const
{
    if (!m_isWanted)
        return Off;
    return isOpen() ? On : m_wasOn ? Interrupted : Starting;
}

bool OwnCamera::isSending() const
{
    return m_connection.media() && m_connection.media()->self().hasOpen(MediaTrack::Camera);
}

bool OwnCamera::mayPublish() const
{
    return m_connection.media() && m_connection.media()->self().mayPublish;
}

// The user's actions

void OwnCamera::toggleCamera()
{
    if (m_seen.isOn())
        stopCameraSharing(); // this does nothing when it has just gone off by itself
    else
        enableCamera();
}

void OwnCamera::enableCamera()
{
    if (m_isWanted)
        return;
    if (isMuted())
        m_needs.refuse("chat.more_option.camera_muted", {}, Notices::Failure);
    else if (!m_connection.isConnected())
        m_needs.refuse("error.room_not_connected");
    else if (const QString denied = cameraDeniedText(); !denied.isEmpty())
        m_needs.refuse(denied);
    else if (m_needs.devices.list(MediaDevice::VideoInput).isEmpty())
        m_needs.refuse("error.no_camera");
    else {
        m_isWanted = true;
        update();
        Q_EMIT changed();
    }
}

// Empty when he may switch it on.
QString OwnCamera::cameraDeniedText() const
{
    return mayPublish() ? brokenRule() : "error.camera_no_permission";
}

// The room's rule that forbids it; empty when none does.
QString OwnCamera::brokenRule() const
{
    switch (m_user.cameraMode()) {
    case CamerasForAll:
        return {};
    case CamerasForMembers:
        return m_user.localRole() >= roles::member ? "" : "error.camera_members_only";
    case CamerasForStaff:
        return m_user.localRole() >= roles::admin ? "" : "error.camera_admins_only";
    default:
        return m_user.canPublishVideo() ? "" : "error.camera_no_permission";
    }
}

void OwnCamera::stopCameraSharing()
{
    if (!m_isWanted)
        return;
    switchOff();
    m_seen.markNoticed();
}

void OwnCamera::switchOff()
{
    if (!m_isWanted)
        return;
    m_isWanted = m_wasOn = m_isFlipped = m_isFlipping = false;
    m_opening.end();
    m_onTime.stop();
    MediaRoom *media = m_connection.media();
    if (media && media->self().track(MediaTrack::Camera))
        media->setMuted(MediaTrack::Camera, true);
    else if (media)
        media->unpublish(MediaTrack::Camera); // cancels a publication that is still running
    Q_EMIT stopped();
    Q_EMIT changed();
}

void OwnCamera::fail(const QString &key)
{
    switchOff();
    m_needs.refuse(key);
}

// The camera

void OwnCamera::update()
{
    if (isMuted())
        switchOff();
    if (!mayPublish())
        m_opening.end(); // the media server doesn't answer without this right
    else if (m_isWanted && !isOpen() && m_connection.isConnected() && !m_opening.isRunning())
        m_opening.run(open());
}

Task<> OwnCamera::open()
{
    if (!isSending())
        m_firstPicture = {};
    const QString before = m_camera.label;
    choose();
    const bool isByItself = m_wasOn; // the connection or his right is back
    if (isByItself && m_camera.label != before) {
        fail("error.camera_gone"); // another one might show what he doesn't want to show
        co_return;
    }
    co_await within(m_needs.clock, 10s, tryToOpen());
    if (!m_connection.isConnected() || !mayPublish())
        co_return; // update() opens it when both are back
    if (!isOpen()) {
        fail("error.camera_enable_failed_retry");
        co_return;
    }
    m_wasOn = true;
    m_onTime.start();
    Q_EMIT changed();
}

Task<> OwnCamera::tryToOpen()
{
    try {
        co_await m_connection.media()->publish(MediaTrack::Camera);
        m_connection.media()->setMuted(MediaTrack::Camera, false);
        co_await m_firstPicture;
    } catch (const FailureError &) {
        // The caller checks whether the camera is open.
    }
}

void OwnCamera::onTracksChanged(const MediaParticipant &participant)
{
    if (participant.identity != m_user.localIdentity())
        return;
    const MediaTrack *track = participant.track(MediaTrack::Camera);
    if (track && track->muted) {
        switchOff(); // the media server has closed it
    } else if (!track) {
        m_onTime.stop();
        update();
    }
    Q_EMIT changed();
}

void OwnCamera::onPictured(const QVideoFrame &picture)
{
    if (!m_isWanted)
        return;
    m_isFlipping = false;
    Q_EMIT pictured(picture);
    m_firstPicture.set();
}

void OwnCamera::onFailed()
{
    if (!m_isWanted)
        return;
    if (std::exchange(m_isFlipping, false)) {
        m_isFlipped = !m_isFlipped;
        choose();
        m_needs.refuse("error.camera_switch_failed");
        return;
    }
    const QList<MediaDevice> present = m_needs.devices.list(MediaDevice::VideoInput);
    fail(present.contains(m_camera) ? "error.camera_enable_failed_permissions" : "error.camera_gone");
}

// Choosing a camera

static MediaDevice::Facing opposite(MediaDevice::Facing facing)
{
    return facing == MediaDevice::Back ? MediaDevice::Front : MediaDevice::Back;
}

static std::optional<MediaDevice> facing(const QList<MediaDevice> &cameras, MediaDevice::Facing facing)
{
    const auto found = std::ranges::find(cameras, facing, &MediaDevice::facing);
    return found == cameras.end() ? std::nullopt : std::optional(*found);
}

bool OwnCamera::canFlip() const
{
    const QList<MediaDevice> cameras = m_needs.devices.list(MediaDevice::VideoInput);
    return facing(cameras, MediaDevice::Front) && facing(cameras, MediaDevice::Back);
}

void OwnCamera::flipCameraFacing()
{
    if (!localCameraOn() || !canFlip())
        return;
    m_isFlipped = !m_isFlipped;
    m_isFlipping = true;
    choose();
}

// Takes the camera that the user prefers if it is plugged in, else the system's default.
void OwnCamera::choose()
{
    const QList<MediaDevice> cameras = m_needs.devices.list(MediaDevice::VideoInput);
    const auto preferred = findByIdOrName(cameras, m_preferred.id, m_preferred.label);
    m_camera = preferred.value_or(cameras.value(0));
    if (m_isFlipped)
        m_camera = facing(cameras, opposite(m_camera.facing)).value_or(m_camera);
    m_needs.devices.selectCamera(m_camera.id);
    if (preferred) // stores its id anew, as the system may have changed it
        m_needs.settings.setPreferredCamera(preferred->id, preferred->label);
    Q_EMIT changed();
}

void OwnCamera::onSettingsChanged()
{
    const PreferredDevice preferred = m_needs.settings.preferredCamera();
    if (std::exchange(m_preferred, preferred) == preferred || !m_isWanted)
        return;
    m_isFlipped = false;
    choose();
}
