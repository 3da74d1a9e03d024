// The avatars that anybody may take, as the service lists them: addresses and built-in references.
#pragma once

#include "services/ServiceApi.h"

#include <QStringList>

class AvatarCatalog
{
public:
    // Loads a picture anew in place of the one that is kept.
    using PrecacheRemoteFile = std::function<Task<>(QString address)>;

    AvatarCatalog(Clock &clock, ServiceApi &api, PrecacheRemoteFile precacheRemoteFile);

    // The list is kept for five minutes. When it can't be fetched, the last known one is given, or none.
    Task<QStringList> fetchAvatarCatalog(bool force = false);

    // Loads the shown pictures anew as well. Empty when the list can't be fetched.
    Task<QStringList> refreshAvatarCatalog(QStringList shownReferences);

private:
    Clock &m_clock;
    ServiceApi &m_api;
    const PrecacheRemoteFile m_precacheRemoteFile;
    QStringList m_references;
    std::optional<Clock::Duration> m_fetchedAt;
};
