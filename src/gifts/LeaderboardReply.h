// What the service answers to who gives most.
#pragma once

#include "base/JsonRecord.h"

#include <optional>

struct LeaderboardEntry {
    qint64 rank = 0;
    qint64 userId = 0;
    QString displayName = {};
    qint64 totalCredits = 0;
    qint64 giftLevel = 1;
    QString levelNameAr = {};
    QString levelNameEn = {};
    bool hasProfile = false;
    QString avatarKey = {}; // his picture, if the service knows one
};

// Where the user himself stands.
struct LeaderboardViewer {
    qint64 userId = 0;
    qint64 rank = 0;
    bool isRanked = false;
    bool isInTopTen = false;
    std::optional<qint64> previousRank = {}; // of who is before him
};

struct LeaderboardReply {
    QList<LeaderboardEntry> entries = {};
    std::optional<LeaderboardViewer> viewer = {};
};

// Throws FailureError when a value has an unexpected type.
LeaderboardReply readLeaderboardReply(const QJsonObject &json);
