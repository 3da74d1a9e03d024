// Lets the user edit his own profile. There is one editor for the whole run, so it finishes saving when he closes the
// dialog, leaves the room or signs out.
//
// It opens through the door "profile_editor", only in rooms: the key that lets him edit his profile
// comes with the room's token.
#pragma once

#include "profile/ProfileForm.h"
#include "profile/ProfileGalleryEditor.h"
#include "room/RoomController.h"

class ProfileEditor : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made once, by the application")
    Q_PROPERTY(ProfileForm *form READ form CONSTANT)
    Q_PROPERTY(ProfileGalleryEditor *gallery READ gallery CONSTANT)

    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed) // while this is false, nothing can be changed
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(bool isSaving READ isSaving NOTIFY changed) // the texts, the picture or the photos

    Q_PROPERTY(QString displayName READ displayName NOTIFY changed)
    Q_PROPERTY(bool isPremium READ isPremium NOTIFY changed)
    Q_PROPERTY(QColor accent READ accent NOTIFY changed)
    Q_PROPERTY(QString pictureAddress READ pictureAddress NOTIFY changed)
    Q_PROPERTY(QUrl pickedPicture READ pickedPicture NOTIFY changed) // the chosen file, while it is sent
    Q_PROPERTY(bool isUploadingPicture READ isUploadingPicture NOTIFY changed)

public:
    ProfileEditor(const ProfileNeeds &needs, FilePicker &files, RoomController &room);

    ProfileForm *form() { return &m_form; }
    ProfileGalleryEditor *gallery() { return &m_gallery; }

    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_errorText.isEmpty() && !m_isKnown; }
    const QString &errorText() const { return m_errorText; }
    bool isSaving() const { return m_results.isAnyUnderWay(); }

    QString displayName() const;
    bool isPremium() const { return m_form.accountType(m_accountType) == "P"; }
    QColor accent() const { return accentForAccountType(isPremium()); }
    const QString &pictureAddress() const { return m_pictureAddress; }
    QUrl pickedPicture() const { return isUploadingPicture() ? m_pickedPicture : QUrl(); }
    bool isUploadingPicture() const { return m_results.isUnderWay(picture); }

    Q_INVOKABLE void reload();
    Q_INVOKABLE void saveProfile();
    Q_INVOKABLE void pickAndUploadProfilePicture();

Q_SIGNALS:
    void changed();

private:
    static inline const QString texts = "texts", picture = "picture"; // for ProfileResults

    static QColor accentForAccountType(bool isPremium) { return isPremium ? 0xFFA000 : 0x1565C0; }
    Task<> showProfileEditor();
    Task<> loadEditorProfile();
    Task<std::optional<UserProfile>> fetchProfile(ProfileOwner owner);
    Task<std::optional<UserProfile>> profileNow(ProfileOwner owner); // nothing also when the service can't be reached
    QString addressOf(const QString &picture) const;
    Task<ChangeResult> save(ProfileOwner owner, QJsonObject loaded, QJsonObject wanted,
                            QHash<QString, QString> entered);
    Task<ChangeResult> mergeAndSave(ProfileOwner owner, QJsonObject loaded, QJsonObject wanted);
    Task<> choosePicture(ProfileOwner owner);
    Task<ChangeResult> uploadProfilePicture(ProfileOwner owner, QString path);
    void applyUploadedPicture(const ProfileOwner &owner, const QString &name);

    const ProfileNeeds m_needs;
    FilePicker &m_files;
    RoomController &m_room;

    ProfileResults m_results;
    ProfileOwner m_owner;
    QString m_accountType; // as the room names it, for a profile that doesn't
    ProfileForm m_form;
    ProfileGalleryEditor m_gallery;

    bool m_isKnown = false;
    QString m_errorText;
    // By the owner's key: the texts whose saving failed after he had closed the editor. They are there when he opens it
    // again.
    QHash<QString, QHash<QString, QString>> m_unsaved;
    QString m_pictureAddress;
    QUrl m_pickedPicture;

    Scope m_loading;
    Scope m_choosing;
    Scope m_dialog;
};
