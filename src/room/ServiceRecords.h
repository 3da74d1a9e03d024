// What the service says of each participant, in the media server's record of him (his metadata). He can't
// change it, so this is what rights and labels go by; what he says of himself comes second.
#pragma once

#include "room/MuteStatus.h"

#include <QSet>

#include <unordered_map>

class RoomConnection;

struct ServiceRecord {
    bool exists = false; // false: the service says nothing of him
    std::optional<int> role;
    qint64 userId = 0;
    QString googleId; // of his account; the service's calls about him want it
    QString displayName;
    bool isGuest = false;
    MuteStatus mutes;

    // His account's profile
    QString accountType; // "P" premium, "R" registered, empty for others
    QString mood;
    QString nameBackground;
    bool isReseller = false;
};

ServiceRecord readServiceRecord(const QString &metadata, const QString &identity);

class ServiceRecords
{
public:
    explicit ServiceRecords(const RoomConnection &connection) : m_connection(connection) {}

    // Valid until the next call.
    const ServiceRecord &of(const QString &identity) const;

    // Also of somebody who has left: his messages are still there, with what can be done for him.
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
