#include "AssistantChat.h"

#include "activities/ReplyLines.h"
#include "base/FailureTexts.h"
#include "base/Json.h"
#include "ui/MemberSignIn.h"

using namespace std::chrono_literals;

// How long to wait for the answer's beginning, and then for each further piece.
static constexpr Clock::Duration patience = 90s;
// In bytes; every piece of an answer comes with a few bytes of its own
static constexpr qint64 longestReply = 1024 * 1024;
// In characters; a longer text would take so long to lay out that the window stands still.
static constexpr qsizetype longestAnswer = 50'000;
// Lines, cells of tables and marks of lists: each becomes a block of its own, which takes far longer than its
// characters.
static constexpr int mostBlocks = 2000;

// How much of an answer is shown, in characters.
static qsizetype shownLength(const QString &answer)
{
    int blocks = 0;
    bool isLineBegun = false; // before that, one line can open many lists and quotes in each other
    qsizetype length = 0;
    for (const qsizetype end = std::min(answer.size(), longestAnswer); length < end; ++length) {
        const QChar letter = answer[length];
        const bool isMark = QStringView(u"-*+>.)").contains(letter);
        if ((letter == u'\n' || letter == u'|' || (isMark && !isLineBegun)) && ++blocks == mostBlocks)
            break;
        isLineBegun = letter != u'\n' && (isLineBegun || !(isMark || letter.isSpace() || letter.isDigit()));
    }
    return length;
}

AssistantChat::AssistantChat(const AssistantNeeds &needs, RoomSession &session)
    : m_needs(needs), m_session(session), m_messages(needs.clock)
{
    connect(&session.localUser(), &LocalUser::changed, this, &AssistantChat::changed);
}

QString AssistantChat::userName() const
{
    const QString &name = m_session.localUser().displayName();
    return name.isEmpty() ? "?" : name;
}

void AssistantChat::open(const QString &roomName)
{
    if (m_messages.rowCount() == 0) {
        const QVariantMap names{{"userName", userName()}, {"roomName", roomName.isEmpty() ? "?" : roomName}};
        m_messages.appendAssistantMessage(AssistantMessages::Assistant, m_needs.text("ai.welcome_message", names));
    }
    m_isOpen = true;
    Q_EMIT changed();
}

void AssistantChat::close()
{
    m_asking.end();
    if (m_isSending && m_messages.isLastAnswerEmpty())
        m_messages.removeLast();
    m_isOpen = false;
    setSending(false);
}

void AssistantChat::setSending(bool is)
{
    m_isSending = is;
    Q_EMIT changed();
}

void AssistantChat::submitAssistantMessage(const QString &text)
{
    const QString question = text.trimmed();
    if (question.isEmpty() || m_isSending)
        return;
    Q_EMIT submitted();
    m_asking.restart(assistantChat(question));
}

Task<> AssistantChat::assistantChat(QString question)
{
    m_messages.appendAssistantMessage(AssistantMessages::User, question);
    m_answer.clear();
    setSending(true);
    const QString token = co_await sessionToAct(m_needs, m_needs.sessionStore);
    if (token.isEmpty()) {
        // "Error: please sign in again". Agreed: Arabic in every language
        m_messages.appendAssistantMessage(AssistantMessages::Assistant, "خطأ: يرجى تسجيل الدخول مجدداً");
    } else {
        try {
            co_await readAnswer(request(token, question));
        } catch (const FailureError &error) {
            tellFailure(error.failure);
        }
    }
    setSending(false);
}

HttpRequest AssistantChat::request(const QString &token, const QString &question) const
{
    const QDateTime now = m_needs.clock.now();
    const QJsonObject body{{"session_token", token},
                           {"message", question},
                           {"room_number", m_session.localUser().join().roomNumber},
                           {"display_name", encodeB64Text(m_session.localUser().displayName())},
                           {"history", m_messages.history()},
                           {"timezone", now.timeZoneAbbreviation()},
                           {"utc_offset_minutes", now.offsetFromUtc() / 60}};
    return {.method = "POST",
            .address = m_needs.addresses.fixedKitUrl("ai_chat"),
            .headers = {{"Content-Type", "application/json"}},
            .body = encodeJson(body),
            .longestReply = longestReply};
}

Task<std::shared_ptr<HttpStream>> AssistantChat::post(HttpRequest request)
{
    co_return co_await m_needs.http.open(std::move(request));
}

Task<> AssistantChat::readAnswer(HttpRequest request)
{
    const auto stream = co_await within(m_needs.clock, patience, post(std::move(request)));
    if (!stream)
        throw FailureError({.kind = Failure::TimedOut, .message = "AI chat stream timeout"});
    HttpStream &reply = **stream;
    m_messages.appendAssistantMessage(AssistantMessages::Assistant, "");

    ReplyLines lines(m_needs.clock, reply, patience);
    auto line = co_await lines.next();
    while (line && !handleAssistantStreamLine(*line))
        line = co_await lines.next();
    // The reply was an error page, or an answer without any text.
    if (m_messages.isLastAnswerEmpty())
        throw FailureError({.kind = failureKind(reply.status, Failure::Unreadable), .status = reply.status});
}

// Returns whether this was the answer's last line.
bool AssistantChat::handleAssistantStreamLine(const QByteArray &line)
{
    const QByteArray text = line.trimmed();
    if (!text.startsWith("data: "))
        return false;
    const QByteArray payload = text.sliced(6).trimmed();
    if (payload == "[DONE]")
        return true;
    const QJsonObject event = decodeJson(payload).toObject();
    if (const QString error = event["error"].toVariant().toString(); !error.isEmpty()) {
        // Agreed: the service's own error replaces what has arrived of the answer. After other failures that stays.
        m_messages.setLastAssistantMessageContent("❌ " + error);
        return true;
    }
    const QString piece = event["content"].toString();
    const bool isFirst = m_answer.isEmpty();
    if (isFirst && piece.trimmed().isEmpty())
        return false; // otherwise an empty row would look like an answer
    m_answer += piece;
    const qsizetype shown = shownLength(m_answer);
    const bool isTooLong = shown < m_answer.size();
    m_answer.truncate(shown);
    m_messages.setLastAssistantMessageContent(m_answer);
    if (isFirst)
        Q_EMIT changed();
    if (isTooLong)
        throw FailureError({.kind = Failure::FileTooLarge, .message = "the answer is too long"});
    return false;
}

// The part of the answer that has arrived stays in the conversation.
void AssistantChat::tellFailure(const Failure &failure)
{
    const bool isTooLong = failure.kind == Failure::FileTooLarge;
    const QString text = "❌ " + (isTooLong ? m_needs.text("ai.answer_too_long") : describeLoadError(failure));
    if (m_messages.isLastAnswerEmpty())
        m_messages.setLastAssistantMessageContent(text);
    else
        m_messages.appendAssistantMessage(AssistantMessages::Assistant, text);
}
