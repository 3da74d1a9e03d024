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

Task<> Warnings::write(ModerationTarget target)
{
    m_target = target;
    ++m_dialog;
    m_sending.reset();
    const QVariantMap values{{"name", target.name}};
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
    const QString problem = co_await sendUserWarning(target, text);
    const bool isClosed = dialog != m_dialog; // then he reads in a notice why it wasn't sent
    if (problem.isEmpty())
        m_ui.tell("warning.sent", {{"name", target.name}});
    else if (isClosed)
        m_ui.refuse(problem);
    if (!isClosed)
        problem.isEmpty() ? m_sending.succeed() : m_sending.fail(m_ui.text(problem));
}

Task<QString> Warnings::sendUserWarning(ModerationTarget target, QString text)
{
    RoomSession &session = m_room.session();
    const LocalUser &user = session.localUser();
    const ModerationCalls calls(m_api, user.join());
    if (!session.connection().isConnected() || !calls.hasSession())
        co_return "warning.send_failed";
    if (!mayActOn(session, target.identity))
        co_return "warning.forbidden";
    const QString cleaned = sanitizeMultilineText(text);
    if (cleaned.isEmpty())
        co_return "warning.invalid_text";
    if (isWarningRateLimited() || session.messages().isTooMuch("user_warning", {target.identity}))
        co_return "warning.rate_limited";

    const ApiReply reply = co_await calls.postSendWarning(target.identity, target.role, cleaned);
    if (!reply.isSuccess()) {
        static const QHash<QString, QString> refusals{{"rate_limited", "warning.rate_limited"},
                                                      {"forbidden", "warning.forbidden"},
                                                      {"unauthorized", "warning.forbidden"},
                                                      {"invalid_text", "warning.invalid_text"}};
        const QString error = reply.json["error"].toString();
        const QString code = error.isEmpty() ? reply.json["code"].toString() : error;
        const QString otherwise = isSessionOver(reply) ? "rooms.session_expired" : "warning.send_failed";
        co_return refusals.value(code, otherwise);
    }
    const QString final = sanitizeMultilineText(reply.json["text"].toString(cleaned));
    if (final.isEmpty())
        co_return "warning.invalid_text";
    m_sentAt << m_ui.clock.elapsed();

    const Eventual<> delivered = session.messages().send({{"type", "user_warning"},
                                                          {"text", final},
                                                          {"senderName", sanitizeSingleLine(user.displayName())},
                                                          {"senderTp", user.localRole()},
                                                          {"to", target.identity},
                                                          {"ts", m_ui.clock.msSinceEpoch()}},
                                                         {target.identity});
    try {
        co_await delivered;
        co_return QString();
    } catch (const FailureError &) {
        co_return "warning.send_failed";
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
