// What the service says about each participant, in his metadata on the media server. He can't change it, so rights and
// labels depend on it. What he says about himself comes second.
#pragma once

#include "room/MuteStatus.h"

#include <QSet>

#include <unordered_map>

class RoomConnection;

struct ServiceRecord {
    bool exists = false; // false when the service says nothing about him
    std::optional<int> role;
    qint64 userId = 0;
    QString googleId; // of his account; the service needs it in requests about him
    QString displayName;
    bool isGuest = false;
    MuteStatus mutes;

    // The profile of his account
    QString accountType; // "P" premium, "R" registered, else empty
    QString mood;
    QString nameBackground;
    bool isReseller = false;
};

ServiceRecord readServiceRecord(const QString &metadata, const QString &identity);

class ServiceRecords
{
public:
    explicit ServiceRecords(const RoomConnection &connection) : m_connection(connection) {}

    // The reference is valid until the next call.
    const ServiceRecord &of(const QString &identity) const;

    // Also for somebody who has left: his messages stay, and their menus depend on this.
    bool isGuest(const QString &identity) const;

private:
    struct Entry {
        QString metadata;
        ServiceRecord record;
    };

    const RoomConnection &m_connection;
    mutable std::unordered_map<QString, Entry> m_read;
    mutable QSet<QString> m_guests;
};
