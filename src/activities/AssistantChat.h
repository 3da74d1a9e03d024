// A member's talk with the room's assistant, during one stay: the conversation, and the question on its way.
#pragma once

#include "activities/AssistantMessages.h"
#include "platform/HttpClient.h"
#include "room/RoomSession.h"

// The way to the assistant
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
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed) // until the whole answer is there
    Q_PROPERTY(bool isTyping READ isTyping NOTIFY changed)   // nothing of the answer is there yet
    Q_PROPERTY(QString draft MEMBER m_draft)                 // what he has begun to write

public:
    AssistantChat(const AssistantNeeds &needs, RoomSession &session);

    AssistantMessages *messages() { return &m_messages; }
    QString userName() const;
    int userRole() const { return m_session.localUser().localRole(); }
    bool isOpen() const { return m_isOpen; }
    bool isSending() const { return m_isSending; }
    bool isTyping() const { return m_isSending && m_answer.isEmpty(); }

    void open(const QString &roomName);
    void close(); // ends the question on its way

    Q_INVOKABLE void submitAssistantMessage(const QString &text);

Q_SIGNALS:
    void changed();
    void submitted(); // the field can be emptied

private:
    Task<> assistantChat(QString question);
    Task<std::shared_ptr<HttpStream>> post(HttpRequest request); // what is waited for with a limit must be a copy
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
    QString m_answer; // so far
    QString m_draft;
    Scope m_asking;
};
