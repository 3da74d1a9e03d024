/*
 * Keeps a sorted list model with one row for each person shown, and changes single rows as events
 * come in. Events from the connection, the stage, the mutes, the roles and the profiles mostly end
 * in refresh(), which works out a person's place and view anew, moves his row and reports a
 * difference. The list must stay sorted by the stored places at any time, because rows are found
 * by binary search. Whoever changes a place must therefore move the row along with it, as move()
 * does.
 */
#include "Participants.h"

#include "base/ChatText.h"
#include "base/Identity.h"
#include "base/Json.h"

Participants::Participants(const Clock &clock, const ServiceAddresses &addresses, RoomConnection &connection,
                           const LocalUser &user, const ServiceRecords &records, const RoomRoles &roles,
                           const ParticipantNames &names, const Floor &floor, Mutes &mutes, RoomMessages &messages,
                           const AudioTransitions &transitions)
    : m_clock(clock), m_addresses(addresses), m_connection(connection), m_user(user), m_records(records),
      m_roles(roles), m_names(names), m_floor(floor), m_mutes(mutes), m_transitions(transitions)
{
    const auto refreshOne = [this](const MediaParticipant &participant) { refresh(participant.identity); };
    const auto refreshSelf = [this] { refresh(m_user.localIdentity()); };
    connect(&connection, &RoomConnection::connected, this, &Participants::rebuild);
    connect(&connection, &RoomConnection::participantJoined, this, &Participants::add);
    connect(&connection, &RoomConnection::participantLeft, this, &Participants::leave);
    connect(&connection, &RoomConnection::participantChanged, this, refreshOne);
    connect(&connection, &RoomConnection::tracksChanged, this, refreshOne);
    connect(&connection, &RoomConnection::activeSpeakersChanged, this, &Participants::refreshActiveSpeakers);
    connect(&connection, &RoomConnection::reconnected, this, refreshSelf);
    connect(&connection, &RoomConnection::roomAudioOffChanged, this, refreshSelf);
    connect(&user, &LocalUser::changed, this, refreshSelf);
    connect(&roles, &RoomRoles::roleChanged, this, &Participants::refresh);
    connect(&mutes, &Mutes::ownChanged, this, refreshSelf);
    connect(&mutes, &Mutes::changed, this, &Participants::refresh);
    connect(&transitions, &AudioTransitions::changed, this, [this](const QString &identity) {
        if (m_connection.find(identity))
            refresh(identity);
        else
            remove(identity); // he hasn't come back in time
    });
    connect(&floor, &Floor::changed, this, &Participants::refreshStage);
    connect(&floor, &Floor::broadcastMutedChanged, this, refreshSelf);
    // The profile is stored first, then the same message is handed to the mutes, whose own signal
    // refreshes the row again if needed.
    messages.on("floor/profile", [this, &mutes](const RoomMessage &message) {
        readProfile(message.content);
        mutes.applyRemoteMuteFlags(message.content.text("from"), message.content);
    });
}

void Participants::rebuild()
{
    beginResetModel();
    m_rows.clear();
    m_rowOf.clear();
    // These two lists must match what the new rows show, since refreshStage() and
    // refreshActiveSpeakers() later compare against them to find who has changed.
    m_onStage = m_floor.speakers() + m_floor.micQueue();
    m_activeSpeakers = m_connection.activeSpeakers();
    auto people = m_connection.others();
    // The user's own record may be null here, which is why the loop tests each pointer.
    people.prepend(m_connection.find(m_user.localIdentity()));
    for (const MediaParticipant *participant : std::as_const(people)) {
        if (participant && !isHiddenParticipant(participant->identity))
            m_rows.push_back(newRow(*participant));
    }
    std::sort(m_rows.begin(), m_rows.end(),
              [](const auto &one, const auto &other) { return one->place < other->place; });
    endResetModel();
}

std::unique_ptr<Participants::Row> Participants::newRow(const MediaParticipant &participant)
{
    // Without a time of arrival he counts as having come just now, and so stands behind those who
    // came earlier in his part of the list.
    const qint64 joinedAt =
        participant.joinedAt.isValid() ? participant.joinedAt.toMSecsSinceEpoch() : m_clock.msSinceEpoch();
    auto row = std::make_unique<Row>();
    row->place = placeOf(participant.identity, joinedAt);
    row->view = viewOf(participant);
    // The map points to the row itself, which stays where it is in memory while the vector shifts
    // its owning pointers. The caller must put the returned row into m_rows, or the map would
    // point to a deleted one.
    m_rowOf.insert(participant.identity, row.get());
    return row;
}

Participants::Place Participants::placeOf(const QString &identity, qint64 joinedAt) const
{
    // Places are compared from the first field on, and false comes before true. A speaker has
    // isOffStage false and stands in front. The second in the queue has true and 1, a listener
    // true and the largest number, so the queue comes before the listeners.
    const auto inQueue = m_floor.micQueue().indexOf(identity);
    return {.isOffStage = !m_floor.speakers().contains(identity),
            .inQueue = inQueue < 0 ? std::numeric_limits<qsizetype>::max() : inQueue,
            .isOther = identity != m_user.localIdentity(),
            .joinedAt = joinedAt,
            .identity = identity};
}

ParticipantView::StageMarker Participants::stageMarkerFor(const QString &identity) const
{
    if (m_floor.speakers().contains(identity))
        return ParticipantView::Speaker;
    return m_floor.micQueue().contains(identity) ? ParticipantView::InQueue : ParticipantView::NoMarker;
}

ParticipantView Participants::viewOf(const MediaParticipant &participant) const
{
    const QString &identity = participant.identity;
    const bool isHeard = participant.hasOpenSound();
    const ServiceRecord record = m_records.of(identity);
    const MuteStatus mutes = m_mutes.of(identity);
    ParticipantView view{.identity = identity,
                         .name = m_names.participantDisplayLabel(identity, participant.name),
                         .stageMarker = stageMarkerFor(identity),
                         .isLocal = identity == m_user.localIdentity(),
                         .role = m_roles.participantRole(identity),
                         .cameraOn = participant.hasOpen(MediaTrack::Camera),
                         .chatMuted = mutes.chat.isOn,
                         .micMuted = mutes.mic.isOn,
                         .cameraMuted = mutes.camera.isOn,
                         .privateMuted = mutes.privateChat.isOn};
    // The user's own row is filled from local state, because readProfile() stores no profile for
    // him.
    if (view.isLocal) {
        view.avatarUrl = m_user.ownAvatarUrl();
        view.status = m_user.localStatus();
        view.roomAudioOff = m_connection.roomAudioOff();
        view.broadcastMuted = m_floor.broadcastMuted();
        view.accountType = m_user.localAccountType();
        view.mood = m_user.localMood();
        view.nameBackground = m_user.localNameBackground();
        view.isReseller = m_user.localIsReseller() || record.isReseller;
    } else {
        const Profile profile = m_profiles.value(identity);
        view.avatarUrl = m_addresses.isAvatar(profile.avatarUrl) ? profile.avatarUrl : QString();
        view.status = profile.status;
        view.roomAudioOff = profile.roomAudioOff;
        view.broadcastMuted = profile.broadcastMuted;
        // What the member says about his account counts only while the service has no record of
        // him.
        view.accountType = record.exists ? record.accountType : profile.accountType;
        view.mood = sanitizeSingleLine(record.mood);
        view.nameBackground = record.nameBackground;
        view.isReseller = record.isReseller; // people pay him for points, so his own word isn't enough
    }
    view.isInAudioTransition = m_transitions.isInAudioTransition(identity);
    view.isActiveSpeaker = m_activeSpeakers.contains(identity);
    const bool isStuck = view.isLocal && m_floor.micState() == Floor::Stuck; // his row in the list tells it
    // For a speaker who has paused his microphone, micLive is false but micOpen stays true. For
    // the user's own stuck microphone it can be the other way round: he is shown as live while no
    // sound gets through.
    view.micLive = m_floor.speakers().contains(identity) && (isHeard || isStuck) && !view.broadcastMuted;
    // While the connection is broken, the user's own track may still look open although nobody can
    // hear him.
    const bool isCutOff = view.isLocal && !m_connection.isConnected();
    view.micOpen = (isHeard && !isCutOff) || view.broadcastMuted;
    return view;
}

// His row as it was before he went away, but with his present place on the stage.
ParticipantView Participants::awayView(ParticipantView view) const
{
    // Only the stage fields are worked out anew, as there is no participant record to read. A
    // speaker who is away stays live with a closed microphone, so the row shows that he isn't
    // heard.
    view.stageMarker = stageMarkerFor(view.identity);
    view.micLive = m_floor.speakers().contains(view.identity);
    view.micOpen = false;
    view.cameraOn = false;
    view.isActiveSpeaker = false;
    return view;
}

// What a member tells about himself. Where the service says something else, viewOf() uses that.
void Participants::readProfile(const JsonRecord &message)
{
    const QString identity = message.text("from");
    // Starts from the stored profile, because a message without a picture or without a status
    // leaves the old one in place. The switches below are taken from each message anew.
    Profile profile = m_profiles.value(identity);
    const bool isRegistered = message.truth("is_registered");
    if (const QString avatar = message.text("avatar"); !avatar.isEmpty())
        profile.avatarUrl = avatar;
    if (message.has("status"))
        profile.status = message.text("status"); // empty means that he is back
    profile.rejectsPrivate = message.truth("rejectPM");
    profile.roomAudioOff = message.truth("is_muted");
    profile.broadcastMuted = message.truth("is_broadcast_muted");
    profile.accountType = isRegistered ? message.text("RT") : QString();
    if (identity.isEmpty() || identity == m_user.localIdentity())
        return;
    // Must be stored before refresh(), since viewOf() reads it from there. If he has no row yet,
    // refresh() does nothing and the profile is used once his row is made.
    m_profiles.insert(identity, profile);
    refresh(identity);
}

void Participants::add(const MediaParticipant &participant)
{
    // People who were in the room before the user are added by rebuild().
    if (!m_connection.wasConnected() || isHiddenParticipant(participant.identity))
        return;
    if (m_rowOf.contains(participant.identity)) {
        refresh(participant.identity); // he was only away for a moment
        return;
    }
    auto row = newRow(participant);
    // The place is looked up before the row is in the list, which gives the index of the first row
    // that belongs behind him.
    const int place = rowFor(row->place);
    beginInsertRows({}, place, place);
    m_rows.insert(m_rows.begin() + place, std::move(row));
    endInsertRows();
}

void Participants::leave(const MediaParticipant &participant)
{
    // During an audio transition the row stays, and refresh() shows him as away. If he doesn't
    // return, the handler of AudioTransitions::changed removes the row.
    if (m_transitions.isInAudioTransition(participant.identity))
        refresh(participant.identity);
    else
        remove(participant.identity);
}

void Participants::remove(const QString &identity)
{
    Row *row = m_rowOf.take(identity);
    if (!row)
        return;
    // The index has to be found before erase(), which deletes the row and its place with it.
    const int place = rowFor(row->place);
    beginRemoveRows({}, place, place);
    m_rows.erase(m_rows.begin() + place);
    endRemoveRows();
}

void Participants::refresh(const QString &identity)
{
    Row *row = m_rowOf.value(identity);
    const MediaParticipant *participant = row ? m_connection.find(identity) : nullptr;
    // Somebody who is gone and not in a transition has no data to show, so his row is left as it
    // is until it is removed.
    if (!row || (!participant && !m_transitions.isInAudioTransition(identity)))
        return;
    // Moving comes first, so that the index reported below is the row's new one. The time of
    // arrival is carried over, so a short absence doesn't cost him his position among the others.
    move(*row, placeOf(identity, row->place.joinedAt));
    const ParticipantView view = participant ? viewOf(*participant) : awayView(row->view);
    if (row->view != view) {
        row->view = view;
        const QModelIndex changed = index(rowFor(row->place));
        Q_EMIT dataChanged(changed, changed);
    }
}

void Participants::refreshStage()
{
    const QStringList present = m_floor.speakers() + m_floor.micQueue();
    // With A, B and C in the queue and A leaving, A first goes behind the queue. Then B changes
    // from 1 to 0 and C from 2 to 1, and neither has to pass another row.
    const QStringList before = std::exchange(m_onStage, present);
    // First those who have left the stage are moved away. Then the others are inserted in their final order.
    for (const QString &identity : before) {
        if (!present.contains(identity))
            refresh(identity);
    }
    for (const QString &identity : present)
        refresh(identity);
}

void Participants::refreshActiveSpeakers()
{
    // The new list must be in place before the refreshes, as viewOf() reads it. People who are in
    // both lists or in neither are skipped, so only those who began or stopped speaking are
    // refreshed.
    const QStringList before = std::exchange(m_activeSpeakers, m_connection.activeSpeakers());
    for (const QString &identity : before + m_activeSpeakers) {
        if (before.contains(identity) != m_activeSpeakers.contains(identity))
            refresh(identity);
    }
}

void Participants::move(Row &row, const Place &place)
{
    const int from = rowFor(row.place);
    const int to = rowFor(place);
    // `to` is counted with the row still in the list, so both its own index and the next one mean
    // that it stays. Qt doesn't allow such a move to be announced, but the new place must still be
    // stored.
    if (to == from || to == from + 1) {
        row.place = place;
        return;
    }
    beginMoveRows({}, from, from, {}, to);
    const auto begin = m_rows.begin();
    // In A B C D, moving B behind C has from 1 and to 3, and the rotation gives A C B D. Moving C
    // to the front has from 2 and to 0, and gives C A B D.
    if (to > from)
        std::rotate(begin + from, begin + from + 1, begin + to);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
    // Set only after the rotation, as rowFor() needs sorted places, but before endMoveRows(),
    // whose listeners may already look up rows.
    row.place = place;
    endMoveRows();
}

int Participants::rowFor(const Place &place) const
{
    // Because the identity is part of the place, a stored place leads to exactly one row. Among
    // 500 rows this takes about nine comparisons.
    const auto found = std::lower_bound(m_rows.begin(), m_rows.end(), place,
                                        [](const auto &row, const Place &wanted) { return row->place < wanted; });
    return int(found - m_rows.begin());
}

const ParticipantView *Participants::find(const QString &identity) const
{
    const Row *row = m_rowOf.value(identity);
    return row ? &row->view : nullptr;
}

int Participants::rowCount(const QModelIndex &parent) const
{
    // The list is flat, so a row has no children.
    return parent.isValid() ? 0 : int(m_rows.size());
}

QVariant Participants::data(const QModelIndex &index, int role) const
{
    // The whole view is handed out as one value under one role. An index outside the list or
    // another role gives an empty QVariant.
    return role == Participant && checkIndex(index, CheckIndexOption::IndexIsValid)
               ? QVariant::fromValue(m_rows[index.row()]->view)
               : QVariant();
}

QHash<int, QByteArray> Participants::roleNames() const
{
    return {{Participant, "participant"}};
}
