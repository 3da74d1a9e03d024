// The name and avatar with which the user enters a room: what the dialog that asks for them shows, and what it does.
#pragma once

#include "base/DisplayName.h"
#include "browse/RoomSummary.h"
#include "entry/AvatarCatalog.h"
#include "entry/SavedProfiles.h"
#include "ui/DialogState.h"

class PreJoinProfile : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made for each room that is to be entered")
    Q_PROPERTY(RoomSummary room READ room CONSTANT)
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY changed)
    Q_PROPERTY(int longestName READ longestName CONSTANT) // in characters
    Q_PROPERTY(bool hasName READ hasName NOTIFY changed)
    Q_PROPERTY(QString avatar READ avatar WRITE setAvatar NOTIFY changed)
    Q_PROPERTY(QString defaultAvatar READ defaultAvatar CONSTANT)
    Q_PROPERTY(QVariantList savedProfiles READ savedProfiles NOTIFY changed)
    Q_PROPERTY(QStringList avatars READ avatars NOTIFY changed)
    Q_PROPERTY(bool isRefreshing READ isRefreshing NOTIFY changed)
    Q_PROPERTY(QString notice READ notice NOTIFY changed)
    Q_PROPERTY(NoticeKind noticeKind READ noticeKind NOTIFY changed)

public:
    enum NoticeKind { Information, Success, Fault };
    Q_ENUM(NoticeKind)

    PreJoinProfile(const Ui &ui, RoomSummary room, SavedProfiles &profiles, AvatarCatalog &catalog);

    const RoomSummary &room() const { return m_room; }
    const QString &name() const { return m_name; }
    static int longestName() { return longestDisplayName; }
    bool hasName() const { return !m_name.trimmed().isEmpty(); }
    const QString &avatar() const { return m_avatar; }
    QString defaultAvatar() const { return m_profiles.defaultAvatarAddress(); }
    QVariantList savedProfiles() const;
    QStringList avatars() const; // the avatars to choose from; never empty
    bool isRefreshing() const { return m_isRefreshing; }
    const QString &notice() const { return m_notice; }
    NoticeKind noticeKind() const { return m_noticeKind; }

    void setName(const QString &name);
    void setAvatar(const QString &avatar);

    // Returns the profile with which to enter, or nothing when the name isn't valid; then the user is told why.
    Q_INVOKABLE QVariant joinWithProfile();

    Q_INVOKABLE void saveProfileFromDialog();
    Q_INVOKABLE void openSavedNamesDialog();
    Q_INVOKABLE void openAvatarPicker();
    Q_INVOKABLE void refreshAvatars();
    Q_INVOKABLE void closeNotice();

Q_SIGNALS:
    void changed();
    void nameWanted(); // the view has to move the keyboard into the name's field

private:
    std::optional<QString> validName();
    void showDialogNotice(const QString &text, NoticeKind kind);
    Task<> askSavedNames();
    Task<> deleteSavedProfile(SavedProfile profile);
    Task<> pickAvatar();
    Task<> takeAvatars(Task<QStringList> avatars);

    const Ui &m_ui;
    const RoomSummary m_room;
    SavedProfiles &m_profiles;
    AvatarCatalog &m_catalog;

    QString m_name;
    QString m_avatar;
    QList<SavedProfile> m_savedProfiles;
    QStringList m_avatars;
    bool m_isRefreshing = false;
    QString m_notice;
    NoticeKind m_noticeKind = Information;
    Clock::Timer m_noticeTimer;
    Scope m_refreshing;
    Scope m_asking;
};
