// The avatars that the service offers to everybody. Each is an address, or the name of a picture that comes with the
// program.
#pragma once

#include "services/ServiceApi.h"
#include "ui/Pictures.h"

#include <QStringList>

class AvatarCatalog
{
public:
    AvatarCatalog(Clock &clock, ServiceApi &api, Pictures &pictures);

    // Asks the service unless the known list is younger than five minutes. When the service doesn't answer, the result
    // is the known list, which may be empty.
    Task<QStringList> fetchAvatarCatalog(bool force = false);

    // Loads the list and the shown pictures anew. Agreed: the known list is lost when the service doesn't answer. Then
    // the result is empty, and the user can only choose the default avatar.
    Task<QStringList> refreshAvatarCatalog(QStringList shownReferences);

private:
    Clock &m_clock;
    ServiceApi &m_api;
    Pictures &m_pictures;
    QStringList m_references;
    std::optional<Clock::Duration> m_fetchedAt;
};
