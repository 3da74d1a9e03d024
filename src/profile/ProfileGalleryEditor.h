// The photos in the user's own profile, for him to add to and to delete. It is a part of ProfileEditor, and lives as long.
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
    Q_PROPERTY(PagedRows *images READ images CONSTANT) // of ProfileGalleryImage; one without an id can't be deleted

public:
    ProfileGalleryEditor(const ProfileNeeds &needs, FilePicker &files, ProfileResults &results);

    PagedRows *images() { return &m_images; }
    bool isSaving() const { return m_running > 0; }

    void show(const ProfileOwner &owner);
    Q_INVOKABLE void addGalleryPhoto();
    Q_INVOKABLE void deleteGalleryImage(qint64 id);

Q_SIGNALS:
    void changed();

private:
    Task<PagedRows::Page> loadGalleryImages();
    Task<> choosePhoto(ProfileOwner owner);
    Task<> uploadGalleryImage(ProfileOwner owner, PictureToSend photo);
    Task<> askAndDelete(ProfileOwner owner, qint64 id);
    Task<std::optional<QSet<qint64>>> idsNow(ProfileOwner owner);
    Task<std::optional<bool>> hasArrived(ProfileOwner owner);
    void count(int more);

    const ProfileNeeds m_needs;
    FilePicker &m_files;
    ProfileResults &m_results;

    ProfileOwner m_owner;
    QSet<qint64> m_known; // by the latest list
    PagedRows m_images{[this](int) { return loadGalleryImages(); }};
    int m_running = 0;

    // A photo whose answer got lost, and what was there before it
    QByteArray m_unanswered;
    QSet<qint64> m_before;

    Scope m_adding;
    Scope m_deleting;
};
