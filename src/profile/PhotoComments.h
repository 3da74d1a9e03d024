// The comments on one photo, and what the user writes and deletes there.
#pragma once

#include "profile/ImageComments.h"
#include "profile/ProfileNeeds.h"
#include "services/Change.h"
#include "ui/CardRows.h"

// The name and the rights with which the user comments on the photos of one profile.
struct Commenter {
    QString name = {};        // his registered name; without one he can only read
    QString accountType = {}; // "R" or "P"
    QString editKey = {};     // the key that lets him edit this profile; empty unless it is his own
};

class PhotoComments : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a part of OpenProfile")
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    // Each {name, initial, color, isPremium, time, text, isEmoji, mayDelete, isBeingDeleted}; `color` is a number from
    // 0 to 5. Choosing a row deletes its comment.
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)
    Q_PROPERTY(bool mayWrite READ mayWrite NOTIFY changed)
    Q_PROPERTY(int longest READ longest CONSTANT) // of a comment, in characters
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed)
    Q_PROPERTY(QString textBeingSent READ textBeingSent NOTIFY changed)

public:
    PhotoComments(const ProfileNeeds &needs, qint64 photoId, const Commenter &user);

    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_isLoading; }
    QString errorText() const { return m_hasFailed ? m_needs.text("profile.view.comments_failed") : QString(); }
    CardRows *rows() { return &m_rows; }
    bool mayWrite() const { return m_photoId > 0 && !m_user.name.isEmpty(); }
    static int longest() { return 500; }
    // Also a comment that was written when this photo was open before
    bool isSending() const { return !m_textBeingSent.isEmpty() || m_needs.changes.isUnderWay(m_matter); }
    const QString &textBeingSent() const { return m_textBeingSent; }
    bool isDeleting() const { return m_deletedId != 0; }

    Q_INVOKABLE void loadOnce(); // when the photo is seen for the first time
    Q_INVOKABLE void reload();
    Q_INVOKABLE void write(const QString &text);
    void updateRights(); // to be called when the user's name and rights become known

Q_SIGNALS:
    void changed();
    void written(const QString &text); // the service has saved the user's comment

private:
    bool isOwn(const ImageComment &comment) const;
    bool mayDelete(const ImageComment &comment) const;
    qsizetype countOwn(const QString &text) const;
    QVariantMap rowOf(const ImageComment &comment) const;
    Task<> load();
    Task<bool> fetch();
    Task<> send(QString text);
    Task<ChangeResult> deliver(QString text, QString token);
    Task<ChangeResult> change(std::function<Task<ChangeResult>()> send, QString doneKey, QString failedKey);
    void setDeleted(qint64 id);
    Task<> confirmAndErase(ImageComment comment);
    Task<ChangeResult> erase(ImageComment comment, QString token);

    const ProfileNeeds m_needs;
    ImageComments m_calls{m_needs.api};
    const qint64 m_photoId;
    const QString m_matter = "comments on photo " + QString::number(m_photoId);
    const Commenter &m_user; // belongs to OpenProfile, which learns later who he is
    CardList<ImageComment, QVariantMap> m_rows;
    int m_asked = 0; // number of requests so far; an answer doesn't replace that to a later request
    int m_shown = 0; // the request whose answer is shown
    bool m_isKnown = false;
    bool m_isLoading = false;
    bool m_hasFailed = false;
    QString m_textBeingSent;
    qint64 m_deletedId = 0; // the comment that is being deleted
    QString m_tried; // a text that was sent without an answer, so it may have arrived or not
    qsizetype m_ownBefore = 0; // how many comments with that text the user had before he sent it
    Scope m_loading;
    Scope m_writing;
    Scope m_erasing;
};
