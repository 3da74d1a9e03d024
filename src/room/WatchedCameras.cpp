#include "WatchedCameras.h"

using namespace std::chrono_literals;

WatchedCameras::WatchedCameras(RoomNeeds &needs, const LocalUser &user, RoomConnection &connection,
                               RoomMessages &messages, const ParticipantNames &names)
    : m_needs(needs), m_user(user), m_connection(connection), m_messages(messages), m_names(names)
{
    messages.on("camera_view_response", [this](const RoomMessage &message) {
        applyCameraViewResponse(message.sender, message.content.truth("approved"));
    });
    messages.on("camera_view_revoke", [this](const RoomMessage &message) {
        if (const int row = rowOf(message.sender); row >= 0)
            remove(row);
    });
    connect(&connection, &RoomConnection::participantLeft, this, [this](const MediaParticipant &owner) {
        const int row = rowOf(owner.identity);
        if (row < 0)
            return;
        if (!m_cameras[row].isAgreed)
            return remove(row);
        disagree(row);
        m_returning.run(waitForReturn(owner.identity));
    });
    connect(&connection, &RoomConnection::tracksChanged, this, [this](const MediaParticipant &owner) {
        if (const int row = rowOf(owner.identity); row >= 0)
            update(row);
    });
    connect(&connection, &RoomConnection::reconnected, this, &WatchedCameras::onReconnected);
    connect(&connection, &RoomConnection::pictureArrived, this, [this](const QString &owner, const QVideoFrame &picture) {
        if (canViewCameraOf(owner))
            Q_EMIT pictured(owner, picture);
    });
    connect(&connection, &RoomConnection::picturesRefused, this, [this](const QString &owner) {
        stopViewingCamera(owner);
        m_needs.refuse("participants.video.camera_unavailable");
    });
}

int WatchedCameras::rowOf(const QString &identity) const
{
    const auto found = std::ranges::find(m_cameras, identity, &Camera::identity);
    return found == m_cameras.end() ? -1 : int(found - m_cameras.begin());
}

bool WatchedCameras::canViewCameraOf(const QString &identity) const
{
    const int row = rowOf(identity);
    return row >= 0 && m_cameras[row].isAgreed;
}

bool WatchedCameras::isShown(const QString &identity) const
{
    const MediaParticipant *owner = m_connection.find(identity);
    return canViewCameraOf(identity) && owner && owner->hasOpen(MediaTrack::Camera);
}

QVariant WatchedCameras::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const Camera &camera = m_cameras[index.row()];
    switch (role) {
    case Identity:
        return camera.identity;
    case Name:
        return m_names.displayNameForIdentity(camera.identity);
    case Place:
        return camera.place;
    case IsShown:
        return isShown(camera.identity);
    default:
        return {};
    }
}

// What the user does

Eventual<> WatchedCameras::requestCameraView(const QString &identity)
{
    if (rowOf(identity) < 0) {
        beginInsertRows({}, rowCount(), rowCount());
        m_cameras.append({.identity = identity});
        endInsertRows();
    }
    return tell("camera_view_request", identity);
}

void WatchedCameras::stopViewingCamera(const QString &identity)
{
    if (const int row = rowOf(identity); row >= 0)
        remove(row);
    if (m_connection.isConnected())
        tell("camera_view_stop", identity);
    else
        m_untold << identity;
}

void WatchedCameras::setSuspended(bool suspended)
{
    m_isSuspended = suspended;
    for (const Camera &camera : std::as_const(m_cameras))
        watch(camera);
}

void WatchedCameras::watch(const Camera &camera)
{
    if (MediaRoom *media = m_connection.media())
        media->watch(camera.identity, camera.isAgreed && !m_isSuspended);
}

// What the owners say

void WatchedCameras::applyCameraViewResponse(const QString &owner, bool approved)
{
    const int row = rowOf(owner);
    if (row < 0) {
        // He was asked before, and doesn't know that the user no longer watches; or he wants to be seen.
        if (approved)
            tell("camera_view_stop", owner);
    } else if (approved) {
        agree(row);
    } else {
        remove(row);
        m_needs.refuse("error.camera_request_rejected", {{"name", m_names.displayNameForIdentity(owner)}});
    }
}

void WatchedCameras::agree(int row)
{
    Camera &camera = m_cameras[row];
    camera.isAgreed = camera.isSure = true;
    if (camera.place < 0)
        camera.place = freePlace();
    watch(camera);
    update(row);
}

void WatchedCameras::disagree(int row)
{
    m_cameras[row].isAgreed = false;
    watch(m_cameras[row]);
    update(row);
}

void WatchedCameras::remove(int row)
{
    disagree(row);
    beginRemoveRows({}, row, row);
    m_cameras.removeAt(row);
    endRemoveRows();
    Q_EMIT changed();
}

void WatchedCameras::update(int row)
{
    Q_EMIT dataChanged(index(row), index(row));
    Q_EMIT changed();
}

int WatchedCameras::freePlace() const
{
    int place = 0;
    while (std::ranges::find(m_cameras, place, &Camera::place) != m_cameras.end())
        ++place;
    return place;
}

// After a broken connection

// In another media room nothing is watched yet, and nothing will be before the owner has agreed. In the same one he
// probably still knows, so the picture goes on while he is asked.
void WatchedCameras::onReconnected(bool isNewRoom)
{
    for (int row = 0; row < rowCount(); ++row) {
        Camera &camera = m_cameras[row];
        camera.isSure = false;
        if (isNewRoom)
            disagree(row);
        tell("camera_view_request", camera.identity);
    }
    for (const QString &owner : std::exchange(m_untold, {}))
        tell("camera_view_stop", owner);
    m_answering.restart(waitForAnswers());
}

Task<> WatchedCameras::waitForAnswers()
{
    co_await m_needs.clock.sleep(5s);
    for (int row = 0; row < rowCount(); ++row) {
        if (m_cameras[row].isAgreed && !m_cameras[row].isSure)
            disagree(row);
    }
}

// An owner whose connection begins anew is gone for a moment, and tells then who may watch.
Task<> WatchedCameras::waitForReturn(QString identity)
{
    co_await m_needs.clock.sleep(2min);
    if (const int row = rowOf(identity); row >= 0 && !m_connection.find(identity))
        remove(row);
}

Eventual<> WatchedCameras::tell(const QString &type, const QString &owner)
{
    QJsonObject message{{"type", type}, {"ts", m_needs.clock.msSinceEpoch()}};
    if (type == "camera_view_request")
        message.insert("requesterName", m_user.displayName());
    return m_messages.send(message, {owner});
}
