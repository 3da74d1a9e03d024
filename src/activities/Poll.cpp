/*
 * Decides how a vote changes a poll, derives the results that the dialogs show, and turns polls
 * into JSON and back. option() gathers one option's text, color, count and share, and results()
 * sorts these views. Votes refer to options by index, so readPoll() keeps the options in their
 * order and reads them before the votes.
 */
#include "Poll.h"

#include "base/ChatText.h"
#include "base/JsonRecord.h"

#include <QJsonArray>

void Poll::vote(int option, const QString &voter)
{
    // The earlier vote must go before the new one is added. So a voter who changes his mind, or
    // repeats his choice, moves to the end of votersOf().
    if (!allowMultiple)
        votes.removeAll(voter);
    votes.add(option, voter);
}

int Poll::leadingOption() const
{
    int leading = -1;
    for (int option = 0; option < options.size(); ++option) {
        // With 0, 3 and 3 votes, option 1 beats the 0 and option 2 doesn't beat the 3, so the
        // result is 1.
        if (votes.of(option) > (leading < 0 ? 0 : votes.of(leading)))
            leading = option;
    }
    return leading;
}

PollOptionView Poll::option(int index) const
{
    PollOptionView view;
    view.text = options.value(index);
    view.color = pollOptionColor(index);
    view.votes = votes.of(index);
    // The divisor counts people, not votes. When 3 of 4 voters choose one option and 2 another,
    // the shares are 0.75 and 0.5, together more than 1.
    view.share = votes.voters() > 0 ? double(view.votes) / votes.voters() : 0;
    if (!isAnonymous)
        view.voters = votes.votersOf(index);
    view.isLeading = index == leadingOption();
    return view;
}

QList<PollOptionView> Poll::results() const
{
    QList<PollOptionView> results;
    for (int index = 0; index < options.size(); ++index)
        results << option(index);
    // Options with equally many votes keep their order, so the one marked as leading comes first.
    std::stable_sort(results.begin(), results.end(),
                     [](const PollOptionView &one, const PollOptionView &other) { return one.votes > other.votes; });
    return results;
}

Poll readPoll(const QJsonObject &values)
{
    const JsonRecord record(values);
    Poll poll;
    poll.id = record.text("id");
    poll.question = pollQuestion(record.text("question"));
    if (record.has("options") && !record.value("options").isArray())
        JsonRecord::refuse("options");
    const QVariantList options = record.value("options").toArray().toVariantList();
    if (options.size() > Poll::mostOptions)
        JsonRecord::refuse("options");
    // An option that is empty after cleaning keeps its place, or the votes for later ones would
    // move to a wrong option.
    for (const QVariant &option : options)
        poll.options << pollOption(option.toString());
    poll.allowMultiple = record.truth("allowMultiple");
    poll.isAnonymous = record.truth("isAnonymous", true);
    // Clamped before it becomes an int, so 5,000,000,000 gives 86,400 instead of overflowing.
    poll.durationSeconds = int(std::clamp<qint64>(record.integer("durationSeconds", 60), 0, 86'400));
    poll.creatorName = record.text("creatorName");
    poll.creatorIdentity = record.text("creatorIdentity");
    poll.createdAt = record.integer("createdAt");
    poll.isClosed = record.truth("isClosed");
    poll.votes = PollVotes::read(record.value("votes"), int(poll.options.size()));
    return poll;
}

QJsonObject pollToJson(const Poll &poll)
{
    return {{"id", poll.id},
            {"question", poll.question},
            {"options", QJsonArray::fromStringList(poll.options)},
            {"allowMultiple", poll.allowMultiple},
            {"isAnonymous", poll.isAnonymous},
            {"durationSeconds", poll.durationSeconds},
            {"creatorName", poll.creatorName},
            {"creatorIdentity", poll.creatorIdentity},
            {"createdAt", poll.createdAt},
            {"votes", poll.votes.toJson(int(poll.options.size()))},
            {"isClosed", poll.isClosed}};
}

QString pollQuestion(const QString &text)
{
    return sanitizeText(removeLoneSurrogates(text), Lines::Many, Poll::longestQuestion);
}

QString pollOption(const QString &text)
{
    return sanitizeText(removeLoneSurrogates(text), Lines::One, Poll::longestOption);
}

QColor pollOptionColor(int option)
{
    static const QList<QColor> colors{0x1976D2, 0x00897B, 0xE65100, 0x8E24AA};
    // Colors repeat after the fourth, so option 5 gets that of option 1. The index must not be
    // negative, such as the -1 of leadingOption().
    return colors[option % colors.size()];
}
