// A company whose page, in the system's browser, tells us who the user is, so that he can sign in to the service.
#pragma once

#include "account/LoopbackServer.h"

#include <QJsonObject>

class IdentityProvider
{
public:
    // What the browser brought back: the credentials for the service, or else the reason why there are none.
    struct Authorization {
        QJsonObject credentials = {};
        QString message = {}; // the sentence to show; empty when the user said no
        std::optional<LoopbackServer::Visit> browser = {}; // it still waits for a page that tells how the sign-in ended
    };

    // Called for a refusal that any page may have sent, with the sentence to show; empty when there is none.
    using Rumour = std::function<void(const QString &message)>;

    IdentityProvider() = default;
    Q_DISABLE_COPY_MOVE(IdentityProvider)
    virtual ~IdentityProvider() = default;

    virtual QString name() const = 0; // as the service calls it
    virtual QList<quint16> ports() const = 0;

    // The page to open. Its answer brings `secret` back, so that no other page can pretend to answer this attempt.
    virtual QString authorizationAddress(const QString &returnAddress, const QString &secret) const = 0;

    // Waits for the browser, answers it, and reads what it brings.
    virtual Task<Authorization> authorize(LoopbackServer &server, QString secret, Rumour rumour) = 0;
};
