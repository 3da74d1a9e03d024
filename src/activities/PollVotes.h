// Who has voted for which options. Adding a vote takes the same time however many people have voted.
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
    int voters() const { return int(m_choices.size()); } // somebody with several votes counts once
    QStringList votersOf(int option) const;              // in the order in which they voted

    // The voters of each option: {"0": ["user_1_77"], "1": []}. Reading throws when the value has another form.
    QJsonObject toJson(int options) const;
    static PollVotes read(const QJsonValue &votes, int options);

private:
    QHash<QString, QMap<int, qint64>> m_choices; // voter, then option, then the vote's running number
    QHash<int, int> m_counts;
    qint64 m_latest = 0;
};
