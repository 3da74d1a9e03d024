/*
 * Holds what the user edits in the profile dialog, and passes it to the saved profiles when he
 * joins, saves or picks a saved name. Joining and saving first send the name through validName,
 * which shows a notice when it refuses. There is one notice at a time, and a timer closes it. The
 * further dialogs run in m_asking and the loading of avatars in m_refreshing, so the two don't
 * replace each other. Changes reach the view through the one signal changed().
 */
#include "PreJoinProfile.h"

PreJoinProfile::PreJoinProfile(const Ui &ui, RoomSummary room, SavedProfiles &profiles, AvatarCatalog &catalog)
    : m_ui(ui), m_room(std::move(room)), m_profiles(profiles), m_catalog(catalog),
      m_savedProfiles(profiles.loadSavedProfiles())
{
    const SavedProfile last = profiles.lastIdentity();
    m_name = last.name;
    m_avatar = last.avatar;
}

QVariantList PreJoinProfile::savedProfiles() const
{
    QVariantList list;
    for (const SavedProfile &profile : m_savedProfiles)
        list << QVariant::fromValue(profile);
    return list;
}

QStringList PreJoinProfile::avatars() const
{
    return m_avatars.isEmpty() ? QStringList(defaultAvatar()) : m_avatars;
}

void PreJoinProfile::setName(const QString &name)
{
    m_name = filterDisplayNameInput(name);
    // Tests the text as it was typed, since m_name has already been filtered. The early return
    // loses no signal, as showDialogNotice emits changed() itself.
    if (name.contains(nameEmojiPattern()))
        return showDialogNotice(m_ui.text("login.profile.name_emoji"), Fault);
    Q_EMIT changed();
}

void PreJoinProfile::setAvatar(const QString &avatar)
{
    m_avatar = avatar;
    Q_EMIT changed();
}

std::optional<QString> PreJoinProfile::validName()
{
    const QString name = normalizeDisplayName(m_name);
    // Both forms are checked. If only the normalized one were, a name that is too long would pass
    // in its shortened form, and the user would enter under a name that he didn't type.
    QString fault = validateDisplayName(m_name); // normalizing cuts what is too long
    if (fault.isEmpty())
        fault = validateDisplayName(name);
    if (fault.isEmpty())
        return name;
    showDialogNotice(m_ui.text(fault), Fault);
    return {};
}

QVariant PreJoinProfile::joinWithProfile()
{
    const auto name = validName();
    if (!name)
        return {};
    const SavedProfile profile{*name, m_avatar};
    m_profiles.storeLastIdentity(profile);
    return QVariant::fromValue(profile);
}

void PreJoinProfile::saveProfileFromDialog()
{
    const auto name = validName();
    if (!name)
        return;
    // Puts the normalized name into the field, so that the user sees what is being saved.
    setName(*name);
    const SavedProfile profile{*name, m_avatar};
    // Comes before the list is changed, so this identity is offered next time even if saving to
    // the list fails.
    m_profiles.storeLastIdentity(profile);
    if (!m_profiles.upsertSavedProfile(profile)) {
        showDialogNotice(m_ui.text("admin.settings_save_failed"), Fault);
        return;
    }
    m_savedProfiles = m_profiles.loadSavedProfiles();
    showDialogNotice(m_ui.text("login.profile.saved_success"), Success);
}

void PreJoinProfile::showDialogNotice(const QString &text, NoticeKind kind)
{
    m_notice = text;
    m_noticeKind = kind;
    // Replaces the timer of the notice before, which could otherwise close this one too early.
    m_noticeTimer = m_ui.clock.after(Notices::readingTime(text), [this] { closeNotice(); });
    Q_EMIT changed();
}

void PreJoinProfile::closeNotice()
{
    m_noticeTimer.reset();
    m_notice.clear();
    Q_EMIT changed();
}

void PreJoinProfile::openSavedNamesDialog()
{
    if (m_savedProfiles.isEmpty())
        showDialogNotice(m_ui.text("login.profile.no_saved_names"), Information);
    else
        m_asking.restart(askSavedNames());
}

Task<> PreJoinProfile::askSavedNames()
{
    const QVariantMap values{{"profile", QVariant::fromValue(this)}};
    const auto answer = co_await m_ui.dialogs.showAppDialog("SavedNamesDialog", values);
    if (!answer)
        co_return;
    const QVariantMap choice = answer->toMap();
    const auto profile = choice.value("profile").value<SavedProfile>();
    // The dialog gives the same kind of answer for both actions: a profile, and "remove" when it
    // is to be deleted and not used.
    if (choice.value("remove").toBool()) {
        co_await deleteSavedProfile(profile);
        co_return;
    }
    m_name = profile.name;
    m_avatar = profile.avatar.isEmpty() ? defaultAvatar() : profile.avatar;
    m_profiles.storeLastIdentity({m_name, m_avatar});
    Q_EMIT changed();
    Q_EMIT nameWanted();
}

// Takes the profile by value, as it is still needed after the user has answered the question.
Task<> PreJoinProfile::deleteSavedProfile(SavedProfile profile)
{
    const Question question{.title = "login.profile.delete_title",
                            .text = "login.profile.delete_confirm",
                            .cancel = "login.profile.cancel",
                            .confirm = "login.profile.delete",
                            .values = {{"name", profile.name}},
                            .isDangerous = true};
    const bool isConfirmed = co_await m_ui.ask(question);
    if (!isConfirmed)
        co_return;
    if (!m_profiles.deleteSavedProfile(profile)) {
        showDialogNotice(m_ui.text("admin.settings_save_failed"), Fault);
        co_return;
    }
    m_savedProfiles = m_profiles.loadSavedProfiles();
    // Only the name is cleared when it was the deleted one; the avatar stays chosen.
    if (m_name == profile.name)
        m_name.clear();
    showDialogNotice(m_ui.text("login.profile.deleted_success"), Success);
}

void PreJoinProfile::openAvatarPicker()
{
    m_asking.restart(pickAvatar());
}

Task<> PreJoinProfile::pickAvatar()
{
    // The dialog doesn't wait for the catalog. Until the list arrives, avatars() offers the
    // default one alone, and changed() then brings in the others.
    if (m_avatars.isEmpty() && !m_isRefreshing)
        m_refreshing.run(takeAvatars(m_catalog.fetchAvatarCatalog()));
    const QVariantMap values{{"profile", QVariant::fromValue(this)}};
    const auto picked = co_await m_ui.dialogs.showAppDialog("AvatarPickerDialog", values);
    if (picked)
        setAvatar(picked->toString());
}

void PreJoinProfile::refreshAvatars()
{
    if (!m_isRefreshing)
        m_refreshing.run(takeAvatars(m_catalog.refreshAvatarCatalog(m_avatars)));
}

Task<> PreJoinProfile::takeAvatars(Task<QStringList> avatars)
{
    // Set before the wait, so that pickAvatar and refreshAvatars start no second request
    // meanwhile.
    m_isRefreshing = true;
    Q_EMIT changed();
    m_avatars = co_await std::move(avatars);
    m_isRefreshing = false;
    Q_EMIT changed();
}
