// How the room's records stand right now, for whoever waits for an answer in vain or acts on what may be old. Nothing when
// the service doesn't answer, or doesn't show them to this user.
#pragma once

#include "admin/PanelRecords.h"

class RoomRecords
{
public:
    RoomRecords(const Translations &texts, const ModerationCalls &calls) : m_texts(texts), m_calls(calls) {}

    Task<std::optional<QList<MuteRecord>>> mutes() const; // those in force
    Task<std::optional<QList<BanRecord>>> bans(BanKind kind) const;
    Task<std::optional<QList<RoomMember>>> members() const; // with the staff

    // The code of the network from which somebody came
    Task<std::optional<QString>> networkOf(qint64 userId) const;

private:
    Task<std::optional<QJsonValue>> section(QString name) const;

    const Translations &m_texts;
    const ModerationCalls &m_calls;
};
