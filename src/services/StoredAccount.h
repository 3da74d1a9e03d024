// The account that is signed in, as it is remembered from one run to the next.
#pragma once

#include <QString>

struct StoredAccount {
    qint64 id = 0;
    QString email = {};
    QString name = {};
    QString googleId = {};     // empty for accounts without one
    // "google", "apple", "reviewer" (examines the program for an app store) or "guest" (the service made his account)
    QString authProvider = {};

    bool isGuest() const { return authProvider == "guest"; }
    bool operator==(const StoredAccount &) const = default;
};
