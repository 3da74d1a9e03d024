// The photos in the user's own profile. He can add photos and delete them. It is a part of ProfileEditor.
#pragma once

#include "platform/FilePicker.h"
#include "profile/ProfileNeeds.h"
#include "profile/ProfileResults.h"
#include "ui/PagedRows.h"
#include "ui/PictureToSend.h"

class ProfileGalleryEditor : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a part of ProfileEditor")
    // Each a ProfileGalleryImage; one without a number can't be deleted
    Q_PROPERTY(PagedRows *images READ images CONSTANT)

public:
    ProfileGalleryEditor(const ProfileNeeds &needs, FilePicker &files, ProfileResults &results);

    PagedRows *images() { return &m_images; }

    void show(const ProfileOwner &owner);
    Q_INVOKABLE void addGalleryPhoto();
    Q_INVOKABLE void deleteGalleryImage(qint64 id);

private:
    Task<PagedRows::Page> loadGalleryImages();
    Task<> choosePhoto(ProfileOwner owner);
    Task<ChangeResult> uploadGalleryImage(ProfileOwner owner, QString path);
    Task<> askAndDelete(ProfileOwner owner, qint64 id);
    Task<ChangeResult> erase(ProfileOwner owner, qint64 id);
    Task<std::optional<QSet<qint64>>> idsNow(ProfileOwner owner);

    const ProfileNeeds m_needs;
    FilePicker &m_files;
    ProfileResults &m_results;

    ProfileOwner m_owner;
    PagedRows m_images{[this](int) { return loadGalleryImages(); }};

    struct Sent {
        QString owner; // his key
        QByteArray photo;
        QSet<qint64> before; // the photos that were there then
    };
    std::optional<Sent> m_unanswered;

    Scope m_adding;
    Scope m_deleting;
};
