// Who has voted for which options. A vote costs the same among five voters and five hundred.
#pragma once

#include <QHash>
#include <QJsonObject>
#include <QMap>
#include <QStringList>

class PollVotes
{
public:
    void add(int option, const QString &voter);
    void remove(int option, const QString &voter);
    void removeAll(const QString &voter);

    int of(int option) const { return m_counts.value(option); }
    int voters() const { return int(m_choices.size()); } // each counts once
    QStringList votersOf(int option) const;              // in the order of their votes

    // By option: {"0": ["user_1_77"], "1": []}. Reading throws for another form.
    QJsonObject toJson(int options) const;
    static PollVotes read(const QJsonValue &votes, int options);

private:
    QHash<QString, QMap<int, qint64>> m_choices; // by voter and option: the vote's number
    QHash<int, int> m_counts;
    qint64 m_latest = 0;
};
