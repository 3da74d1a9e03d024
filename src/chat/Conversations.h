// The user's private conversations in this room, the latest first; which of them is open; and how
// many messages he hasn't seen.
#pragma once

#include "chat/ChatNeeds.h"
#include "chat/PrivateConversation.h"
#include "room/RoomSession.h"

class Conversations : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(int count READ count NOTIFY changed)
    Q_PROPERTY(int unreadCount READ unreadCount NOTIFY changed) // unread messages in all conversations together

    // The open conversation. While its `peerIdentity` is empty, the public chat is open.
    Q_PROPERTY(PrivateConversation open READ open NOTIFY openChanged)

public:
    enum Role { Conversation = Qt::UserRole }; // `required property privateConversation conversation`

    Conversations(const ChatNeeds &needs, RoomSession &session);
    ~Conversations() override;

    // If it isn't possible, the user is told why.
    Q_INVOKABLE void openPrivateChat(const QString &peer);
    Q_INVOKABLE void closePrivateChat();
    Q_INVOKABLE void deletePrivateConversation(const QString &peer); // deletes its messages, too
    Q_INVOKABLE void requestGuestPrompt() const; // offers a guest to sign in so that he can write privately
    Q_INVOKABLE void togglePrivateChatBlock(const QString &peer) { m_needs.privacy.togglePrivateChatBlock(peer); }

    const QString &openPeer() const { return m_openPeer; }
    PrivateConversation open() const { return with(m_openPeer); }
    PrivateConversation with(const QString &peer) const; // also for somebody with whom no conversation has begun
    bool has(const QString &peer) const { return rowOf(peer) >= 0; }
    bool isSeen(const QString &peer) const { return m_isWindowActive && peer == m_openPeer; }

    // Whether the user may write to this member. If not, he is told why. Guests can only read.
    bool ensureMayWriteTo(const QString &peer) const;
    bool mayReceiveFrom(const QString &peer) const;

    // Tells the sender that the user has read his private message.
    void sendReadReceipt(const ChatMessage &message);

    void upsertPrivateConversation(const QString &peer, const QString &name, const QString &lastText, bool isUnread);

    // Restores the conversations after a restart of the program, or for a guest who has signed in.
    void restore(const QList<PrivateConversation> &conversations, const QString &openPeer);
    const QList<PrivateConversation> &all() const { return m_conversations; }

    // A guest who signs in gets another identity. The others' programs go on with their talks when both have told them:
    // the guest who he is going to be, and the member who he was. So nobody can put himself in another one's place.
    // Whom he has shut out learns nothing of it.
    void tellNextAccount(qint64 account);
    void tellFormerIdentity(const QString &identity) { tellPeers("former", identity); }

    bool isWindowActive() const { return m_isWindowActive; }
    void setWindowActive(bool active);
    void addUnseenMention();
    int unseenCount() const { return unreadCount() + m_unseenMentions; } // the number on the taskbar's icon

    int count() const { return int(m_conversations.size()); }
    int unreadCount() const;
    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Conversation, "conversation"}}; }

Q_SIGNALS:
    void changed();
    void openChanged();
    void pictureDeleted(const QString &address); // with its whole conversation
    // The member whom the user knew as `from` is here as `to` now, and their messages already belong to him.
    void moved(const QString &from, const QString &to);

private:
    enum Side { Nobody, User, Peer };

    QString obstacleTo(const QString &peer) const;
    bool ensureMember() const; // a guest is asked to sign in
    int rowOf(const QString &peer) const;
    void change(int row, const std::function<void(PrivateConversation &)> &edit);
    void removeConversation(int row);
    void forget(const ChatMessage &deleted);
    QString preview(const QString &text) const;
    void showPeer(PrivateConversation &conversation) const;
    void showPeers();
    void setOpenPeer(const QString &peer);
    void markOpenPrivateChatRead();
    void tellPeers(const QString &key, const QJsonValue &who);
    void follow(const RoomMessage &message);
    void move(const QString &from, const QString &to);

    const ChatNeeds m_needs;
    RoomSession &m_session;
    QList<PrivateConversation> m_conversations;
    QHash<QString, Side> m_begunBy; // by the other member; stays when the user deletes the conversation
    QHash<QString, qint64> m_next; // the account under which a guest is going to come back, by his identity
    QString m_openPeer;
    bool m_isTakenAlong = false; // by a guest who comes back as a member
    bool m_isWindowActive = true;
    int m_unseenMentions = 0;
    mutable Scope m_asking;
};
