#include "OpenProfile.h"

#include "base/Identity.h"

OpenProfile::OpenProfile(const ProfileNeeds &needs, const RoomController &room, const QString &name,
                         const QString &identity, bool isOwn)
    : m_needs(needs), m_name(name), m_person{userIdFromIdentity(identity).value_or(0), identity, name}, m_isOwn(isOwn),
      m_viewer{room.displayName(), room.localUser()->localAccountType(), room.localUser()->localProfileKey()},
      m_people(needs, needs.sessionStore, needs.showcases, room.displayName())
{
    reload();
}

const UserProfile &OpenProfile::profile() const
{
    static const UserProfile unknown;
    return m_profile ? *m_profile : unknown;
}

QString OpenProfile::picture() const
{
    return profile().pictureName.isEmpty() ? QString() : m_needs.api.addresses().profilePhoto(profile().pictureName);
}

// Loads whatever is missing. When the profile fails, its photos and people have mostly failed, too.
void OpenProfile::reload()
{
    m_loading.restart(load());
    if (!m_photos)
        reloadPhotos();
    if (!m_hasPeople)
        m_loadingPeople.restart(loadPeople());
}

Task<> OpenProfile::load()
{
    m_isLoading = true;
    m_errorKey.clear();
    Q_EMIT changed();
    try {
        const auto profile = co_await m_needs.profiles.fetchRegisteredProfile(m_name);
        if (profile && isProfileUsable(*profile, m_needs.clock))
            m_profile = profile;
        else
            m_errorKey = "profile.view.not_found";
    } catch (const FailureError &) {
        m_errorKey = "profile.view.load_failed";
    }
    m_isLoading = false;
    Q_EMIT changed();
    if (m_profile)
        co_await resolveCommenterIdentity();
}

// Only people with a registered name can comment. The user's name comes from the room, on his own
// profile from the profile.
Task<> OpenProfile::resolveCommenterIdentity()
{
    const QString token = co_await m_needs.sessionStore.readSessionToken();
    Commenter user{m_viewer.name, m_viewer.accountType};
    if (m_isOwn)
        user = {profile().displayName, typeCodeOf(profile().accountType),
                profile().editKey().isEmpty() ? m_viewer.editKey : profile().editKey()};
    if (token.isEmpty() || user.name.trimmed().isEmpty())
        co_return;
    if (!isRegisteredTypeCode(user.accountType)) {
        const auto record = co_await m_needs.names.checkRegisteredName(user.name);
        if (!record || !record->isValid)
            co_return;
        user = {record->displayName.isEmpty() ? user.name : record->displayName, typeCodeOf(record->accountType)};
    }
    m_user = user;
    Q_EMIT commenterChanged();
}

void OpenProfile::reloadPhotos()
{
    m_loadingPhotos.restart(loadPhotos());
}

Task<> OpenProfile::loadPhotos()
{
    m_arePhotosLoading = true;
    Q_EMIT photosChanged();
    try {
        m_photos = co_await m_needs.profiles.fetchProfileGallery(m_name);
        m_havePhotosFailed = false;
    } catch (const FailureError &) {
        m_havePhotosFailed = true;
    }
    m_arePhotosLoading = false;
    Q_EMIT photosChanged();
}

QVariantList OpenProfile::photos() const
{
    QVariantList photos;
    for (const ProfileGalleryImage &photo : m_photos.value_or(QList<ProfileGalleryImage>()))
        photos << QVariant::fromValue(photo);
    return photos;
}

PhotoComments *OpenProfile::comments(double photoId)
{
    auto &comments = m_comments[qint64(photoId)];
    if (!comments) {
        comments = std::make_unique<PhotoComments>(m_needs, qint64(photoId), m_user);
        QQmlEngine::setObjectOwnership(comments.get(), QQmlEngine::CppOwnership);
        connect(this, &OpenProfile::commenterChanged, comments.get(), &PhotoComments::updateRights);
    }
    return comments.get();
}

bool OpenProfile::isSending() const
{
    const auto isBusy = [](const auto &photo) { return photo.second->isSending() || photo.second->isDeleting(); };
    return std::ranges::any_of(m_comments, isBusy);
}

// When this fails, the rest of the profile is still worth showing.
Task<> OpenProfile::loadPeople()
{
    if (m_person.userId < 1)
        co_return;
    co_await m_needs.changes.settled(ShowcasePeople::matter); // else it may show him as he was before that
    try {
        const ShowcaseProfile showcase = co_await m_needs.showcases.fetchGiftShowcase(m_person);
        m_people.show(showcase);
        m_hasPeople = true;
        Q_EMIT socialChanged();
    } catch (const FailureError &) {
    }
}
