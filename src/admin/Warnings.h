// Warnings that the user writes to members as staff. What he receives himself is the chat's.
//
// The service notes each, so it is sent once; then it goes to the one who is meant, and to nobody else.
#pragma once

#include "admin/ModerationCalls.h"
#include "base/AppWide.h"
#include "room/RoomController.h"

class Warnings : public QObject, public AppWide<Warnings>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

    // Of the one that he is writing
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(int longest READ longestText CONSTANT)

public:
    Warnings(const Ui &ui, ServiceApi &api, RoomController &room) : m_ui(ui), m_api(api), m_room(room) {}

    static constexpr int longestText() { return 200; }
    bool isSending() const { return m_isSending; }
    const QString &errorText() const { return m_errorText; }

    // Whether he can ever do so, by the roles of both.
    static bool canActOnParticipant(RoomSession &session, const QString &identity);

    void showWarnUserDialog(const ModerationTarget &target);
    Q_INVOKABLE void submitUserWarning(const QString &text);
    Q_INVOKABLE void forgetError() { show(m_isSending, {}); }
    Q_INVOKABLE static bool isWarningTextValid(const QString &text);

Q_SIGNALS:
    void changed();
    void sent();

private:
    Task<> write(ModerationTarget target);
    Task<> submit(ModerationTarget target, QString text);
    Task<QString> sendUserWarning(ModerationTarget target, QString text); // the key of what went wrong, if anything
    bool isWarningRateLimited();
    void show(bool isSending, const QString &errorText);

    const Ui &m_ui;
    ServiceApi &m_api;
    RoomController &m_room;
    ModerationTarget m_target;
    int m_dialog = 0; // counts them: an answer that comes after the dialog is closed is told to nobody
    bool m_isSending = false;
    QString m_errorText;
    QList<Clock::Duration> m_sentAt; // of those that the service took, also in other rooms
};
