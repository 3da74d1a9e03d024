// One row of the leaderboard.
#pragma once

#include "gifts/LeaderboardReply.h"

#include <QColor>
#include <QQmlEngine>

// What a rank looks like: gold, silver, bronze, and ice for all others.
class RankColors
{
    Q_GADGET
    QML_VALUE_TYPE(rankColors)
    Q_PROPERTY(QList<QColor> medal MEMBER medal)
    Q_PROPERTY(double glass MEMBER glass) // how strongly white covers the card
    Q_PROPERTY(QColor glow MEMBER glow)
    Q_PROPERTY(QColor accent MEMBER accent)

public:
    QList<QColor> medal = {};
    double glass = 0;
    QColor glow = {};
    QColor accent = {};

    bool operator==(const RankColors &) const = default;
};

RankColors rankColors(qint64 rank);

class RankedGiver
{
    Q_GADGET
    QML_VALUE_TYPE(rankedGiver)
    Q_PROPERTY(int rank MEMBER rank)
    Q_PROPERTY(bool isOnPodium READ isOnPodium)
    Q_PROPERTY(bool isOwn MEMBER isOwn)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(QString level MEMBER level)
    Q_PROPERTY(QString credits MEMBER credits)
    Q_PROPERTY(QString picture MEMBER picture)
    Q_PROPERTY(double share MEMBER share)
    Q_PROPERTY(RankColors colors MEMBER colors)

public:
    int rank = 0;
    bool isOwn = false;
    bool hasProfile = false;
    QString identity = {}; // empty when he can't be addressed
    QString name = {};
    QString level = {};
    QString credits = {};
    QString picture = {}; // empty when his initial stands for it
    double share = 0;     // what he gave compared with the first, from 0 to 1; never so small that the bar disappears
    RankColors colors = {};

    bool isOnPodium() const { return rank <= 3; }

    bool operator==(const RankedGiver &) const = default;
};

// Puts the first three ranks in front, keeps the service's order for all others, and leaves out those without a rank.
QList<LeaderboardEntry> rankedEntries(const QList<LeaderboardEntry> &entries);
