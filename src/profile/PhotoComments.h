// What people have written below one photo, and the user's own words there.
#pragma once

#include "profile/ImageComments.h"
#include "profile/ProfileNeeds.h"
#include "ui/CardRows.h"

// As whom the user writes and deletes below the photos of one profile.
struct Commenter {
    QString name = {};        // a registered one; without it he only reads
    QString accountType = {}; // "R" or "P"
    QString editKey = {};     // of the profile, when it is his own
};

class PhotoComments : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a part of OpenProfile")
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    // {name, initial, color, isPremium, time, text, isEmoji, mayDelete, isBeingDeleted}; the colour is a number from 0 to 5.
    // Who chooses one deletes it.
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)
    Q_PROPERTY(bool mayWrite READ mayWrite NOTIFY changed)
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed)

public:
    PhotoComments(const ProfileNeeds &needs, qint64 photoId, const Commenter &user);

    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_isLoading; }
    QString errorText() const { return m_hasFailed ? m_needs.text("profile.view.comments_failed") : QString(); }
    CardRows *rows() { return &m_rows; }
    bool mayWrite() const { return m_photoId > 0 && !m_user.name.isEmpty(); }
    bool isSending() const { return m_isSending; }

    Q_INVOKABLE void loadOnce(); // when the photo is seen for the first time
    Q_INVOKABLE void reload();
    Q_INVOKABLE void write(const QString &text);
    void updateRights(); // the user is known now

Q_SIGNALS:
    void changed();
    void written(const QString &text); // the user's comment stands there

private:
    bool isOwn(const ImageComment &comment) const;
    bool mayDelete(const ImageComment &comment) const;
    qsizetype countOwn(const QString &text) const;
    QVariantMap rowOf(const ImageComment &comment) const;
    Task<> load();
    Task<bool> fetch();
    Task<> send(QString text);
    Task<bool> deliver(QString text);
    void setDeleted(qint64 id);
    Task<> confirmAndErase(ImageComment comment);
    Task<bool> erase(ImageComment comment);

    const ProfileNeeds m_needs;
    ImageComments m_calls{m_needs.api};
    const qint64 m_photoId;
    const Commenter &m_user;
    CardList<ImageComment, QVariantMap> m_rows;
    int m_asked = 0; // how often; an answer doesn't replace that to a later question
    int m_shown = 0;
    bool m_isKnown = false;
    bool m_isLoading = false;
    bool m_hasFailed = false;
    bool m_isSending = false;
    qint64 m_deletedId = 0; // the comment that is being deleted
    QString m_tried;           // was sent, but may not have arrived
    qsizetype m_ownBefore = 0; // comments of the user with that text, before he sent it
    Scope m_loading;
    Scope m_writing;
    Scope m_erasing;
};
