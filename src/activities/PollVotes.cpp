/*
 * Keeps each voter's choices, and beside them a count for each option. add() and remove() must
 * change both together, as of() relies on the counts alone. The running numbers aren't written to
 * JSON: the order of each list stands for them, and read() numbers the votes anew by adding them
 * in that order.
 */
#include "PollVotes.h"

#include "base/JsonRecord.h"

#include <QJsonArray>

void PollVotes::add(int option, const QString &voter)
{
    QMap<int, qint64> &choices = m_choices[voter];
    if (choices.contains(option))
        return;
    // Each vote gets a number of its own, which votersOf() needs, as it uses the numbers as keys.
    choices.insert(option, ++m_latest);
    ++m_counts[option];
}

void PollVotes::remove(int option, const QString &voter)
{
    const auto choices = m_choices.find(voter);
    if (choices == m_choices.end() || choices->remove(option) == 0)
        return;
    --m_counts[option];
    // voters() counts the entries, so somebody without a vote left must not keep one.
    if (choices->isEmpty())
        m_choices.erase(choices);
}

void PollVotes::removeAll(const QString &voter)
{
    // A copy of the options, because remove() changes the voter's map and finally erases it.
    const QList<int> options = m_choices.value(voter).keys();
    for (int option : options)
        remove(option, voter);
}

QStringList PollVotes::votersOf(int option) const
{
    QMap<qint64, QString> inOrder;
    for (const auto &[voter, choices] : m_choices.asKeyValueRange()) {
        if (const auto vote = choices.constFind(option); vote != choices.constEnd())
            inOrder.insert(*vote, voter);
    }
    return inOrder.values();
}

QJsonObject PollVotes::toJson(int options) const
{
    QJsonObject votes;
    for (int option = 0; option < options; ++option)
        votes.insert(QString::number(option), QJsonArray::fromStringList(votersOf(option)));
    return votes;
}

PollVotes PollVotes::read(const QJsonValue &votes, int options)
{
    PollVotes read;
    if (votes.isNull() || votes.isUndefined())
        return read;
    if (!votes.isObject())
        JsonRecord::refuse("votes");
    const QJsonObject byOption = votes.toObject();
    for (auto option = byOption.begin(); option != byOption.end(); ++option) {
        if (!option->isArray())
            JsonRecord::refuse("votes");
        const int number = option.key().toInt(); // a key that isn't a number becomes 0, as in the other programs
        if (number < 0 || number >= options)
            continue;
        const QVariantList voters = option->toArray().toVariantList();
        // A name that is listed twice under one option counts once, as add() ignores the
        // repetition.
        for (const QVariant &voter : voters)
            read.add(number, voter.toString());
    }
    return read;
}
