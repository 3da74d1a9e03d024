/*
 * Makes a new PreJoinProfile for each question, hands it over to the dialog, and turns the answer
 * back into a SavedProfile, or into nothing without an answer.
 */
#include "ProfileChoice.h"

ProfileChoice::ProfileChoice(const Ui &ui, SavedProfiles &profiles, AvatarCatalog &catalog)
    : m_ui(ui), m_profiles(profiles), m_catalog(catalog)
{}

Task<std::optional<SavedProfile>> ProfileChoice::showPreJoinDialog(RoomSummary room)
{
    auto profile = std::make_unique<PreJoinProfile>(m_ui, room, m_profiles, m_catalog);
    const auto choice = co_await DialogState::show(m_ui, "PreJoinProfileDialog", "profile", std::move(profile));
    co_return choice ? std::optional(choice->value<SavedProfile>()) : std::nullopt;
}
