// What the user writes, and does to messages. Where something isn't possible he is told why.
#pragma once

#include "chat/Conversations.h"
#include "chat/Outbox.h"

class OutgoingChat : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(Input input READ input NOTIFY inputChanged)
    Q_PROPERTY(
        QString muteRemaining READ muteRemaining NOTIFY inputChanged) // "3 hours left"; empty without an end
    Q_PROPERTY(
        QuotedMessage replyTarget READ replyTarget NOTIFY replyTargetChanged) // what the next message answers

public:
    // What stands where one writes.
    enum Input { Open, Muted, PeerBlocked, PeerOffline, GuestReply };
    Q_ENUM(Input)

    struct Draft {
        QString text = {};
        QString imageUrl = {};
        bool isSticker = false;
        QuotedMessage quotedMessage = {};
        QString to = {}; // to one member; else to all
        QString toLabel = {};
    };

    // What was begun and isn't sent, by the peer; none is the public chat.
    using Drafts = QHash<QString, QString>;

    OutgoingChat(const ChatNeeds &needs, RoomSession &session, Conversations &conversations,
                 Outbox &outbox, Drafts &drafts);

    Input input() const { return inputFor(m_conversations.openPeer()); }
    Input inputFor(const QString &peer) const; // the same for a conversation that isn't open, or for what is said to all
    QString muteRemaining() const;
    const QuotedMessage &replyTarget() const { return m_replyTarget; }
    void reply(const ChatMessage &message) { setReplyTarget(message.quote()); }
    Q_INVOKABLE void cancelReply() { setReplyTarget({}); }

    // To all, or to whom the open conversation is with. submitted() tells when it is out; until then the text
    // stays where it was written.
    Q_INVOKABLE void submitChatMessage(const QString &text);

    // What was begun stays with its conversation: nothing meant for one member ends up before all. It also outlives
    // the stay, which may end while he writes.
    Q_INVOKABLE void keepDraft(const QString &peer, const QString &text) { m_drafts.insert(peer, text); }
    Q_INVOKABLE QString draft(const QString &peer) const { return m_drafts.value(peer); }

    void sendChatReaction(const ChatMessage &message, const QString &emoji);

    // Five minutes long for the user's own.
    bool canDelete(const ChatMessage &message) const;
    bool deleteChatMessage(const ChatMessage &message); // whether it is gone

    // What was said to all: here, or for everybody.
    void clearPublicChatMessages() { m_session.chatLog().clearPublicChatMessages(); }
    void clearAllChatMessages();

    // Whether it is out. For stickers and photos, too.
    Task<bool> sendChatMessage(Draft draft);

    // For what isn't a text, and is made while he may go on to another conversation: whether it may go to where he began
    // it (if not, he is told why), its row with all but its content, and its place in the chat once it is out.
    bool maySendTo(const PrivateConversation &to) const;
    ChatMessage newRow(const QString &to, const QString &toLabel) const;
    void append(const ChatMessage &row);

Q_SIGNALS:
    void inputChanged();
    void replyTargetChanged();
    void submitted(const QString &text);
    void sent(); // whatever it was, into the open conversation

private:
    Task<> countDown();
    Task<> submit(QString text);
    Task<bool> publish(QJsonObject message, QStringList to);
    Task<> clearForAll();
    bool mayClearChat() const;
    bool isConnected() const;
    bool maySend(const Draft &draft);
    void checkReplyTarget();
    void setReplyTarget(const QuotedMessage &message);

    const ChatNeeds m_needs;
    RoomSession &m_session;
    Conversations &m_conversations;
    Outbox &m_outbox;
    QuotedMessage m_replyTarget;
    Drafts &m_drafts;
    std::optional<Clock::Duration> m_lastSubmitAt;
    Scope m_muted;
    Scope m_submitting;
    Scope m_flows;
};
