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
        // The browser's request, which must still be answered with a page that tells how the sign-in ended
        std::optional<LoopbackServer::Visit> browser = {};
    };

    // Called when the browser brings a refusal that doesn't prove that it comes from the company, as any page can send
    // one. The message is the sentence to show, if any.
    using OnUnprovenRefusal = std::function<void(const QString &message)>;

    IdentityProvider() = default;
    Q_DISABLE_COPY_MOVE(IdentityProvider)
    virtual ~IdentityProvider() = default;

    virtual QString name() const = 0; // as the service calls it
    virtual QList<quint16> ports() const = 0; // where the browser may come back; the first free one is used

    // The address of the page that the browser has to open. The company sends `secret` back with its answer, so that no
    // other page can pretend to answer this attempt.
    virtual QString authorizationAddress(const QString &returnAddress, const QString &secret) const = 0;

    // Waits for the browser, answers it, and reads what it brings.
    virtual Task<Authorization> authorize(LoopbackServer &server, QString secret, OnUnprovenRefusal onRefusal) = 0;
};
