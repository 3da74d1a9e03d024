/*
 * Lets the user edit his own profile: it fills the form from the service, saves the texts and
 * uploads a new picture. Texts and picture are two separate matters in m_results, and loading
 * waits until both are settled. The tasks carry their own copy of the owner, because m_owner may
 * be another account by the time an answer comes, and they compare edit keys before they change
 * what is shown. Texts that couldn't be saved after the form was closed wait in m_unsaved for the
 * next load.
 */
#include "ProfileEditor.h"

#include "base/ChatText.h"
#include "base/FormMerge.h"

static constexpr QSize largestPicture(800, 800);
static constexpr int jpegQuality = 85;

ProfileEditor::ProfileEditor(const ProfileNeeds &needs, FilePicker &files, RoomController &room)
    : m_needs(needs), m_files(files), m_room(room), m_results(m_needs), m_form(needs.texts),
      m_gallery(needs, files, m_results)
{
    connect(&m_form, &ProfileForm::changed, this, &ProfileEditor::changed);
    connect(&needs.changes, &AccountChanges::changed, this, &ProfileEditor::changed);
    const auto isRegistered = [&room](const QVariantMap &) { return room.localUser()->hasRegisteredName(); };
    const auto color = [&room](DoorEntry &shown, const QVariantMap &) {
        shown.color = accentForAccountType(room.localUser()->localAccountType() == "P");
    };
    needs.openers.offer("profile_editor",
                        {.icon = "manage-accounts",
                         .text = "participants.local.manage_profile",
                         .isOpen = isRegistered,
                         .adapt = color},
                        [this](const QVariantMap &) { m_dialog.restart(showProfileEditor()); });
}

Task<> ProfileEditor::showProfileEditor()
{
    const LocalUser &user = *m_room.localUser();
    // Read once for each opening. The editor goes on with this owner even when the room is lost.
    m_owner = {user.displayName(), user.localProfileKey(), user.localGoogleId()};
    m_accountType = user.localAccountType();
    reload();
    m_gallery.show(m_owner);
    m_results.setEditorOpen(true);
    // It stays when the room is lost: he may be writing, and saving doesn't need the room.
    const QVariantMap values{{"editor", QVariant::fromValue(this)}, {"outlastsPage", true}};
    // This waits until the dialog is closed, so m_dialog.isRunning() tells save() whether the
    // editor is still open.
    co_await m_needs.dialogs.showAppDialog("ProfileEditorScreen", values);
    m_results.setEditorOpen(false);
}

// Loading

void ProfileEditor::reload()
{
    // While this is false, saveProfile() does nothing, so the emptied form can't be saved over the
    // real profile.
    m_isKnown = false;
    m_form.load({}); // the last profile may have been another account's
    m_errorText.clear();
    m_loading.restart(loadEditorProfile());
    Q_EMIT changed();
}

QString ProfileEditor::displayName() const
{
    return removeLoneSurrogates(m_owner.displayName);
}

// Answers nothing when the service sends the profile without what its owner may change.
Task<std::optional<UserProfile>> ProfileEditor::fetchProfile(ProfileOwner owner)
{
    if (owner.editKey.isEmpty())
        co_return std::nullopt;
    auto profile =
        co_await m_needs.profiles.fetchRegisteredProfile(owner.displayName, ProfileService::Newest, owner.editKey);
    if (profile && profile->own.isEmpty())
        profile.reset();
    co_return profile;
}

// For callers to whom a failure and a missing profile are the same. mergeAndSave() calls
// fetchProfile() itself when it needs the reason of the failure. The owner is passed by value, as
// m_owner may change during the wait.
Task<std::optional<UserProfile>> ProfileEditor::profileNow(ProfileOwner owner)
{
    try {
        co_return co_await fetchProfile(owner);
    } catch (const FailureError &) {
        co_return std::nullopt;
    }
}

QString ProfileEditor::addressOf(const QString &picture) const
{
    // An empty name stays empty, so that no address is built for a picture that doesn't exist.
    return picture.isEmpty() ? QString() : m_needs.api.addresses().profilePhoto(picture);
}

Task<> ProfileEditor::loadEditorProfile()
{
    // The user may have closed the editor a moment ago while it was saving. Loading now could bring the
    // profile as it was before.
    co_await m_needs.changes.settled(ProfileResults::matter(texts));
    co_await m_needs.changes.settled(ProfileResults::matter(picture));
    const auto profile = co_await profileNow(m_owner);
    if (profile) {
        // take() also removes the kept texts, so they come back into the form only once.
        m_form.load(profile->own, m_unsaved.take(m_owner.editKey));
        m_pictureAddress = addressOf(profile->pictureName);
        m_isKnown = true;
    } else {
        m_errorText = m_needs.text("profile.error.load_failed");
        if (m_owner.editKey.isEmpty())
            m_errorText += u' ' + m_needs.text("profile.error.alk_missing");
    }
    Q_EMIT changed();
}

// Texts

void ProfileEditor::saveProfile()
{
    if (m_form.isTooLong())
        return m_needs.refuse("common.text_too_long");
    if (!m_isKnown || isSaving() || !m_results.mayChange(m_owner))
        return;
    const QJsonObject wanted = m_form.content();
    // All of this is copied now, as the form may hold another account's profile by the time save()
    // needs it.
    const auto send = [this, owner = m_owner, loaded = m_form.loaded(), wanted, entered = m_form.unsaved()] {
        return save(owner, loaded, wanted, entered);
    };
    m_form.setSaved(wanted);
    m_results.carryOut(texts, send,
                       {.done = "profile.success.saved",
                        .failed = "profile.error.save_failed",
                        .refused = "profile.error.save_error"});
}

// By its end, somebody else may be signed in and have his own profile in the form.
Task<ChangeResult> ProfileEditor::save(ProfileOwner owner, QJsonObject loaded, QJsonObject wanted,
                                       QHash<QString, QString> entered)
{
    const ChangeResult result = co_await mergeAndSave(owner, loaded, wanted);
    // Done after a failure, too: when the answer was lost, the service may have saved the texts
    // all the same.
    m_needs.profiles.clear();
    const bool isHis = owner.editKey == m_owner.editKey;
    // Only then does he still have his texts before him. If he has closed the editor, changed the
    // account or is loading the profile again, they are kept under his key for
    // loadEditorProfile().
    const bool isStillShown = isHis && m_dialog.isRunning() && m_isKnown;
    if (!result.isDone() && !isStillShown)
        m_unsaved[owner.editKey] = entered;
    // A failure takes back the mark that saveProfile() set in advance. After a success the base
    // for the next merge is `wanted`, which he saw in the form, and not the merged texts, which
    // may hold changes from another device that he hasn't seen.
    if (!result.isDone() && isHis)
        m_form.setSaved({});
    else if (isHis)
        m_form.setLoaded(wanted);
    co_return result;
}

// Saving replaces the whole profile, and the user may have changed it on another device meanwhile.
Task<ChangeResult> ProfileEditor::mergeAndSave(ProfileOwner owner, QJsonObject loaded, QJsonObject wanted)
{
    ChangeResult nothing{ChangeResult::NotDone};
    std::optional<UserProfile> present;
    try {
        present = co_await fetchProfile(owner);
    } catch (const FailureError &error) {
        nothing.reply.failure = error.failure;
    }
    // Without the present texts nothing is sent, as replacing the profile blindly could undo
    // changes made elsewhere. The result is NotDone, with the reason if there was a failure.
    if (!present)
        co_return nothing;
    const QJsonObject before = ProfileForm::fieldsOf(present->own);
    const QJsonObject merged = FormMerge{loaded, wanted, before}.merged();
    QJsonObject question = merged;
    // The key goes only into this copy. `merged` keeps nothing but the profile's fields, as
    // `holds` compares it with the fields that the service has afterwards.
    question["ALK"] = owner.editKey;
    Change change;
    change.tries = 3; // saving the same texts twice is harmless
    change.send = [&] { // with one try, as makeChange() repeats it
        return m_needs.api.postJson(m_needs.api.addresses().fixedKitUrl("update_profile"), question,
                                    ServiceApi::defaultLimit, ServiceApi::once);
    };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const auto now = co_await profileNow(owner);
        co_return now ? std::optional(hasTaken(merged, before, ProfileForm::fieldsOf(now->own))) : std::nullopt;
    };
    co_return co_await makeChange(m_needs.clock, std::move(change));
}

// The picture

void ProfileEditor::pickAndUploadProfilePicture()
{
    if (!isUploadingPicture())
        m_choosing.restart(choosePicture(m_owner));
}

Task<> ProfileEditor::choosePicture(ProfileOwner owner)
{
    const auto source = co_await m_needs.dialogs.showAppDialog("ProfilePictureSheet");
    if (!source)
        co_return;
    const FileWish wish{.title = m_needs.text("profile.image.change_title"), .endings = FileWish::pictures()};
    const QString path = co_await m_files.pickFile(wish);
    // Two dialogs have been open since the first check, so an upload may have begun meanwhile.
    if (path.isEmpty() || isUploadingPicture() || !m_results.mayUpload(owner))
        co_return;
    m_pickedPicture = QUrl::fromLocalFile(path);
    m_results.carryOut(picture, [this, owner, path] { return uploadProfilePicture(owner, path); },
                       {.done = "profile.image.upload_success", .failed = "profile.error.upload_failed"});
}

Task<ChangeResult> ProfileEditor::uploadProfilePicture(ProfileOwner owner, QString path)
{
    const PictureToSend picture = co_await makePictureToSend(path, largestPicture, jpegQuality, PictureKind::Jpeg);
    const FileUpload upload{.address = m_needs.api.addresses().fixedApiUrl("upload_profile_image"),
                            .fields = {{"ALK", owner.editKey}, {"google_id", owner.googleId}},
                            .name = "profile_image",
                            .fileName = "profile" + picture.ending,
                            .bytes = picture.bytes};
    const auto before = co_await profileNow(owner); // the picture on the screen may be older, when an answer was lost
    QString name;
    Change change;
    change.send = [&] { return m_needs.api.postMultipartFile(upload); };
    // If the picture was "a.jpg" before and is "b.jpg" now, the upload has arrived; if it is still
    // "a.jpg", it hasn't. When either profile couldn't be loaded, there is nothing to compare and
    // the question stays open.
    change.holds = [&]() -> Task<std::optional<bool>> {
        const auto profile = co_await profileNow(owner);
        if (profile)
            name = profile->pictureName;
        co_return (profile && before) ? std::optional(name != before->pictureName) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_needs.clock, std::move(change));
    m_needs.profiles.clear();
    // The name in the reply comes first. If the reply has none, because it was lost, the one that
    // `holds` found in the profile is used; if `holds` didn't run either, the name is empty.
    if (result.isDone())
        applyUploadedPicture(owner, result.reply.json["filename"].toString(name));
    co_return result;
}

// The service may answer without a file name; then it has kept the old one.
void ProfileEditor::applyUploadedPicture(const ProfileOwner &owner, const QString &name)
{
    if (name.isEmpty())
        return;
    // The editor and the room may belong to different accounts by now, so each is compared with
    // the owner of the picture on its own.
    if (m_owner.editKey == owner.editKey)
        m_pictureAddress = m_needs.api.addresses().profilePhoto(name);
    // Shows the new picture to the others in the room, too.
    if (LocalUser &user = *m_room.localUser(); user.localProfileKey() == owner.editKey)
        user.setLocalPhotoName(name);
}
