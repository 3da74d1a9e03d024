/*
 * Offers the "profile" entry for people who have a profile and opens the panel when it is chosen.
 * While a room session lasts, rememberWhoLeaves() collects the registered members who go, so that
 * the entry stays open for them. openUserProfile() first settles the registered name and whether
 * the profile is the user's own, then reports the visit to the service and to the member, and at
 * last shows the panel.
 */
#include "ProfileDoor.h"

#include "base/ChatText.h"
#include "base/Identity.h"

using namespace std::chrono_literals;

ProfileDoor::ProfileDoor(const ProfileNeeds &needs, RoomController &room) : m_needs(needs), m_room(room)
{
    const auto find = [this](const QVariantMap &who) {
        return m_room.participants()->find(who["identity"].toString());
    };
    const auto hasProfile = [this, find](const QVariantMap &who) {
        const ParticipantView *member = find(who);
        // Somebody who is in the room is judged by what he is now. m_left counts only for the
        // absent, as nobody is taken out of it when he comes back.
        return who["hasProfile"].toBool() ||
               (member ? member->isRegistered() : m_left.contains(who["identity"].toString()));
    };
    QObject::connect(&room, &RoomController::sessionChanged, &m_watching, [this] { rememberWhoLeaves(); });
    // The signal tells only of later changes, so the present list of people is watched from here.
    rememberWhoLeaves();
    const auto adapt = [find](DoorEntry &entry, const QVariantMap &who) {
        const ParticipantView *member = find(who);
        entry.color = member && member->isPremium() ? 0xFFA000 : 0x1565C0;
    };
    needs.openers.offer(
        "profile",
        {.icon = "account-circle", .text = "participants.quick.profile", .isOpen = hasProfile, .adapt = adapt},
        [this](const QVariantMap &who) {
            m_panel.restart(openUserProfile(who["identity"].toString(), who["name"].toString()));
        });
}

void ProfileDoor::rememberWhoLeaves()
{
    m_left.clear();
    const Participants *people = m_room.participants();
    const auto remember = [this, people](const QModelIndex &, int first, int last) {
        for (int row = first; row <= last; ++row) {
            // The signal comes before the rows are removed, so their data can still be read.
            // `last` belongs to the range.
            const auto person = people->data(people->index(row), Participants::Participant).value<ParticipantView>();
            if (person.isRegistered())
                m_left.insert(person.identity);
        }
    };
    QObject::connect(people, &Participants::rowsAboutToBeRemoved, &m_watching, remember);
}

Task<> ProfileDoor::openUserProfile(QString identity, QString name)
{
    // Menus show a cleaned version of a member's name, but the service finds his profile only by the original. Lists of
    // accounts name him as his account does, whatever he calls himself in the room.
    const bool isPresent = m_room.session().connection().find(identity) != nullptr;
    const QString original = m_room.session().names().knownNameForIdentity(identity);
    if (name.isEmpty() || sanitizeSingleLine(original) == sanitizeSingleLine(name))
        name = original;
    const auto account = co_await m_needs.sessionStore.loadSavedAccount();
    const bool isOwn = account && account->id > 0 && userIdFromIdentity(identity) == account->id;

    // It has a scope of its own, so opening another profile, which restarts m_panel, doesn't touch
    // it. The visit is recorded for his own profile and for absent members, too; only the notice
    // below is limited.
    m_recording.run(recordProfileView(name));
    if (isPresent && !isOwn)
        sendProfileViewNotice(identity, name);
    auto profile = std::make_unique<OpenProfile>(m_needs, m_room, name, identity, isOwn);
    co_await DialogState::show(m_needs, "FloatingProfilePanel", "profile", std::move(profile));
}

Task<> ProfileDoor::recordProfileView(QString name)
{
    const QString token = co_await m_needs.sessionStore.readSessionToken();
    if (token.isEmpty())
        co_return;
    const QJsonObject body{{"session_token", token}, {"profile_name", name}};
    // A repeated request could count the visit twice.
    co_await m_needs.api.postJson(m_needs.api.addresses().fixedApiUrl("record_profile_view"), body, 8s,
                                  ServiceApi::once);
}

// Tells the member in his chat that the user looks at his profile.
void ProfileDoor::sendProfileViewNotice(const QString &identity, const QString &name)
{
    const LocalUser &user = *m_room.localUser();
    // isOwn needs a saved account. This keeps a user without one from sending the notice to
    // himself.
    if (identity == user.localIdentity())
        return;
    const QJsonObject notice{{"type", "chat"},
                             {"action", "profile_view"},
                             {"viewerName", user.displayName()},
                             {"viewerIdentity", user.localIdentity()},
                             {"targetName", name}};
    m_room.session().messages().send(notice, {identity});
}
