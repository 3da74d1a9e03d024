#pragma once

#include "account/IdentityProvider.h"
#include "base/Translations.h"
#include "services/ServiceAddresses.h"

// Signs in with Apple, which posts its answer to a page of the service. That page sends the browser on to this program.
class AppleSignIn : public IdentityProvider
{
public:
    AppleSignIn(const ServiceAddresses &addresses, const Translations &texts, QString origin, QString clientId);

    QString name() const override { return "apple"; }
    QList<quint16> ports() const override { return {8082}; } // the service's page sends the browser to this port only
    QString authorizationAddress(const QString &returnAddress, const QString &secret) const override;
    Task<Authorization> authorize(LoopbackServer &server, QString secret, OnUnprovenRefusal onRefusal) override;

private:
    void answerRefusal(const LoopbackServer::Visit &visit, const OnUnprovenRefusal &onRefusal) const;

    const ServiceAddresses &m_addresses;
    const Translations &m_texts;
    const QString m_origin;
    const QString m_clientId;
};

// Returns an empty text when the token can't be read.
QString appleUserIdFromToken(const QString &idToken);
