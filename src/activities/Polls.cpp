/*
 * Leads the user through a poll: from the form through the voting to the results. Both openers
 * call openPollDialog(), which shows the voting while a poll is active and the form otherwise. For
 * each room makeParts() creates a RoomPoll, whose signals open the other two dialogs by
 * themselves. Each dialog has its own Scope, so that restarting one replaces its previous run and
 * leaves the others alone.
 */
#include "Polls.h"

using namespace std::chrono_literals;

Polls::Polls(const Ui &ui, SoundEffectsPlayer &sounds, RoomController &room)
    : m_ui(ui), m_room(room), m_parts(
                                  room, [this, &sounds](RoomSession &session) { return makeParts(sounds, session); },
                                  [this] { Q_EMIT roomChanged(); })
{
    ui.openers.offer("new_poll",
                     {.icon = "poll",
                      .color = 0x43A047,
                      .text = "room.admin_tools.new_poll",
                      .isOpen = [this](const QVariantMap &) { return mayStart(); }},
                     [this](const QVariantMap &) { openPollDialog(); });
    // People who can only vote use this door to return to a poll whose dialog they have closed.
    const auto mayVote = [this](const QVariantMap &) { return poll()->isActive() && !mayStart(); };
    // This entry requires that the user may not start a poll, and the one above that he may, so
    // the two are never offered together.
    ui.openers.offer("running_poll",
                     {.icon = "poll", .color = 0x43A047, .text = "room.menu.running_poll", .isOpen = mayVote},
                     [this](const QVariantMap &) { openPollDialog(); });
}

std::unique_ptr<Polls::Parts> Polls::makeParts(SoundEffectsPlayer &sounds, RoomSession &session)
{
    auto parts = std::make_unique<Parts>(m_ui, sounds, session);
    connect(&parts->poll, &RoomPoll::begun, this, [this] { m_parts->voting.restart(showVoting(false)); });
    connect(&parts->poll, &RoomPoll::finished, this, [this] {
        // Must be asked before the voting ends, since that takes away the dialog in question.
        // Whoever still has it open, or has started the poll, is waiting for the results.
        const bool isAwaited = m_ui.dialogs.shows("PollVotingView") || poll()->isOwn();
        m_parts->voting.end();
        m_parts->showingResults.restart(showResults(isAwaited));
    });
    return parts;
}

// Only staff who aren't muted can start a poll: the other programs ignore polls from anybody else.
bool Polls::mayStart() const
{
    const LocalUser &user = *m_room.localUser();
    return m_room.session().roles().isStaff(user.localIdentity()) && user.hasPermissionBit(Permission::CanSendPoll) &&
           !m_room.mutes()->localChatMuted();
}

void Polls::openPollDialog()
{
    if (poll()->isActive())
        m_parts->voting.restart(showVoting(true));
    else
        m_parts->starting.restart(startPollFromDialog());
}

bool Polls::isPollDraftValid(const QString &question, const QStringList &options)
{
    // What counts is the cleaned text, as that is what gets sent. Fields may stay empty: "Yes",
    // "No" and two empty ones are valid, "Yes" alone isn't.
    const auto isWritten = [](const QString &option) { return !pollOption(option).isEmpty(); };
    // Lengths are counted in code points, so an emoji outside the basic plane counts as one,
    // although a QString stores it as two units.
    const auto isTooLong = [](const QString &option) { return option.toUcs4().size() > longestOption(); };
    if (question.toUcs4().size() > longestQuestion() || std::ranges::any_of(options, isTooLong))
        return false;
    return !pollQuestion(question).isEmpty() && std::count_if(options.begin(), options.end(), isWritten) >= 2;
}

// When the poll can't be sent, the form opens again with everything that the user has written.
Task<> Polls::startPollFromDialog()
{
    QVariantMap written;
    for (;;) {
        // The first time the form gets no values; after a refusal it gets the draft back. Closing
        // it without an answer ends the loop.
        const auto answer = co_await m_ui.dialogs.showAppDialog("NewPollDialog", written);
        if (!answer)
            co_return;
        const QVariantMap draft = answer->toMap();
        written = {{"draft", draft}};
        Poll poll;
        poll.question = pollQuestion(draft["question"].toString());
        const QStringList options = draft["options"].toStringList();
        for (const QString &option : options)
            poll.options << pollOption(option);
        // This comes after the cleaning, to catch options of which nothing was left. Votes go by
        // index, so the gaps must be closed before the poll is sent: "Yes", "" and "No" become
        // options 0 and 1.
        poll.options.removeAll(QString());
        poll.allowMultiple = draft["allowMultiple"].toBool();
        poll.durationSeconds = draft["durationSeconds"].toInt();
        // Somebody else's poll may have begun while the form was open.
        if (m_parts->poll.isActive()) {
            m_ui.refuse("poll.other_runs");
            continue;
        }
        if (!mayStart()) { // he may have lost the right while he was writing
            m_ui.refuse(m_room.mutes()->localChatMuted() ? "error.muted_chat" : "poll.forbidden");
            continue;
        }
        const bool isSent = co_await m_parts->poll.createPoll(poll);
        if (isSent)
            co_return;
        m_ui.refuse("poll.not_sent");
    }
}

Task<> Polls::showVoting(bool isOpenedByHand)
{
    const QString view = "PollVotingView";
    const QVariantMap values{{"isOpenedByHand", isOpenedByHand}};
    const Arrival arrival{.icon = "poll", .text = m_ui.text("poll.is_here")};
    // Whoever asked for the dialog or started the poll gets it at once. For others it waits until
    // they are free.
    if (isOpenedByHand || poll()->isOwn())
        co_await m_ui.dialogs.showAppDialog(view, values);
    else
        co_await m_ui.showWhenFree(arrival, view, values);
}

Task<> Polls::showResults(bool isAwaited)
{
    // A copy, taken before the first wait, so that the results stay those of the finished poll
    // even if another one begins meanwhile.
    const Poll poll = m_parts->poll.poll();
    co_await m_ui.clock.sleep(200ms); // lets the voting dialog fade out first
    QVariantList results;
    for (const PollOptionView &option : poll.results())
        results << QVariant::fromValue(option);
    const Arrival arrival{.icon = "poll",
                          .text = m_ui.text("poll.results_are_here"),
                          .isAwaited = isAwaited,
                          .freshFor = 1min}; // later nobody knows any more what was asked
    const QVariantMap values{{"question", poll.question},
                             {"creatorName", poll.creatorName},
                             {"results", results},
                             {"totalVoters", poll.votes.voters()}};
    // The total counts people, the same number by which the shares were divided.
    co_await m_ui.showWhenFree(arrival, "PollResultsView", values);
}
