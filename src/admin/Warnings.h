// The warnings that the user, as staff, writes to members. Those that he receives himself are handled by the chat.
//
// The service records each warning, so it is sent there only once. After that it is delivered to the one member alone, unless
// the service has refused it.
#pragma once

#include "admin/ModerationCalls.h"
#include "admin/Outcome.h"
#include "base/AppWide.h"
#include "room/RoomController.h"
#include "ui/Sending.h"

class Warnings : public QObject, public AppWide<Warnings>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

    Q_PROPERTY(Sending *sending READ sending CONSTANT) // of the warning that he is writing
    Q_PROPERTY(int longest READ longestText CONSTANT)

public:
    Warnings(const Ui &ui, ServiceApi &api, RoomController &room) : m_ui(ui), m_api(api), m_room(room) {}

    static constexpr int longestText() { return 200; }
    Sending *sending() { return &m_sending; }

    void showWarnUserDialog(const ModerationTarget &target);
    Q_INVOKABLE void submitUserWarning(const QString &text);
    Q_INVOKABLE static bool isWarningTextValid(const QString &text);

private:
    QString obstacle(const ModerationTarget &target) const; // the key of its text, or an empty string
    Task<> write(ModerationTarget target);
    Task<> submit(ModerationTarget target, QString text);
    Task<Outcome> sendUserWarning(ModerationTarget target, QString text);
    bool isWarningRateLimited();

    const Ui &m_ui;
    ServiceApi &m_api;
    RoomController &m_room;
    ModerationTarget m_target;
    int m_dialog = 0; // counts the dialogs, so that an answer for a closed one isn't shown in the next
    Sending m_sending;
    QList<Clock::Duration> m_sentAt; // when the service accepted the latest warnings, also those in other rooms
};
