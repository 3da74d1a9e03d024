/*
 * Takes a warning from the dialog to the member, by way of the service. The dialog's text goes
 * through submit() to sendUserWarning(), which has the service record it and then sends it to her
 * as a message in the room. The checks of obstacle() are made before the dialog opens and again
 * before the request, as the room can change while he types. The number in m_dialog tells a late
 * answer whether its dialog is still open.
 */
#include "Warnings.h"

#include "base/ChatText.h"
#include "base/Json.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

// Spaces at either end don't count: a text of spaces alone is refused, 200 characters pass and 201
// don't. The size is in UTF-16 units, so most emoji count as two.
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
    // Only the first obstacle found is reported.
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
    // The dialog hands back only the text, so the member is remembered here.
    m_target = target;
    // The number rises on opening and again on closing. If the first dialog is 1, it becomes 2
    // when that closes and 3 for the next, so an answer that belongs to 1 matches neither.
    ++m_dialog;
    m_sending.reset();
    co_await m_ui.dialogs.showAppDialog("WarnUserDialog", values);
    ++m_dialog;
}

void Warnings::submitUserWarning(const QString &text)
{
    // A second press during the sending is ignored, so that the service doesn't record the warning
    // twice.
    if (m_sending.isRunning() || !isWarningTextValid(text))
        return;
    m_sending.begin();
    // The target goes along as a copy, since another dialog can replace m_target before the answer
    // comes.
    m_room.session().flows().run(submit(m_target, text));
}

Task<> Warnings::submit(ModerationTarget target, QString text)
{
    const int dialog = m_dialog;
    const Outcome outcome = co_await sendUserWarning(target, text);
    // HalfDone counts as sent, too: she has the warning, and a second try would deliver it again.
    const bool isSent = outcome.kind != Outcome::Failed;
    const bool isClosed = dialog != m_dialog; // then he reads in a notice why it wasn't sent
    if (isSent || isClosed)
        outcome.tell(m_ui);
    // After closing, m_sending is left alone, as it may already serve the next dialog.
    if (!isClosed)
        isSent ? m_sending.succeed() : m_sending.fail(outcome.text);
}

// Chooses the text for a failed request. The kind RateLimited goes before the failure's code, and
// that before the code in the body: a body with "forbidden" in a rate-limited reply still gives
// "warning.too_many". Codes that aren't in the table are left to refusalText().
static Outcome refusalOf(const Ui &ui, const ApiReply &reply, const QVariantMap &values)
{
    static const QHash<QString, QString> refusals{{"rate_limited", "warning.too_many"},
                                                  {"forbidden", "warning.forbidden"},
                                                  {"unauthorized", "warning.forbidden"},
                                                  {"invalid_text", "warning.invalid_text"}};
    if (resultOf(reply) == ChangeResult::Unknown)
        return Outcome::failed(ui.text("warning.unseen", values));
    QString code = jsonText(reply.json["code"]);
    if (reply.failure && reply.failure->kind == Failure::RateLimited)
        code = "rate_limited";
    else if (reply.failure && !reply.failure->code.isEmpty())
        code = reply.failure->code;
    return Outcome::failed(refusals.contains(code)
                               ? ui.text(refusals[code], values)
                               : refusalText(ui.texts, reply, ui.text("warning.send_failed", values)));
}

Task<Outcome> Warnings::sendUserWarning(ModerationTarget target, QString text)
{
    RoomSession &session = m_room.session();
    const LocalUser &user = session.localUser();
    const ModerationCalls calls(m_api, user.join());
    const QVariantMap values{{"name", target.name}};
    const auto failed = [&](const QString &key) { return Outcome::failed(m_ui.text(key, values)); };
    if (const QString problem = obstacle(target); !problem.isEmpty())
        co_return failed(problem);
    if (!calls.hasSession())
        co_return failed("error.no_session");
    // Cleaning can leave nothing of a text that passed the length check, hence the second test.
    const QString cleaned = sanitizeMultilineText(text);
    if (cleaned.isEmpty())
        co_return failed("warning.invalid_text");
    // Both limits are checked before the request, so that a warning held back here isn't recorded.
    if (isWarningRateLimited() || session.messages().isTooMuch("user_warning", {target.identity}))
        co_return failed("warning.too_many");

    // This function and the next hold copies and no references to the coroutine's variables, as
    // they can run after the room has been left.
    const auto record = [calls = calls.lasting(), target, cleaned] {
        return calls.postSendWarning(target.identity, target.role, cleaned);
    };
    // Who leaves the room before the service has answered can't hand the warning over any more.
    const auto tell = [ui = Ui(m_ui), room = QPointer(&session), values](const ApiReply &reply) {
        // While the room exists, nothing is told here, because the coroutine below reports the
        // result itself.
        if (!room && reply.isSuccess())
            ui.refuse("warning.unseen", values);
        else if (!room)
            refusalOf(ui, reply, values).tell(ui);
    };
    const ApiReply reply = co_await m_ui.changes.run<ApiReply>(calls.matter("warning"), record, tell);
    // After a lost answer it may be on record. She mustn't have warnings there that she has never seen.
    const bool isUnsure = resultOf(reply) == ChangeResult::Unknown;
    if (!reply.isSuccess() && !isUnsure)
        co_return refusalOf(m_ui, reply, values);
    // The service may answer with its own wording, and that is what she gets. Without one, the
    // cleaned text is sent.
    const QString final = sanitizeMultilineText(jsonText(reply.json["text"], cleaned));
    if (final.isEmpty())
        co_return failed("warning.invalid_text");
    // Counted before the delivery, so a warning that never reaches her uses up the limit as well.
    // One that the service refused doesn't.
    m_sentAt << m_ui.clock.elapsed();
    // She may have left while the service was answering.
    if (!session.connection().find(target.identity))
        co_return failed("warning.unseen");

    const Eventual<> delivered = session.messages().send({{"type", "user_warning"},
                                                          {"text", final},
                                                          {"senderName", sanitizeSingleLine(user.displayName())},
                                                          {"senderTp", user.localRole()},
                                                          {"to", target.identity},
                                                          {"ts", m_ui.clock.msSinceEpoch()}},
                                                         {target.identity});
    try {
        co_await delivered;
        co_return isUnsure ? Outcome{m_ui.text("warning.unrecorded", values), Outcome::HalfDone}
                           : Outcome::done(m_ui.text("warning.sent", values));
    } catch (const FailureError &) {
        co_return failed("warning.unseen");
    }
}

// At most 5 in a minute, and 20 in ten.
bool Warnings::isWarningRateLimited()
{
    // With warnings at 0, 10, 20, 30 and 40 seconds, a sixth is refused at 50. At 60 the first is
    // no longer under a minute old, four remain, and it may go. Entries older than ten minutes are
    // dropped first, so the list's size is itself the ten-minute count.
    const auto now = m_ui.clock.elapsed();
    m_sentAt.removeIf([now](Clock::Duration sentAt) { return now - sentAt > 10min; });
    const auto isRecent = [now](Clock::Duration sentAt) { return now - sentAt < 1min; };
    return m_sentAt.size() >= 20 || std::count_if(m_sentAt.begin(), m_sentAt.end(), isRecent) >= 5;
}
