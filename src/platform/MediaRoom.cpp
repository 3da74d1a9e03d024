/*
 * Keeps the record of a media room: the user, the others, their tracks, the speakers and the
 * connection's state. Incoming events change the record first and emit signals afterwards, so that
 * slots can already ask for the new state. While reconnecting, arrivals and departures are held
 * back by a presence mark until becomeReconnected() settles them. Sound is always wanted, pictures
 * only from watched identities.
 */
#include "MediaRoom.h"

#include <QPointer>

#include <algorithm>

// Null when there is no such track. The pointer leads into the list of tracks, so don't keep it
// beyond the next change of that list.
const MediaTrack *MediaParticipant::track(MediaTrack::Source source) const
{
    const auto found = std::find_if(tracks.begin(), tracks.end(),
                                    [source](const MediaTrack &track) { return track.source == source; });
    return found == tracks.end() ? nullptr : &*found;
}

bool MediaParticipant::hasOpen(MediaTrack::Source source) const
{
    const MediaTrack *published = track(source);
    return published && !published->muted;
}

bool MediaParticipant::hasOpenSound() const
{
    return std::any_of(tracks.begin(), tracks.end(),
                       [](const MediaTrack &track) { return track.isSound && !track.muted; });
}

const MediaParticipant *MediaRoom::find(const QString &identity) const
{
    if (identity == m_self.identity)
        return &m_self;
    const auto other = m_others.find(identity);
    return other == m_others.end() ? nullptr : &other->second.participant;
}

// Leaves out those whom participantJoined hasn't announced yet, and sorts by place, as the map
// isn't ordered by arrival.
QList<const MediaParticipant *> MediaRoom::others() const
{
    std::vector<const Other *> inOrder;
    inOrder.reserve(m_others.size());
    for (const auto &[identity, other] : m_others) {
        if (other.presence != Other::Unannounced)
            inOrder.push_back(&other);
    }
    std::sort(inOrder.begin(), inOrder.end(), [](auto one, auto next) { return one->place < next->place; });

    QList<const MediaParticipant *> participants;
    participants.reserve(qsizetype(inOrder.size()));
    for (const Other *other : inOrder)
        participants.append(&other->participant);
    return participants;
}

// The wish is kept even for an identity that isn't here or has no camera yet, since
// subscribeAsWanted() consults it when a track appears.
void MediaRoom::watch(const QString &identity, bool wanted)
{
    if (wanted == m_watched.contains(identity))
        return;
    if (wanted)
        m_watched.insert(identity);
    else
        m_watched.remove(identity);

    const auto other = m_others.find(identity);
    if (other == m_others.end())
        return;
    const MediaTrack *camera = other->second.participant.track(MediaTrack::Camera);
    if (camera && m_state != Reconnecting)
        subscribe(identity, camera->sid, wanted);
}

void MediaRoom::refusePictures(const QString &identity)
{
    if (!m_watched.contains(identity))
        return; // already done: several of these pictures were on their way
    watch(identity, false);
    Q_EMIT picturesRefused(identity);
}

// While the connection is broken such a request would be lost. becomeReconnected() makes it later.
void MediaRoom::subscribeAsWanted(const QString &identity, const MediaTrack &track)
{
    const bool isWanted = track.isSound || m_watched.contains(identity);
    if (isWanted != track.arrives && m_state != Reconnecting)
        subscribe(identity, track.sid, isWanted);
}

void MediaRoom::setState(State state)
{
    if (m_state == state)
        return;
    m_state = state;
    Q_EMIT stateChanged();
}

void MediaRoom::becomeConnecting()
{
    setState(Connecting);
}

// Those already present get their places in the order of the list and no participantJoined;
// stateChanged tells of them, so it comes last.
void MediaRoom::becomeConnected(const MediaParticipant &self, const QList<MediaParticipant> &others)
{
    m_self = self;
    for (const MediaParticipant &participant : others)
        m_others.insert({participant.identity, {participant, ++m_lastPlace, Other::Present}});
    for (const MediaParticipant &participant : others) {
        for (const MediaTrack &track : participant.tracks)
            subscribeAsWanted(participant.identity, track);
    }
    setState(Connected);
}

void MediaRoom::becomeReconnecting()
{
    m_hasBegunAnew = false;
    setState(Reconnecting);
}

void MediaRoom::becomeReconnected()
{
    if (m_state != Reconnecting)
        return;
    const QPointer<MediaRoom> alive(this);
    // Set without setState(): subscribeAsWanted() and removeParticipant() hold back while
    // reconnecting, yet stateChanged has to wait until departures and arrivals are announced.
    m_state = Connected;
    // The names are collected first because removing participants, or a slot, may alter the map,
    // which would upset a loop over it.
    QStringList gone, come;
    for (const auto &[identity, other] : m_others) {
        for (const MediaTrack &track : other.participant.tracks)
            subscribeAsWanted(identity, track);
        if (other.presence != Other::Present)
            (other.presence == Other::Away ? gone : come).append(identity);
    }
    for (const QString &identity : gone) {
        if (alive)
            removeParticipant(identity);
    }
    for (const QString &identity : come) {
        if (!alive)
            return;
        // A slot may have caused his removal in the meantime, so he is looked up again.
        const auto newcomer = m_others.find(identity);
        if (newcomer == m_others.end())
            continue;
        newcomer->second.presence = Other::Present;
        Q_EMIT participantJoined(newcomer->second.participant);
    }
    if (alive && m_state == Connected)
        Q_EMIT stateChanged();
}

void MediaRoom::setKnown(bool known)
{
    if (std::exchange(m_isKnown, known) != known && known)
        Q_EMIT becameKnown();
}

// Without a reason only stateChanged is emitted. A slot may delete the room on that signal, which
// the pointer then notices.
void MediaRoom::becomeDisconnected(std::optional<End> reason)
{
    if (m_state == Disconnected)
        return;
    const QPointer<MediaRoom> alive(this);
    setState(Disconnected);
    if (alive && reason)
        Q_EMIT ended(*reason);
}

void MediaRoom::addParticipant(const MediaParticipant &participant)
{
    const bool isAnnounced = m_state != Reconnecting;
    // For a known identity the insert changes nothing, so he keeps his place. The counter moves on
    // only for a newcomer: with m_lastPlace at 4 he gets 5, and it becomes 5 below.
    const auto [entry, isNew] = m_others.insert(
        {participant.identity, {participant, m_lastPlace + 1, isAnnounced ? Other::Present : Other::Unannounced}});
    for (const MediaTrack &track : participant.tracks)
        subscribeAsWanted(participant.identity, track);
    if (!isNew) {
        if (entry->second.presence == Other::Away) {
            entry->second.presence = Other::Present;
            m_hasBegunAnew = true; // the server introduces everybody again only over a new connection
        }
        change(participant.identity, [&](MediaParticipant &present) { present = participant; });
        return;
    }
    ++m_lastPlace;
    if (isAnnounced)
        Q_EMIT participantJoined(entry->second.participant);
}

// While reconnecting, an announced participant is only marked as away, as he may be introduced
// again; if he isn't, becomeReconnected() removes him. One who came and went during the break
// vanishes without a signal.
void MediaRoom::removeParticipant(const QString &identity, bool hasHungUp)
{
    const auto entry = m_others.find(identity);
    if (entry == m_others.end())
        return;
    entry->second.participant.hasHungUp |= hasHungUp;
    if (m_state == Reconnecting && entry->second.presence != Other::Unannounced) {
        entry->second.presence = Other::Away;
        return;
    }
    // Taken out before the signal, so find() no longer knows him, while the extracted node keeps
    // his data alive for the slots.
    const auto leaving = m_others.extract(entry);
    m_speakers.removeAll(identity);
    if (leaving.mapped().presence != Other::Unannounced)
        Q_EMIT participantLeft(leaving.mapped().participant);
}

void MediaRoom::addTrack(const QString &identity, const MediaTrack &track)
{
    if (identity != m_self.identity)
        subscribeAsWanted(identity, track);
    change(identity, [&](MediaParticipant &participant) {
        // A track that comes again with the same sid replaces its old entry instead of being
        // listed twice.
        participant.tracks.removeIf([&](const MediaTrack &known) { return known.sid == track.sid; });
        participant.tracks.append(track);
    });
}

void MediaRoom::changeTrack(const QString &identity, const QString &sid, const std::function<void(MediaTrack &)> &edit)
{
    change(identity, [&](MediaParticipant &participant) {
        for (MediaTrack &track : participant.tracks) {
            if (track.sid == sid)
                edit(track);
        }
    });
}

void MediaRoom::removeTrack(const QString &identity, const QString &sid)
{
    change(identity, [&](MediaParticipant &participant) {
        participant.tracks.removeIf([&](const MediaTrack &track) { return track.sid == sid; });
    });
}

void MediaRoom::setSpeakers(const QStringList &identities)
{
    if (identities == m_speakers)
        return;
    m_speakers = identities;
    Q_EMIT speakersChanged();
}

// Runs the edit on a participant and emits one signal for each kind of difference it made. An
// unknown identity is ignored, and an unannounced one is edited silently.
void MediaRoom::change(const QString &identity, const std::function<void(MediaParticipant &)> &edit)
{
    MediaParticipant *participant = nullptr;
    bool isAnnounced = true;
    if (identity == m_self.identity) {
        participant = &m_self;
    } else if (const auto other = m_others.find(identity); other != m_others.end()) {
        participant = &other->second.participant;
        isAnnounced = other->second.presence != Other::Unannounced;
    }
    if (!participant)
        return;

    MediaParticipant before = *participant;
    edit(*participant);
    // Each exchange also copies the new value into the old record, so the last comparison sees
    // only the remaining fields: if just the sid goes from A to B, participantRenewed is emitted
    // but participantChanged isn't.
    const bool isRenewed = std::exchange(before.sid, participant->sid) != participant->sid;
    const bool tracksDiffer = std::exchange(before.tracks, participant->tracks) != participant->tracks;
    const bool othersDiffer = before != *participant;
    const QPointer<MediaRoom> alive(this);
    if (isRenewed && isAnnounced)
        Q_EMIT participantRenewed(*participant);
    if (tracksDiffer && isAnnounced && alive)
        Q_EMIT tracksChanged(*participant);
    if (othersDiffer && isAnnounced && alive)
        Q_EMIT participantChanged(*participant);
}
