// Asks the service how its records of the room stand now: after a lost answer, or before a decision that old data could
// mislead. The functions return nothing when the service doesn't answer, or doesn't show the records to this user.
#pragma once

#include "admin/PanelRecords.h"

class RoomRecords
{
public:
    RoomRecords(const Translations &texts, const ModerationCalls &calls) : m_texts(texts), m_calls(calls) {}

    Task<std::optional<QList<MuteRecord>>> mutes() const; // only those in force
    Task<std::optional<QList<BanRecord>>> bans(BanKind kind) const;
    Task<std::optional<QList<RoomMember>>> members() const; // including the staff

    // The code of the network that the service has noted for this account
    Task<std::optional<QString>> networkOf(qint64 userId) const;

private:
    Task<std::optional<QJsonValue>> section(QString name) const;

    const Translations &m_texts;
    ModerationCalls m_calls;
};
