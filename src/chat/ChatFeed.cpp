/*
 * Keeps the ids of the messages that one chat shows and serves them as rows of a list model, while
 * the messages themselves are read from the log. The ids run from the oldest to the newest and the
 * rows the other way, so a place becomes a row by size - 1 - place. Signals of the log insert,
 * refresh or remove single rows, and a comparison of the whole list with the log covers larger
 * changes. Data of senders is held apart from the rows, by identity.
 */
#include "ChatFeed.h"

// shownIds() reads m_log, m_ignored and m_peer, so these must stay declared before m_ids in the
// class.
ChatFeed::ChatFeed(ChatLog &log, const Participants &participants, const ParticipantNames &names,
                   const IgnoredUsers &ignored)
    : m_log(log), m_participants(participants), m_names(names), m_ignored(ignored), m_ids(shownIds())
{
    connect(&log, &ChatLog::appended, this, &ChatFeed::take);
    connect(&log, &ChatLog::changed, this, &ChatFeed::refresh);
    connect(&log, &ChatLog::removed, this, &ChatFeed::drop);
    connect(&log, &ChatLog::thinnedOut, this, &ChatFeed::sift);
    connect(&ignored, &IgnoredUsers::changed, this, &ChatFeed::sift);
    // Removed rows of people aren't followed, so m_senders keeps the data of those who have left.
    connect(&participants, &Participants::dataChanged, this,
            [this](const QModelIndex &first, const QModelIndex &last) { refreshSenders(first.row(), last.row()); });
    connect(&participants, &Participants::rowsInserted, this,
            [this](const QModelIndex &, int first, int last) { refreshSenders(first, last); });
    // With nobody there the range is 0 to -1, and refreshSenders does nothing.
    connect(&participants, &Participants::modelReset, this,
            [this] { refreshSenders(0, m_participants.rowCount() - 1); });
}

void ChatFeed::show(const QString &peer)
{
    if (peer == m_peer)
        return;
    beginResetModel();
    m_peer = peer;
    // Needs the new m_peer, which shows() compares with.
    m_ids = shownIds();
    endResetModel();
    setAtEnd(true);
    Q_EMIT countChanged();
}

bool ChatFeed::shows(const ChatMessage &message) const
{
    if (!message.isLocal && m_ignored.isUserIgnored(message.senderIdentity))
        return false;
    return m_peer.isEmpty() ? !message.isPrivate : message.isPrivate && message.peer() == m_peer;
}

QList<qint64> ChatFeed::shownIds() const
{
    QList<qint64> ids;
    for (const ChatMessage &message : m_log.chatMessages()) {
        if (shows(message))
            ids << message.id;
    }
    return ids;
}

void ChatFeed::take(const ChatMessage &message)
{
    // Comes before the check, so that the sender is known when a message hidden now is shown
    // later.
    remember(message.senderIdentity);
    if (!shows(message))
        return;
    // Nearly always a new message is the last one. Only otherwise is its place searched for.
    const bool isLast = m_log.chatMessages().last().id == message.id;
    // If the ids are 4, 7, 9 and the log has put 8 before 9, the place is 2 and the row 3 - 2 = 1,
    // between 9 and 7. A last message gets row 0.
    const qsizetype place = isLast ? m_ids.size() : shownIds().indexOf(message.id);
    const int row = int(m_ids.size() - place);
    beginInsertRows({}, row, row);
    m_ids.insert(place, message.id);
    endInsertRows();
    Q_EMIT countChanged();
    if (!m_isAtEnd)
        setNewMessageCount(m_newMessageCount + 1);
}

void ChatFeed::refresh(const ChatMessage &message)
{
    // A message that isn't shown gives -1 and is passed over.
    if (const qsizetype place = m_ids.lastIndexOf(message.id); place >= 0) {
        const QModelIndex row = index(int(m_ids.size() - 1 - place));
        Q_EMIT dataChanged(row, row, {Message});
    }
}

void ChatFeed::drop(const ChatMessage &message)
{
    const qsizetype place = m_ids.lastIndexOf(message.id);
    if (place < 0)
        return;
    const int row = int(m_ids.size() - 1 - place);
    beginRemoveRows({}, row, row);
    m_ids.removeAt(place);
    endRemoveRows();
    Q_EMIT countChanged();
    // There can't be more new messages than rows: with 3 new ones in 3 rows, removing one leaves
    // 2.
    setNewMessageCount(std::min(m_newMessageCount, count()));
}

// Called when messages were deleted, or when the user has ignored somebody or ended that. Only the rows concerned are
// removed or inserted; a reset would lose the user's place in the list.
void ChatFeed::sift()
{
    // First whole runs of unwanted ids go, then the missing ones come in. From 1, 2, 3, 4 to 1, 4,
    // 5, the rows 1 to 2 (ids 3 and 2) are removed at once, and 5 is inserted as row 0.
    const QList<qint64> shown = shownIds();
    const QSet<qint64> wanted(shown.begin(), shown.end());
    const auto rowOf = [this](qsizetype place) { return int(m_ids.size() - 1 - place); };

    for (qsizetype end = m_ids.size(); end > 0;) {
        qsizetype start = end;
        while (start > 0 && !wanted.contains(m_ids[start - 1]))
            --start;
        if (start < end) {
            // The later place is the upper row, so it comes first. Both rows must be worked out
            // before the ids shrink.
            beginRemoveRows({}, rowOf(end - 1), rowOf(start));
            m_ids.remove(start, end - start);
            endRemoveRows();
        }
        // The id at start - 1 is known to be wanted, so it is skipped. At start 0 this gives -1,
        // which ends the loop.
        end = start - 1;
    }
    for (qsizetype place = 0; place < shown.size(); ++place) {
        if (place < m_ids.size() && m_ids[place] == shown[place])
            continue;
        beginInsertRows({}, rowOf(place) + 1, rowOf(place) + 1);
        m_ids.insert(place, shown[place]);
        endInsertRows();
    }
    Q_EMIT countChanged();
    setNewMessageCount(std::min(m_newMessageCount, count()));
}

// A talk that a guest has taken along is there before the people are.
void ChatFeed::remember(const QString &identity)
{
    // Makes an empty entry even when the person isn't found. refreshSenders updates only
    // identities that have an entry, so this lets the data come in later.
    ParticipantView &known = m_senders[identity];
    if (const ParticipantView *sender = m_participants.find(identity))
        known = *sender;
}

void ChatFeed::refreshSenders(int first, int last)
{
    bool isAnyChanged = false;
    for (int row = first; row <= last; ++row) {
        const auto participant = m_participants.index(row).data(Participants::Participant).value<ParticipantView>();
        const auto sender = m_senders.find(participant.identity);
        if (sender == m_senders.end() || *sender == participant)
            continue;
        *sender = participant;
        isAnyChanged = true;
    }
    // Only rows in sight exist in the view, so telling all of them costs little.
    if (isAnyChanged && count() > 0)
        Q_EMIT dataChanged(index(0), index(count() - 1), {Sender});
}

void ChatFeed::setAtEnd(bool is)
{
    // The member has its new value before the signal goes out, so whoever reads it in answer gets
    // the new one.
    if (std::exchange(m_isAtEnd, is) != is)
        Q_EMIT isAtEndChanged();
    if (is)
        setNewMessageCount(0);
}

void ChatFeed::setNewMessageCount(int count)
{
    if (std::exchange(m_newMessageCount, count) != count)
        Q_EMIT newMessageCountChanged();
}

QVariant ChatFeed::data(const QModelIndex &index, int role) const
{
    // Also refuses rows beyond the end, which keeps the subscript below in range.
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const ChatMessage *message = m_log.find(m_ids[m_ids.size() - 1 - index.row()]);
    if (!message)
        return {};
    if (role == Message)
        return QVariant::fromValue(*message);
    return role == Sender ? QVariant::fromValue(m_senders.value(message->senderIdentity)) : QVariant();
}

QStringList ChatFeed::reactorNames(const ChatMessage &message, const QString &emoji) const
{
    QStringList names;
    for (const MessageReaction &reaction : message.reactions) {
        if (reaction.emoji != emoji)
            continue;
        for (const QString &member : reaction.members)
            names << m_names.participantDisplayLabel(member);
    }
    return names;
}
