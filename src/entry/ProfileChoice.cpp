#include "ProfileChoice.h"

ProfileChoice::ProfileChoice(Clock &clock, const Translations &texts, Dialogs &dialogs, SavedProfiles &profiles,
                             AvatarCatalog &catalog)
    : m_clock(clock), m_texts(texts), m_dialogs(dialogs), m_profiles(profiles), m_catalog(catalog)
{
}

Task<std::optional<SavedProfile>> ProfileChoice::showPreJoinDialog(RoomSummary room)
{
    m_asked = std::make_unique<PreJoinProfile>(room, m_clock, m_texts, m_dialogs, m_profiles, m_catalog);
    const QVariantMap values{{"profile", QVariant::fromValue(m_asked.get())}};
    const auto choice = co_await m_dialogs.showAppDialog("PreJoinProfileDialog", values);
    co_return choice ? std::optional(choice->value<SavedProfile>()) : std::nullopt;
}
