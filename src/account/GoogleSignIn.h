/*
 * Declares the sign-in with Google, which turns the browser's visit into an ID token by way of the
 * service's API.
 */
#pragma once

#include "account/IdentityProvider.h"
#include "base/Translations.h"
#include "services/ServiceApi.h"

class GoogleSignIn : public IdentityProvider
{
public:
    GoogleSignIn(ServiceApi &api, const Translations &texts, QString origin, QString clientId);

    QString name() const override { return "google"; }
    QList<quint16> ports() const override { return {8080, 8081, 8082, 8083}; }
    QString authorizationAddress(const QString &returnAddress, const QString &secret) const override;
    Task<Authorization> authorize(LoopbackServer &server, QString secret, OnUnprovenRefusal onRefusal) override;

private:
    Task<Authorization> exchangeGoogleCode(QString code, QString returnAddress);

    /* Kept by reference, as are the texts, so both must outlive this object and its running tasks. */
    ServiceApi &m_api;
    const Translations &m_texts;
    const QString m_origin;
    const QString m_clientId;
};
