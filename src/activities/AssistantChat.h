// The user's conversation with the room's assistant during one stay, and the question that is being answered.
#pragma once

#include "activities/AssistantMessages.h"
#include "platform/HttpClient.h"
#include "room/RoomSession.h"

// What the assistant needs of the rest of the program.
struct AssistantNeeds : Ui {
    HttpClient &http;
    const ServiceAddresses &addresses;
    SecureSessionStore &sessionStore;
};

class AssistantChat : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(AssistantMessages *messages READ messages CONSTANT)
    Q_PROPERTY(QString userName READ userName CONSTANT)
    Q_PROPERTY(int userRole READ userRole NOTIFY changed)
    Q_PROPERTY(bool isOpen READ isOpen NOTIFY changed)
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed) // until the whole answer has arrived
    Q_PROPERTY(bool isTyping READ isTyping NOTIFY changed)   // nothing of the answer has arrived yet
    Q_PROPERTY(QString draft MEMBER m_draft)                 // what the user has typed but not sent

public:
    AssistantChat(const AssistantNeeds &needs, RoomSession &session);

    AssistantMessages *messages() { return &m_messages; }
    QString userName() const;
    int userRole() const { return m_session.localUser().localRole(); }
    bool isOpen() const { return m_isOpen; }
    bool isSending() const { return m_isSending; }
    bool isTyping() const { return m_isSending && m_answer.isEmpty(); }

    void open(const QString &roomName);
    void close(); // cancels the question that is being answered

    Q_INVOKABLE void submitAssistantMessage(const QString &text);

Q_SIGNALS:
    void changed();
    void submitted(); // tells the view to empty its field

private:
    Task<> assistantChat(QString question);
    // By value, as the caller may stop waiting before this has ended.
    Task<std::shared_ptr<HttpStream>> post(HttpRequest request);
    Task<> readAnswer(HttpRequest request);
    bool handleAssistantStreamLine(const QByteArray &line);
    HttpRequest request(const QString &token, const QString &question) const;
    void tellFailure(const Failure &failure);
    void setSending(bool is);

    const AssistantNeeds m_needs;
    RoomSession &m_session;
    AssistantMessages m_messages;
    bool m_isOpen = false;
    bool m_isSending = false;
    QString m_answer; // what has arrived of the answer
    QString m_draft;
    Scope m_asking;
};
