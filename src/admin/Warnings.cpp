#include "Warnings.h"

#include "base/ChatText.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

bool Warnings::isWarningTextValid(const QString &text)
{
    const qsizetype length = text.trimmed().size();
    return length >= 1 && length <= longestText();
}

void Warnings::showWarnUserDialog(const ModerationTarget &target)
{
    m_room.session().flows().run(write(target));
}

// What would keep a warning from her or from being read. The service would record it all the same.
QString Warnings::obstacle(const ModerationTarget &target) const
{
    RoomSession &session = m_room.session();
    if (!session.connection().isConnected())
        return "warning.send_failed";
    if (!session.connection().find(target.identity))
        return "warning.gone";
    if (session.mutes().localChatMuted())
        return "warning.muted"; // the others' programs hold to it
    return mayActOn(session, target.identity) ? QString() : "warning.forbidden";
}

Task<> Warnings::write(ModerationTarget target)
{
    const QVariantMap values{{"name", target.name}};
    if (const QString problem = obstacle(target); !problem.isEmpty()) {
        m_ui.refuse(problem, values);
        co_return;
    }
    m_target = target;
    ++m_dialog;
    m_sending.reset();
    co_await m_ui.dialogs.showAppDialog("WarnUserDialog", values);
    ++m_dialog;
}

void Warnings::submitUserWarning(const QString &text)
{
    if (m_sending.isRunning() || !isWarningTextValid(text))
        return;
    m_sending.begin();
    m_room.session().flows().run(submit(m_target, text));
}

Task<> Warnings::submit(ModerationTarget target, QString text)
{
    const int dialog = m_dialog;
    const QString told = co_await sendUserWarning(target, text);
    const QVariantMap values{{"name", target.name}};
    const bool isClosed = dialog != m_dialog; // then he reads in a notice why it wasn't sent
    const bool isSent = told == "warning.sent" || told == "warning.unrecorded";
    if (told == "warning.sent")
        m_ui.tell(told, values);
    else if (isSent || isClosed)
        m_ui.refuse(told, values);
    if (!isClosed)
        isSent ? m_sending.succeed() : m_sending.fail(m_ui.text(told, values));
}

static QString refusalOf(const ApiReply &reply)
{
    static const QHash<QString, QString> refusals{{"rate_limited", "warning.rate_limited"},
                                                  {"forbidden", "warning.forbidden"},
                                                  {"unauthorized", "warning.forbidden"},
                                                  {"invalid_text", "warning.invalid_text"}};
    if (resultOf(reply) == ChangeResult::Unknown)
        return "warning.unseen";
    const QString error = reply.json["error"].toString();
    const QString code = error.isEmpty() ? reply.json["code"].toString() : error;
    return refusals.value(code, isSessionOver(reply) ? "rooms.session_expired" : "warning.send_failed");
}

Task<QString> Warnings::sendUserWarning(ModerationTarget target, QString text)
{
    RoomSession &session = m_room.session();
    const LocalUser &user = session.localUser();
    const ModerationCalls calls(m_api, user.join());
    if (const QString problem = obstacle(target); !problem.isEmpty())
        co_return problem;
    if (!calls.hasSession())
        co_return "warning.send_failed";
    const QString cleaned = sanitizeMultilineText(text);
    if (cleaned.isEmpty())
        co_return "warning.invalid_text";
    if (isWarningRateLimited() || session.messages().isTooMuch("user_warning", {target.identity}))
        co_return "warning.rate_limited";

    const auto record = [calls = calls.lasting(), target, cleaned] {
        return calls.postSendWarning(target.identity, target.role, cleaned);
    };
    // Who leaves the room before the service has answered can't hand the warning over any more.
    const auto tell = [ui = Ui(m_ui), room = QPointer(&session), name = target.name](const ApiReply &reply) {
        if (!room)
            ui.refuse(reply.isSuccess() ? "warning.unseen" : refusalOf(reply), {{"name", name}});
    };
    const ApiReply reply = co_await m_ui.changes.run<ApiReply>(calls.matter("warning"), record, tell);
    // After a lost answer it may be on record. She mustn't have warnings there that she has never seen.
    const bool isUnsure = resultOf(reply) == ChangeResult::Unknown;
    if (!reply.isSuccess() && !isUnsure)
        co_return refusalOf(reply);
    const QString final = sanitizeMultilineText(reply.json["text"].toString(cleaned));
    if (final.isEmpty())
        co_return "warning.invalid_text";
    m_sentAt << m_ui.clock.elapsed();
    if (!session.connection().find(target.identity))
        co_return "warning.unseen";

    const Eventual<> delivered = session.messages().send({{"type", "user_warning"},
                                                          {"text", final},
                                                          {"senderName", sanitizeSingleLine(user.displayName())},
                                                          {"senderTp", user.localRole()},
                                                          {"to", target.identity},
                                                          {"ts", m_ui.clock.msSinceEpoch()}},
                                                         {target.identity});
    try {
        co_await delivered;
        co_return isUnsure ? "warning.unrecorded" : "warning.sent";
    } catch (const FailureError &) {
        co_return "warning.unseen";
    }
}

// At most 5 in a minute, and 20 in ten.
bool Warnings::isWarningRateLimited()
{
    const auto now = m_ui.clock.elapsed();
    m_sentAt.removeIf([now](Clock::Duration sentAt) { return now - sentAt > 10min; });
    const auto isRecent = [now](Clock::Duration sentAt) { return now - sentAt < 1min; };
    return m_sentAt.size() >= 20 || std::count_if(m_sentAt.begin(), m_sentAt.end(), isRecent) >= 5;
}
