// Whether a display name belongs to a registered account, as the service knows it.
#pragma once

#include "base/Enumerations.h"
#include "services/ServiceApi.h"

#include <QHash>

struct RegisteredNameRecord {
    QString displayName;
    RegistrationType accountType = RegistrationType::Registered;
    bool isValid = true; // else nobody can comment on profiles under this name
};

class RegisteredNames
{
public:
    RegisteredNames(Clock &clock, ServiceApi &api) : m_clock(clock), m_api(api) {}

    // Nothing for a name that is not registered, or when the service can't tell. Its answers hold for five minutes.
    Task<std::optional<RegisteredNameRecord>> checkRegisteredName(QString name);

private:
    struct Answer {
        std::optional<RegisteredNameRecord> record;
        Clock::Duration at;
    };

    Clock &m_clock;
    ServiceApi &m_api;
    QHash<QString, Answer> m_answers;
};

// The account type as profiles carry it: "R" registered, "P" premium.
inline QString typeCodeOf(RegistrationType type)
{
    return type == RegistrationType::Premium ? "P" : "R";
}
inline bool isRegisteredTypeCode(const QString &code)
{
    return code == "R" || code == "P";
}
