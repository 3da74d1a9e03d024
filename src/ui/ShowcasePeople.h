// The people who follow and like somebody. The owner of the showcase also sees whom he follows and likes himself.
#pragma once

#include "services/GiftShowcases.h"
#include "ui/PagedRows.h"
#include "ui/Ui.h"

class ShowcasePeople : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a part of a showcase or profile")
    Q_PROPERTY(PagedRows *followers READ followers CONSTANT) // rows of ShowcaseUser, as in all four lists
    Q_PROPERTY(PagedRows *likers READ likers CONSTANT)
    Q_PROPERTY(PagedRows *following READ following CONSTANT)
    Q_PROPERTY(PagedRows *liked READ liked CONSTANT)
    Q_PROPERTY(QString followerCount READ followerCount NOTIFY changed)
    Q_PROPERTY(QString likeCount READ likeCount NOTIFY changed)
    Q_PROPERTY(bool areShown READ areShown NOTIFY changed) // the viewer may see the names, and not only the numbers
    Q_PROPERTY(bool mayFollow READ mayFollow NOTIFY changed) // the viewer may follow and like the owner
    Q_PROPERTY(bool isFollowing READ isFollowing NOTIFY changed)
    Q_PROPERTY(bool isLiked READ isLiked NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)

public:
    // For AccountChanges: whoever loads a showcase waits until these changes are settled.
    static inline const QString matter = QStringLiteral("showcase people");

    ShowcasePeople(const Ui &ui, SecureSessionStore &sessionStore, GiftShowcases &showcases, const QString &viewerName);

    void show(const ShowcaseProfile &profile);

    PagedRows *followers() { return &m_followers; }
    PagedRows *likers() { return &m_likers; }
    PagedRows *following() { return &m_following; }
    PagedRows *liked() { return &m_liked; }
    QString followerCount() const { return formatCountCapped(m_social.followerCount); }
    QString likeCount() const { return formatCountCapped(m_social.likeCount); }
    bool areShown() const { return m_isOwner || m_social.namesVisible; }
    bool mayFollow() const { return m_social.canInteract; }
    bool isFollowing() const { return m_social.isFollowing; }
    bool isLiked() const { return m_social.isLiked; }
    bool isBusy() const { return m_isBusy; }

    // Between the user and the owner of the showcase: begins it, or ends it.
    Q_INVOKABLE void follow() { send({m_userId, isFollowing() ? "unfollow" : "follow"}); }
    Q_INVOKABLE void like() { send({m_userId, isLiked() ? "unlike" : "like"}); }

    // Takes somebody off one of the owner's lists. Who follows or likes the owner can't be put back, so that is asked
    // first.
    Q_INVOKABLE void remove(PagedRows *list, double userId, const QString &name);

    static QString formatCountCapped(qint64 count) { return count < 10'000 ? QString::number(count) : "9999+"; }

Q_SIGNALS:
    void changed();

private:
    PagedRows::Fetch fetch(const QString &type);
    Task<PagedRows::Page> fetchPage(QString type, int number);
    Task<> askToRemove(PagedRows *list, qint64 id, QString name);
    void send(const GiftShowcases::SocialAction &action, PagedRows *list = nullptr, qint64 removed = 0);
    Task<> act(GiftShowcases::SocialAction action, PagedRows *list, qint64 removed);

    const Ui m_ui;
    SecureSessionStore &m_sessionStore;
    GiftShowcases &m_showcases;
    const QString m_viewerName;
    qint64 m_userId = 0;
    bool m_isOwner = false;
    ShowcaseSocial m_social;
    bool m_isBusy = false;
    PagedRows m_followers{fetch("followers")};
    PagedRows m_likers{fetch("likes")};
    PagedRows m_following{fetch("following")};
    PagedRows m_liked{fetch("liked")};
    Scope m_question;
    Scope m_flows;
};
