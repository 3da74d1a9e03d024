// The service's answer to the question for the top supporters.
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
    QString avatarKey = {}; // the file of his picture, if the service knows one
};

// The user's own place.
struct LeaderboardViewer {
    qint64 userId = 0;
    qint64 rank = 0;
    bool isRanked = false;
    bool isInTopTen = false;
    std::optional<qint64> previousRank = {}; // the rank right above his
};

struct LeaderboardReply {
    QList<LeaderboardEntry> entries = {};
    std::optional<LeaderboardViewer> viewer = {};
};

// Throws FailureError when a value has an unexpected type.
LeaderboardReply readLeaderboardReply(const QJsonObject &json);
