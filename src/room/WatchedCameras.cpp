#include "WatchedCameras.h"

using namespace std::chrono_literals;

static const QJsonObject stop{{"type", "camera_view_stop"}};

static QString openCamera(const MediaParticipant *owner)
{
    return owner && owner->hasOpen(MediaTrack::Camera) ? owner->track(MediaTrack::Camera)->sid : QString();
}

WatchedCameras::WatchedCameras(RoomNeeds &needs, const LocalUser &user, RoomConnection &connection,
                               RoomMessages &messages, const ParticipantNames &names)
    : m_needs(needs), m_user(user), m_connection(connection), m_messages(messages), m_names(names)
{
    messages.on("camera_view_response", [this](const RoomMessage &message) {
        if (message.content.truth("approved"))
            applyApproval(message.sender);
        else
            applyRefusal(message.sender, message.content.integer("request_ts"),
                         message.content.text("reason") == "camera_disabled");
    });
    messages.on("camera_view_revoke", [this](const RoomMessage &message) { endAgreement(message.sender); });
    connect(&connection, &RoomConnection::participantLeft, this, &WatchedCameras::loseSight);
    connect(&connection, &RoomConnection::participantRenewed, this, [this](const MediaParticipant &owner) {
        loseSight(owner);
        follow(owner);
    });
    connect(&connection, &RoomConnection::participantJoined, this, &WatchedCameras::follow);
    connect(&connection, &RoomConnection::tracksChanged, this, &WatchedCameras::follow);
    connect(&connection, &RoomConnection::reconnected, this, &WatchedCameras::onReconnected);
    connect(&connection, &RoomConnection::pictureArrived, this,
            [this](const QString &owner, const QVideoFrame &picture) {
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

// The user's actions

Eventual<> WatchedCameras::requestCameraView(const QString &identity)
{
    if (rowOf(identity) < 0) {
        beginInsertRows({}, rowCount(), rowCount());
        m_cameras.append({.identity = identity, .track = openCamera(m_connection.find(identity))});
        endInsertRows();
    }
    return ask(m_cameras[rowOf(identity)]);
}

void WatchedCameras::stopViewingCamera(const QString &identity)
{
    if (const int row = rowOf(identity); row >= 0)
        remove(row);
    if (m_connection.isConnected())
        tell(stop, identity);
    else
        m_untold << identity;
}

void WatchedCameras::setSuspended(bool suspended)
{
    m_isSuspended = suspended;
    for (const Camera &camera : std::as_const(m_cameras))
        watch(camera);
}

void WatchedCameras::setSeen(const QString &identity, bool seen)
{
    const int row = rowOf(identity);
    if (row < 0 || std::exchange(m_cameras[row].isSeen, seen) == seen)
        return;
    watch(m_cameras[row]);
}

void WatchedCameras::watch(const Camera &camera)
{
    if (MediaRoom *media = m_connection.media())
        media->watch(camera.identity, camera.isAgreed && camera.isSeen && !m_isSuspended);
}

// The owners' answers

void WatchedCameras::applyApproval(const QString &owner)
{
    if (const int row = rowOf(owner); row >= 0)
        agree(row);
    else
        // The user no longer watches this camera, or has never asked. He tells the owner so, who would otherwise count
        // him as a viewer.
        tell(stop, owner);
}

// `askedAt` tells which request is refused; it is 0 when the owner has an older program. Of an earlier request the
// refusal comes late, and the latest one will still be answered.
void WatchedCameras::applyRefusal(const QString &owner, qint64 askedAt, bool isCameraOff)
{
    const int row = rowOf(owner);
    if (row < 0 || (askedAt != 0 && askedAt != m_cameras[row].askedAt))
        return;
    remove(row);
    m_needs.refuse(isCameraOff ? "error.camera_is_off" : "error.camera_request_rejected",
                   {{"name", m_names.displayNameForIdentity(owner)}});
}

// A late message may concern an earlier permission, while the owner is being asked again. Then the new question
// remains: the owner has it in his list, and will answer it.
void WatchedCameras::endAgreement(const QString &owner)
{
    const int row = rowOf(owner);
    if (row < 0 || !m_cameras[row].wasAgreed())
        return;
    if (!m_cameras[row].isAsked())
        return remove(row);
    m_cameras[row].place = -1;
    disagree(row);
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

// Changes of the cameras

void WatchedCameras::follow(const MediaParticipant &owner)
{
    const int row = rowOf(owner.identity);
    if (row < 0)
        return;
    Camera &camera = m_cameras[row];
    const QString before = std::exchange(camera.track, openCamera(&owner));
    const bool isOff = camera.track.isEmpty() && owner.track(MediaTrack::Camera);
    // Switching the camera off ends the permission. But an owner may agree while his camera is still starting.
    if (isOff && camera.wasAgreed() && (!before.isEmpty() || !camera.isAgreed))
        return remove(row);
    if (!before.isEmpty() && camera.track != before)
        expectReturn(row); // he has agreed to the old camera only, so he is asked again
    if (!camera.track.isEmpty() && camera.track != before && !camera.isAgreed)
        ask(camera);
    update(row);
}

void WatchedCameras::loseSight(const MediaParticipant &owner)
{
    const int row = rowOf(owner.identity);
    if (row < 0)
        return;
    m_cameras[row].track.clear();
    expectReturn(row);
}

void WatchedCameras::expectReturn(int row)
{
    disagree(row);
    m_returning.run(waitForReturn(m_cameras[row].identity));
}

Task<> WatchedCameras::waitForReturn(QString identity)
{
    const Clock::Duration lostAt = m_needs.clock.elapsed();
    if (const int row = rowOf(identity); row >= 0)
        m_cameras[row].lostAt = lostAt;
    do
        co_await m_needs.clock.sleep(2min);
    while (!m_connection.isConnected()); // then he can't see who is back
    const int row = rowOf(identity);
    const bool isStillLost = row >= 0 && m_cameras[row].track.isEmpty() && m_cameras[row].lostAt == lostAt;
    if (isStillLost) // and not once more, or asked for anew
        remove(row);
}

// In another media room nothing is watched yet, and the owner has to agree again first. In the same media room he
// probably remembers the user, so the pictures go on while he is asked.
void WatchedCameras::onReconnected(bool isNewRoom)
{
    // These go first: the user may have asked for the same camera again meanwhile.
    for (const QString &owner : std::exchange(m_untold, {}))
        tell(stop, owner);
    for (int row = 0; row < rowCount(); ++row) {
        Camera &camera = m_cameras[row];
        camera.isSure = false;
        if (isNewRoom)
            disagree(row);
        ask(camera);
    }
    m_answering.restart(waitForAnswers());
}

Task<> WatchedCameras::waitForAnswers()
{
    co_await m_needs.clock.sleep(5s);
    for (int row = 0; row < rowCount(); ++row) {
        if (m_cameras[row].isAgreed && !m_cameras[row].isSure)
            disagree(row);
        if (m_cameras[row].wasAgreed() && !m_cameras[row].isAgreed)
            ask(m_cameras[row]); // asks again, as the first messages over a new connection can get lost
    }
}

Eventual<> WatchedCameras::ask(Camera &camera)
{
    camera.askedAt = m_needs.clock.msSinceEpoch();
    QJsonObject request{
        {"type", "camera_view_request"}, {"requesterName", m_user.displayName()}, {"ts", camera.askedAt}};
    if (camera.wasAgreed())
        request.insert("again", true);
    return m_messages.send(request, {camera.identity});
}

Eventual<> WatchedCameras::tell(QJsonObject message, const QString &owner)
{
    message.insert("ts", m_needs.clock.msSinceEpoch());
    return m_messages.send(message, {owner});
}
