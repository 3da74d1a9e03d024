/*
 * Shows the photos of one profile and lets its owner add and delete them. show() sets the owner
 * and fills `m_images` through loadGalleryImages(). Adding and deleting take the same path: the
 * user picks or confirms, `m_results` is asked whether the change is still allowed, and carryOut()
 * runs it under the shared name `photos`. Whether a change took effect is read from the list of
 * photos by idsNow(), and `m_unanswered` remembers an upload whose outcome stayed unknown.
 */
#include "ProfileGalleryEditor.h"

static constexpr QSize largestPhoto(1920, 1080);
static constexpr int jpegQuality = 85;
static const QString photos = "photos"; // for ProfileResults

// The picker and the results are kept by reference and must outlive this object. ProfileEditor
// therefore declares `m_results` before `m_gallery`.
ProfileGalleryEditor::ProfileGalleryEditor(const ProfileNeeds &needs, FilePicker &files, ProfileResults &results)
    : m_needs(needs), m_files(files), m_results(results)
{}

void ProfileGalleryEditor::show(const ProfileOwner &owner)
{
    // Set before the reload, because loadGalleryImages() asks for the photos of `m_owner`.
    m_owner = owner;
    m_images.forget();
    m_images.reload();
}

Task<PagedRows::Page> ProfileGalleryEditor::loadGalleryImages()
{
    const QList<ProfileGalleryImage> images =
        co_await m_needs.profiles.fetchProfileGallery(m_owner.displayName, ProfileService::Newest);
    PagedRows::Page page{.rows = {}, .total = images.size()};
    for (const ProfileGalleryImage &image : images)
        page.rows << PagedRows::Row{image.id, QVariant::fromValue(image)};
    co_return page;
}

// The numbers of the photos in the profile now, or nothing when the service can't tell.
Task<std::optional<QSet<qint64>>> ProfileGalleryEditor::idsNow(ProfileOwner owner)
{
    QSet<qint64> ids;
    try {
        const QList<ProfileGalleryImage> images =
            co_await m_needs.profiles.fetchProfileGallery(owner.displayName, ProfileService::Newest);
        for (const ProfileGalleryImage &image : images)
            ids << image.id;
    } catch (const FailureError &) {
        // An empty set would mean a profile without photos, and erase() would take its photo for
        // deleted.
        co_return std::nullopt;
    }
    co_return ids;
}

// Adding

void ProfileGalleryEditor::addGalleryPhoto()
{
    // Deletions run under `photos` too, so no file is chosen while one is under way.
    if (!m_adding.isRunning() && !m_results.isUnderWay(photos))
        m_adding.run(choosePhoto(m_owner));
}

Task<> ProfileGalleryEditor::choosePhoto(ProfileOwner owner)
{
    const FileWish wish{.title = m_needs.text("profile.gallery.add_title"), .endings = FileWish::pictures()};
    const QString path = co_await m_files.pickFile(wish);
    // Asked after the wait, as the situation can change while the picker is open. `owner` is a
    // copy from before it.
    if (path.isEmpty() || !m_results.mayUpload(owner))
        co_return;
    m_results.carryOut(photos, [this, owner, path] { return uploadGalleryImage(owner, path); },
                       {.done = "profile.success.image_uploaded", .failed = "profile.error.upload_failed"});
}

// When the answer is lost, the photo may have arrived all the same, and sending it again would put it there twice. So
// the list of photos decides whether the upload has worked. Without it nothing is sent, as nobody could tell later.
Task<ChangeResult> ProfileGalleryEditor::uploadGalleryImage(ProfileOwner owner, QString path)
{
    const PictureToSend photo = co_await makePictureToSend(path, largestPhoto, jpegQuality, PictureKind::Jpeg);
    std::optional<Sent> earlier = m_unanswered;
    // The earlier upload matters only if the same person sends the same bytes again; another photo
    // is a new upload.
    if (earlier && (earlier->owner != owner.editKey || earlier->photo != photo.bytes))
        earlier.reset();
    const std::optional<QSet<qint64>> before = co_await idsNow(owner);
    // Nothing was sent this time, but an earlier try with this photo may still have arrived, so
    // the result is then Unknown.
    if (!before)
        co_return ChangeResult{.kind = earlier ? ChangeResult::Unknown : ChangeResult::NotDone};
    ChangeResult result{.kind = ChangeResult::Done};
    // If {4, 7} were there before the earlier try and {4, 7, 9} are now, that photo is taken as
    // arrived: the result stays Done and nothing is sent.
    if (!earlier || (*before - earlier->before).isEmpty()) {
        const FileUpload upload{.address = m_needs.api.addresses().fixedApiUrl("upload_gallery_image"),
                                .fields = {{"ALK", owner.editKey}, {"google_id", owner.googleId}},
                                .name = "gallery_image",
                                .fileName = "photo" + photo.ending,
                                .bytes = photo.bytes};
        Change change;
        change.send = [&] { return m_needs.api.postMultipartFile(upload); };
        change.holds = [&]() -> Task<std::optional<bool>> {
            const std::optional<QSet<qint64>> now = co_await idsNow(owner);
            co_return now ? std::optional(!(*now - *before).isEmpty()) : std::nullopt;
        };
        result = co_await makeChange(m_needs.clock, std::move(change));
    }
    m_unanswered.reset();
    // Kept for the next try with this photo. The early return above leaves an older note in place.
    if (result.kind == ChangeResult::Unknown)
        m_unanswered = Sent{owner.editKey, photo.bytes, *before};
    m_needs.profiles.clear();
    if (result.isDone())
        m_images.reload();
    co_return result;
}

// Deleting

void ProfileGalleryEditor::deleteGalleryImage(qint64 id)
{
    m_deleting.run(askAndDelete(m_owner, id));
}

Task<> ProfileGalleryEditor::askAndDelete(ProfileOwner owner, qint64 id)
{
    const Question question{.title = "profile.gallery.delete_title",
                            .text = "profile.gallery.delete_confirm",
                            .cancel = "profile.gallery.cancel",
                            .confirm = "profile.gallery.delete",
                            .isDangerous = true};
    const bool isSure = co_await m_needs.ask(question);
    // Checked after the question, since the answer may come much later.
    if (!isSure || !m_results.mayChange(owner))
        co_return;
    m_results.carryOut(photos, [this, owner, id] { return erase(owner, id); },
                       {.done = "profile.gallery.delete_success", .failed = "profile.gallery.delete_failed"});
}

Task<ChangeResult> ProfileGalleryEditor::erase(ProfileOwner owner, qint64 id)
{
    const QJsonObject body{{"image_id", id}, {"ALK", owner.editKey}};
    Change change;
    change.tries = 3;
    change.looksWhenRefused = true; // the user may have deleted it on another device
    change.send = [&] { // with one try, as makeChange() repeats it
        return m_needs.api.postJson(m_needs.api.addresses().fixedKitUrl("delete_gallery_image"), body,
                                    ServiceApi::defaultLimit, ServiceApi::once);
    };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const auto ids = co_await idsNow(owner);
        // The photo's absence is what counts, whoever deleted it. Without a list the outcome stays
        // open.
        co_return ids ? std::optional(!ids->contains(id)) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_needs.clock, std::move(change));
    m_needs.profiles.clear();
    // The number is known here, so one row is taken out; after an upload it isn't, and the list is
    // loaded anew.
    if (result.isDone())
        m_images.remove(id);
    co_return result;
}
