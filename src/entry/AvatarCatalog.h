// The avatars that anybody may take, as the service lists them: addresses and built-in references.
#pragma once

#include "services/ServiceApi.h"
#include "ui/Pictures.h"

#include <QStringList>

class AvatarCatalog
{
public:
    AvatarCatalog(Clock &clock, ServiceApi &api, Pictures &pictures);

    // The list is kept for five minutes. When it can't be fetched, the last known one is given, or none.
    Task<QStringList> fetchAvatarCatalog(bool force = false);

    // Fetches the list and also the shown pictures anew. Empty when the list can't be fetched.
    Task<QStringList> refreshAvatarCatalog(QStringList shownReferences);

private:
    Clock &m_clock;
    ServiceApi &m_api;
    Pictures &m_pictures;
    QStringList m_references;
    std::optional<Clock::Duration> m_fetchedAt;
};
