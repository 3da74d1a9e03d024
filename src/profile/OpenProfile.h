// One member's profile while its panel is open: his details, his photos with their comments, and the people who follow
// and like him. Each part is loaded once.
#pragma once

#include "base/ChatText.h"
#include "profile/PhotoComments.h"
#include "profile/ProfileFacts.h"
#include "room/RoomController.h"
#include "ui/DialogState.h"
#include "ui/ShowcasePeople.h"

#include <map>

class OpenProfile : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by ProfileDoor")
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(bool isRightToLeft READ isRightToLeft CONSTANT)
    Q_PROPERTY(bool isOwn READ isOwn CONSTANT)

    Q_PROPERTY(QString name READ name NOTIFY changed)
    Q_PROPERTY(int nameSize READ nameSize NOTIFY changed)
    Q_PROPERTY(QString picture READ picture NOTIFY changed)
    Q_PROPERTY(bool isPremium READ isPremium NOTIFY changed)
    Q_PROPERTY(bool hasMarker READ hasMarker NOTIFY changed) // see ProfileMood
    Q_PROPERTY(QString mood READ mood NOTIFY changed)
    Q_PROPERTY(int moodSize READ moodSize NOTIFY changed)
    Q_PROPERTY(QString about READ about NOTIFY changed)
    Q_PROPERTY(QVariantList cards READ cards NOTIFY changed) // see ProfileFacts.h, also for the next two
    Q_PROPERTY(QVariantList stats READ stats NOTIFY changed)
    Q_PROPERTY(QVariantList links READ links NOTIFY changed)

    Q_PROPERTY(ShowcasePeople *people READ people NOTIFY socialChanged) // null when the service doesn't name them
    Q_PROPERTY(bool arePhotosLoading READ arePhotosLoading NOTIFY photosChanged)
    Q_PROPERTY(QString photosError READ photosError NOTIFY photosChanged)
    Q_PROPERTY(QVariantList photos READ photos NOTIFY photosChanged) // each a ProfileGalleryImage

public:
    // `name` is the member's registered name. `identity` is his identity in the room, or the one that a list gave him.
    OpenProfile(const ProfileNeeds &needs, const RoomController &room, const QString &name, const QString &identity,
                bool isOwn);

    bool isKnown() const { return m_profile.has_value(); }
    bool isLoading() const { return m_isLoading; }
    QString errorText() const { return m_errorKey.isEmpty() ? QString() : m_needs.text(m_errorKey); }
    bool isRightToLeft() const { return isMostlyArabic(m_name); }
    bool isOwn() const { return m_isOwn; }

    QString name() const { return removeLoneSurrogates(profile().displayName); }
    int nameSize() const { return profileNameFontSize(profile().displayName); }
    QString picture() const;
    bool isPremium() const { return profile().accountType == RegistrationType::Premium; }
    bool hasMarker() const { return parseProfileMood(profile().mood).hasMarker; }
    QString mood() const { return parseProfileMood(profile().mood).text; }
    int moodSize() const { return moodFontSize(mood()); }
    QString about() const { return profile().about.trimmed(); }
    QVariantList cards() const { return buildProfileFieldCards(m_needs, profile()); }
    QVariantList stats() const { return profileStats(m_needs, m_needs.api.addresses(), profile()); }
    QVariantList links() const { return socialLinks(profile()); }

    ShowcasePeople *people() { return m_hasPeople ? &m_people : nullptr; }
    bool arePhotosLoading() const { return m_arePhotosLoading; }
    QString photosError() const { return m_havePhotosFailed ? m_needs.text("profile.view.photos_failed") : QString(); }
    QVariantList photos() const;
    Q_INVOKABLE PhotoComments *comments(double photoId); // a double, as QML has no 64-bit integers

    Q_INVOKABLE void reload();
    Q_INVOKABLE void reloadPhotos();
    Q_INVOKABLE void openLink(const QUrl &address) { m_needs.links.launchExternalUrl(address); }
    bool isSending() const override;

Q_SIGNALS:
    void changed();
    void socialChanged();
    void photosChanged();
    void commenterChanged();

private:
    const UserProfile &profile() const;
    Task<> load();
    Task<> loadPhotos();
    Task<> loadPeople();
    Task<> resolveCommenterIdentity();

    const ProfileNeeds m_needs;
    const QString m_name;
    const GiftShowcases::Person m_person;
    const bool m_isOwn;
    const Commenter m_viewer; // the user as the room knows him

    std::optional<UserProfile> m_profile;
    bool m_isLoading = false;
    QString m_errorKey;
    std::optional<QList<ProfileGalleryImage>> m_photos;
    bool m_arePhotosLoading = false;
    bool m_havePhotosFailed = false;
    ShowcasePeople m_people;
    bool m_hasPeople = false;
    Commenter m_user; // the user as a commenter, without a name until he may comment
    std::map<qint64, std::unique_ptr<PhotoComments>> m_comments; // by the photo's number
    Scope m_loading;
    Scope m_loadingPhotos;
    Scope m_loadingPeople;
};
