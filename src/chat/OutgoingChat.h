// What the user writes in the chat, and what he does to messages. When something isn't possible, he is told why.
#pragma once

#include "base/ChatText.h"
#include "chat/Conversations.h"

class OutgoingChat : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(Input input READ input NOTIFY inputChanged)
    // "Time remaining: 3 hours"; empty for a mute without an end
    Q_PROPERTY(QString muteRemaining READ muteRemaining NOTIFY inputChanged)
    // The message that the user is answering
    Q_PROPERTY(QuotedMessage replyTarget READ replyTarget NOTIFY replyTargetChanged)
    Q_PROPERTY(int longest READ longest CONSTANT) // of a text, in characters

public:
    // What the view shows: the message field (Open), or the reason why the user can't write. Guests can read private
    // messages, but not answer them.
    enum Input { Open, Muted, PeerBlocked, PeerIgnored, PeerOffline, GuestsOnlyRead };
    Q_ENUM(Input)

    struct Draft {
        QString text = {};
        QString imageUrl = {};
        bool isSticker = false;
        QuotedMessage quotedMessage = {};
        QString to = {}; // the receiver's identity; empty for the public chat
        QString toLabel = {};
    };

    // Unsent texts by the other member's identity, which is empty for the public chat.
    using Drafts = QHash<QString, QString>;

    OutgoingChat(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, Drafts &drafts);
    ~OutgoingChat() override;

    Input input() const { return inputFor(m_conversations.openPeer()); }
    Input inputFor(const QString &peer) const; // for any conversation, also one that isn't open
    QString muteRemaining() const;
    static int longest() { return longestChatText; }
    const QuotedMessage &replyTarget() const { return m_replyTarget; }
    void reply(const ChatMessage &message) { setReplyTarget(message.quote()); }
    Q_INVOKABLE void cancelReply() { setReplyTarget({}); }

    // Sends the text to the open conversation or the public chat. submitted() tells the view to take it out of its
    // field. Only one text a second is sent, so a quicker one waits. What can't be sent is put back into its draft, and
    // then returned() is emitted.
    Q_INVOKABLE void submitChatMessage(const QString &text);

    // Keeps an unsent text together with its conversation, so that a private text never appears in the public chat's
    // field. Drafts also survive when the stay in the room ends while the user is writing.
    Q_INVOKABLE void keepDraft(const QString &peer, const QString &text) { m_drafts.insert(peer, text); }
    Q_INVOKABLE QString draft(const QString &peer) const { return m_drafts.value(peer); }

    // Whether a message may hold that many emoji. If not, the user is told why.
    Q_INVOKABLE bool ensureFewEmoji(const QString &text) const;

    void sendChatReaction(const ChatMessage &message, const QString &emoji);

    // Users can delete their own messages for five minutes.
    bool canDelete(const ChatMessage &message) const;
    bool deleteChatMessage(const ChatMessage &message); // returns whether the message was deleted

    // The first clears the public chat in this program only, the second for everybody in the room.
    void clearPublicChatMessages() { m_session.chatLog().clearPublicChatMessages(); }
    void clearAllChatMessages();

    // Returns whether the message was sent. Stickers and photos are sent with this, too.
    Task<bool> sendChatMessage(Draft draft);

    // For messages that take a while to make, such as voice notes. The user may open another conversation meanwhile, so
    // the caller keeps the one in which he began. ensureMaySendTo() tells him if he may not write there; newRow() makes
    // the message's row without its content; append() adds the row to the chat once it has been sent.
    bool ensureMaySendTo(const PrivateConversation &to) const;
    static constexpr Clock::Duration patience = std::chrono::minutes(2);
    Task<> waitForConnection(QString to) const; // the user's and the receiver's, no longer than that
    Task<> waitForPace(QString text); // until the other programs take another message
    ChatMessage newRow(const QString &to, const QString &toLabel) const;
    void append(const ChatMessage &row);

Q_SIGNALS:
    void inputChanged();
    void replyTargetChanged();
    void submitted(const QString &text);
    void returned();
    void sent(); // any kind of message has been sent into the open conversation

private:
    Task<> countDown();
    Task<> sendWaiting();
    void giveBack();
    void moveDraft(const QString &from, const QString &to);
    Task<bool> publish(QJsonObject message, QStringList to);
    Task<> clearForAll();
    bool mayClearChat() const;
    bool ensureConnected() const; // if not, the user is told
    bool ensureMaySend(const Draft &draft); // if not, he is told why
    bool takePace(const QString &text);
    void checkReplyTarget();
    void setReplyTarget(const QuotedMessage &message);

    const ChatNeeds m_needs;
    RoomSession &m_session;
    Conversations &m_conversations;
    Allowances m_written;
    QuotedMessage m_replyTarget;
    Drafts &m_drafts;
    QList<Draft> m_waiting; // texts that are being sent, or will be within some seconds
    std::optional<Clock::Duration> m_lastSubmitAt;
    Scope m_muted;
    Scope m_submitting;
    Scope m_flows;
};
