// Somebody who has signed in before the test begins.
#pragma once

#include "services/SecureSessionStore.h"
#include "support/DevService.h"

// Stores a session of this account (devservice/README.md lists them), and returns the account's number.
inline qint64 storeSession(SecureSessionStore &store, DevService &service, const QString &account)
{
    const QJsonObject login = service.control("POST", "sessions", {{"account", account}});
    const QJsonValue user = login["user"];
    const qint64 id = user["id"].toInteger();
    store.saveSession(
        login["session_token"].toString(), login["expires_at"].toInteger(),
        {.id = id, .googleId = user["google_id"].toString(), .authProvider = user["auth_provider"].toString()});
    return id;
}
