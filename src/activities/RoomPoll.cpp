/*
 * Runs one poll at a time from the room's messages and the user's own actions. begin() resets the
 * state for a poll and starts runOut(), which ticks the countdown; whether the time or the results
 * end the poll, finishActivePoll() then marks it as over. The user's votes are shown from
 * `m_ownVotes` before they are sent, while `m_sentVotes` holds what to fall back on. Sending
 * votes, the close or the results on the user's request runs in `m_sending`, the countdown in
 * `m_running`, and a new poll takes over both.
 */
#include "RoomPoll.h"

#include "room/SoundEffectsPlayer.h"

using namespace std::chrono_literals;

static constexpr auto patience = 10s; // how long to wait for the creator's results
static constexpr auto sameMoment = 5s; // how far apart the messages of two polls can arrive that have crossed

RoomPoll::RoomPoll(const Ui &ui, SoundEffectsPlayer &sounds, RoomSession &session)
    : m_ui(ui), m_sounds(sounds), m_session(session)
{
    RoomMessages &messages = session.messages();
    messages.on("poll_create", [this](const RoomMessage &message) { handlePollCreate(message); });
    messages.on("poll_vote", [this](const RoomMessage &message) { applyPollVote(message); });
    messages.on("poll_close", [this](const RoomMessage &message) { handlePollClose(message); });
    messages.on("poll_results", [this](const RoomMessage &message) { handlePollResults(message); });
}

QVariantList RoomPoll::options() const
{
    QVariantList views;
    for (int index = 0; index < m_poll.options.size(); ++index) {
        PollOptionView view = m_poll.option(index);
        view.isChosen = m_ownVotes.contains(index);
        views << QVariant::fromValue(view);
    }
    return views;
}

int RoomPoll::remainingSeconds() const
{
    // Rounded up, so 0.2 s left still shows 1. It reaches 0 only when the time is really over,
    // which canVote() and runOut() rely on.
    const auto left = std::max(m_endsAt - m_ui.clock.elapsed(), Clock::Duration(0));
    return int(std::chrono::ceil<std::chrono::seconds>(left).count());
}

bool RoomPoll::isOwn() const
{
    return m_poll.creatorIdentity == m_session.localUser().localIdentity();
}

Task<bool> RoomPoll::createPoll(Poll draft)
{
    const LocalUser &user = m_session.localUser();
    if (m_session.mutes().localChatMuted())
        co_return false;
    draft.createdAt = m_ui.clock.msSinceEpoch();
    // The creator's identity keeps the ids of two people apart who create a poll in the same
    // millisecond.
    draft.id = QString::number(draft.createdAt) + u'_' + user.localIdentity();
    draft.creatorName = user.displayName();
    draft.creatorIdentity = user.localIdentity();
    const QJsonObject message{{"type", "poll_create"}, {"poll", pollToJson(draft)}, {"ts", draft.createdAt}};
    try {
        co_await m_session.messages().send(message);
    } catch (const FailureError &) {
        co_return false;
    }
    // Another poll may have arrived during the sending. If it wins, this one doesn't begin here,
    // but the result is still true because it was sent.
    if (!yieldsToRunningPoll(draft))
        begin(draft);
    co_return true;
}

void RoomPoll::handlePollCreate(const RoomMessage &message)
{
    if (!message.content.value("poll").isObject() || m_session.mutes().of(message.sender).chat.isOn)
        return;
    Poll poll = readPoll(message.content.value("poll").toObject());
    // Beginning a known poll again would wipe its votes and restart its countdown.
    const bool isKnown = m_finished.contains(poll.id) || (m_isActive && m_poll.id == poll.id);
    if (poll.id.isEmpty() || poll.options.isEmpty() || isKnown || yieldsToRunningPoll(poll, message.age) ||
        message.age >= std::chrono::seconds(poll.durationSeconds))
        return;
    // Taken from the message's sender instead of the poll's own content, because isOwn() and the
    // checks on closing and results depend on it.
    poll.creatorIdentity = message.sender;
    poll.creatorName = m_session.names().participantDisplayLabel(message.sender, message.senderName);
    poll.votes = {};
    begin(poll, message.age);
    m_sounds.playSoundEffect("mention.wav", SoundEffectsPlayer::CallsTheUser);
}

// Goes by what all programs know alike. The time of the polls' creation says nothing beyond that moment, as somebody's
// clock may be wrong.
bool RoomPoll::yieldsToRunningPoll(const Poll &poll, Clock::Duration age) const
{
    // With a running poll begun at 100 s, a message that arrives at 103 s with an age of 1 s gives
    // 2 s: the two have crossed, and the creation time decides. At 8 s the new poll would win, at
    // -8 s the running one.
    const auto later = m_ui.clock.elapsed() - age - m_beganAt; // than the running one
    const bool haveCrossed = std::chrono::abs(later) < sameMoment;
    // The id settles it when both were created in the same millisecond, so that the programs still
    // choose alike.
    const bool isOlder = std::pair(poll.createdAt, poll.id) < std::pair(m_poll.createdAt, m_poll.id);
    return m_isActive && (haveCrossed ? isOlder : later < 0s);
}

// `age`: how long it has been running in the other programs
void RoomPoll::begin(const Poll &poll, Clock::Duration age)
{
    // A vote for the previous poll that is still being sent must not go on to change the counters
    // and votes reset below.
    m_sending.end();
    m_poll = poll;
    m_isActive = true;
    // A poll of 30 s that arrives with an age of 2 s has 28 s left here.
    m_beganAt = m_ui.clock.elapsed() - age;
    m_endsAt = m_beganAt + std::chrono::seconds(poll.durationSeconds);
    m_ownVotes.clear();
    m_sentVotes.clear();
    m_votesOnTheWay = 0;
    m_isSending = false;
    Q_EMIT changed();
    Q_EMIT begun();
    m_running.restart(runOut());
}

Task<> RoomPoll::runOut()
{
    while (remainingSeconds() > 0) {
        const auto left = m_endsAt - m_ui.clock.elapsed();
        // Sleeps to the next full second: with 12.3 s left it wakes after 0.3 s, just when the
        // display changes from 13 to 12.
        co_await m_ui.clock.sleep(left % 1s > 0ms ? left % 1s : 1s);
        Q_EMIT changed();
    }
    // Staff close the poll, too, in case that its creator has left.
    const bool isStaff = m_session.roles().isStaff(m_session.localUser().localIdentity());
    // A poll that was closed early has been announced as closed already, but its countdown still
    // runs to this point.
    if (!m_poll.isClosed && (isOwn() || isStaff))
        sendClose();
    m_poll.isClosed = true;
    Q_EMIT changed();
    // The creator's own count is the valid one, so there is nothing to wait for. For the others,
    // handlePollResults() normally ends this wait early.
    if (isOwn())
        sendResults();
    else
        co_await m_ui.clock.sleep(patience);
    finishActivePoll();
}

void RoomPoll::finishActivePoll()
{
    m_sending.end();
    m_isSending = false;
    m_poll.isClosed = true;
    m_isActive = false;
    // From now on, repeated messages that create this poll or bring its results are ignored.
    m_finished.insert(m_poll.id);
    Q_EMIT changed();
    Q_EMIT finished();
    // When results end the poll early, the countdown must stop, or it would finish the poll a
    // second time.
    m_running.end();
}

void RoomPoll::applyPollVote(const RoomMessage &message)
{
    // Compared with the list's size before it is narrowed to int, so a huge number can't turn into
    // a valid index. The user's own messages are skipped, as showOwnVotes() has counted them.
    const qint64 option = message.content.integer("optionIndex");
    if (!m_isActive || m_poll.isClosed || message.sender == m_session.localUser().localIdentity() ||
        message.content.text("pollId") != m_poll.id || option < 0 || option >= m_poll.options.size())
        return;
    // Must follow the same rule as ownVoterKey(): the identity in an anonymous poll, otherwise the
    // name.
    const QString voter = m_poll.isAnonymous
                              ? message.sender
                              : m_session.names().participantDisplayLabel(message.sender, message.senderName);
    if (message.content.text("action") == "remove")
        m_poll.votes.remove(int(option), voter);
    else
        m_poll.vote(int(option), voter);
    Q_EMIT changed();
}

void RoomPoll::handlePollClose(const RoomMessage &message)
{
    const bool mayClose = message.isFromStaff || message.sender == m_poll.creatorIdentity;
    if (!m_isActive || !mayClose || message.content.text("pollId") != m_poll.id)
        return;
    // This only stops the voting. The poll stays active until its results arrive or runOut()
    // finishes it.
    m_poll.isClosed = true;
    Q_EMIT changed();
}

// Votes may arrive after the end of the poll, or get lost, so the creator's count is valid for everybody. People who
// have missed the poll see its results, too. Results of another poll never end the running one.
void RoomPoll::handlePollResults(const RoomMessage &message)
{
    if (!message.content.value("poll").isObject())
        return;
    Poll poll = readPoll(message.content.value("poll").toObject());
    if (poll.id.isEmpty() || poll.options.isEmpty() || m_finished.contains(poll.id))
        return;
    if (m_isActive) {
        if (poll.id != m_poll.id || message.sender != m_poll.creatorIdentity)
            return;
        // Without votes in the message, the count made here stays.
        if (message.content.value("poll")["votes"].isObject())
            m_poll.votes = poll.votes;
    } else {
        if (!message.isFromStaff)
            return;
        poll.creatorIdentity = message.sender;
        poll.creatorName = m_session.names().participantDisplayLabel(message.sender, message.senderName);
        poll.isAnonymous = true; // hides the voters' names, which the message could make up
        m_poll = poll;
        // These belonged to an earlier poll, and their numbers would mark options of this one as
        // chosen.
        m_ownVotes.clear();
    }
    finishActivePoll();
}

void RoomPoll::choose(int option)
{
    const bool isChosen = m_ownVotes.contains(option);
    // In a single-choice poll the chosen option can't be taken back, only replaced by choosing
    // another.
    if (!canVote() || option < 0 || option >= m_poll.options.size() || (isChosen && !m_poll.allowMultiple))
        return;
    m_sending.run(sendVote(option, isChosen));
}

// Returns the votes as they stand after one choice. With {1} chosen, choosing 2 gives {2} in a
// single-choice poll and {1, 2} otherwise; withdrawing 1 gives an empty set.
static QSet<int> after(QSet<int> votes, int option, bool isWithdrawn, bool allowMultiple)
{
    if (!allowMultiple)
        votes.clear();
    if (isWithdrawn)
        votes.remove(option);
    else
        votes.insert(option);
    return votes;
}

// Counts the user's vote at once, before it is sent. When no vote is left on its way, the display returns to those
// votes that were really sent.
Task<> RoomPoll::sendVote(int option, bool isWithdrawn)
{
    showOwnVotes(after(m_ownVotes, option, isWithdrawn, m_poll.allowMultiple));
    QJsonObject message{{"type", "poll_vote"},
                        {"pollId", m_poll.id},
                        {"optionIndex", option},
                        {"voterName", ownVoterKey()},
                        {"voterIdentity", m_session.localUser().localIdentity()},
                        {"ts", m_ui.clock.msSinceEpoch()}};
    if (isWithdrawn)
        message.insert("action", "remove");
    ++m_votesOnTheWay;
    try {
        co_await m_session.messages().send(message);
        // Applied to the current set, not to a copy from before the sending, so that votes sent at
        // the same time add up.
        m_sentVotes = after(m_sentVotes, option, isWithdrawn, m_poll.allowMultiple);
    } catch (const FailureError &) {
        m_ui.refuse("poll.vote_not_sent");
    }
    // If 1 and 2 are chosen and only 2 fails, the display goes from {1, 2} back to {1}. Doing this
    // earlier would hide a vote that is still on its way.
    if (--m_votesOnTheWay == 0 && m_ownVotes != m_sentVotes)
        showOwnVotes(m_sentVotes);
}

void RoomPoll::showOwnVotes(const QSet<int> &votes)
{
    m_ownVotes = votes;
    // Clearing the user's votes first keeps the tally equal to `votes`, with nothing counted
    // twice.
    m_poll.votes.removeAll(ownVoterKey());
    for (int option : votes)
        m_poll.votes.add(option, ownVoterKey());
    Q_EMIT changed();
}

QString RoomPoll::ownVoterKey() const
{
    const LocalUser &user = m_session.localUser();
    return m_poll.isAnonymous ? user.localIdentity() : user.displayName();
}

void RoomPoll::closePoll()
{
    if (canVote() && !m_isSending)
        m_sending.run(close());
}

void RoomPoll::sharePollResults()
{
    // Unlike closePoll(), this also works after voting has ended, and the poll needn't be closed
    // first.
    if (m_isActive && !m_isSending)
        m_sending.run(publishPollResults());
}

Task<> RoomPoll::close()
{
    m_isSending = true;
    Q_EMIT changed();
    try {
        co_await sendClose();
        // Set only after the sending, so that voting goes on here if the message fails.
        m_poll.isClosed = true;
    } catch (const FailureError &) {
        if (!m_poll.isClosed) // its time may have run out meanwhile
            m_ui.refuse("poll.close_not_sent");
    }
    m_isSending = false;
    Q_EMIT changed();
}

Task<> RoomPoll::publishPollResults()
{
    m_isSending = true;
    Q_EMIT changed();
    try {
        co_await sendResults();
        // Reached only when the results have gone out; after a failure the poll stays active, and
        // the user can try again until it finishes.
        finishActivePoll();
    } catch (const FailureError &) {
        m_ui.refuse("poll.results_not_sent");
    }
    m_isSending = false;
    Q_EMIT changed();
}

// The caller decides whether to wait: close() does, to report a failure, while runOut() goes on at
// once.
Eventual<> RoomPoll::sendClose()
{
    return m_session.messages().send(
        {{"type", "poll_close"}, {"pollId", m_poll.id}, {"ts", m_ui.clock.msSinceEpoch()}});
}

Eventual<> RoomPoll::sendResults()
{
    // A copy is marked as closed, so the poll here stays as it is if the sending fails.
    Poll poll = m_poll;
    poll.isClosed = true;
    return m_session.messages().send(
        {{"type", "poll_results"}, {"poll", pollToJson(poll)}, {"ts", m_ui.clock.msSinceEpoch()}});
}
