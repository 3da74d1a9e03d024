// Requests about the stickers that the service keeps for an account. They hold nothing of a room, so a copy carries on what
// the user has ordered there after he has left it.
#pragma once

#include "services/Change.h"
#include "ui/CopiedPicture.h"

class StickerCalls
{
public:
    StickerCalls(Clock &clock, ServiceApi &api, const QString &token) : m_clock(clock), m_api(api), m_token(token) {}

    // Their addresses. Nothing when the service hasn't told them.
    Task<std::optional<QStringList>> list() const;

    Task<ChangeResult> keep(QString address) const;
    Task<ChangeResult> erase(QString address) const;

    struct Upload {
        ChangeResult result;
        QString address = {}; // of the new sticker
    };
    // After a lost answer the new one is found by what there was `before`.
    Task<Upload> upload(CopiedPicture picture, std::optional<QStringList> before) const;

private:
    Task<ApiReply> post(QString call, QString address, int tries) const;
    Task<ChangeResult> change(QString call, QString address, bool isWanted) const;

    Clock &m_clock;
    ServiceApi &m_api;
    QString m_token;
};
