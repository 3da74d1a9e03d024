/*
 * Gives each rank its colours and orders the leaderboard's entries for display.
 */
#include "RankedGiver.h"

RankColors rankColors(qint64 rank)
{
    switch (rank) {
    case 1:
        return {{0xFFF8E1, 0xE6C35C, 0xB8860B}, 0.2, 0xB8860B, 0xD4AF37};
    case 2:
        return {{0xF8FAFC, 0xC0C0C0, 0x64748B}, 0.15, 0x94A3B8, 0xE2E8F0};
    case 3:
        return {{0xE8D4B8, 0xCD7F32, 0x6B4423}, 0.13, 0x8B5A2B, 0xCD7F32};
    default:
        return {{0xE0F2FE, 0x7DD3FC, 0x0EA5E9}, 0.1, 0x38BDF8, 0x7DD3FC};
    }
}

QList<LeaderboardEntry> rankedEntries(const QList<LeaderboardEntry> &entries)
{
    QList<LeaderboardEntry> ranked = entries;
    ranked.removeIf([](const LeaderboardEntry &entry) { return entry.rank < 1; });
    // All ranks from 4 on count as equal, and the stable sort leaves them as they came: 7, 2, 5, 1
    // becomes 1, 2, 7, 5.
    const auto place = [](const LeaderboardEntry &entry) { return std::min<qint64>(entry.rank, 4); };
    std::stable_sort(ranked.begin(), ranked.end(), [place](const LeaderboardEntry &one, const LeaderboardEntry &other) {
        return place(one) < place(other);
    });
    return ranked;
}
