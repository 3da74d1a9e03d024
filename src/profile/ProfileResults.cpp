/*
 * Runs each change through the shared runner in m_ui.changes and turns its outcome into one
 * sentence for the user. A file that can't be sent and an answer from the service take separate
 * branches, but both end in a dialog while the editor is open and in a snack bar otherwise. Which
 * of the two is decided when the outcome arrives, not when the change is sent. mayChange and
 * mayUpload report in the same way, but carryOut doesn't call them.
 */
#include "ProfileResults.h"

#include "base/FailureTexts.h"
#include "services/RefusalText.h"
#include "ui/Theme.h"

// In characters, without the three dots that mark a cut.
static constexpr qsizetype longestReason = 100;

// `title` is the key of a text, while `text` is already a finished sentence. All parameters are
// values, because the coroutine still runs after its caller has returned.
Task<> ProfileResults::show(QString title, QString text, QString icon, QColor color)
{
    const QVariantMap values{{"title", m_ui.text(title)},
                             {"text", text},
                             {"icon", icon},
                             {"iconColor", color},
                             {"cancelText", QString()},
                             {"confirmText", m_ui.text("profile.save.ok")}};
    co_await m_ui.dialogs.showAppDialog("ConfirmDialog", values);
}

namespace {

// If `fault` is set, `result` still has its default value and says nothing about the change.
struct Sent {
    ChangeResult result = {};
    std::optional<Failure::Kind> fault = {}; // of the file
};

} // namespace

void ProfileResults::carryOut(const QString &what, const std::function<Task<ChangeResult>()> &send, const Texts &texts)
{
    // Copies `send`, as the reference is only sure to be valid until carryOut returns.
    const auto attempt = [send]() -> Task<Sent> {
        Sent sent;
        try {
            sent.result = co_await send();
        } catch (const FailureError &error) {
            // Only a FailureError becomes a result here; any other exception leaves the coroutine.
            sent.fault = error.failure.kind;
        }
        co_return sent;
    };
    // The answer may come long after this call, so `texts` is copied, and this object must still
    // exist by then.
    m_ui.changes.run<Sent>(matter(what), attempt, [this, texts](const Sent &sent) {
        if (sent.fault)
            showProfileErrorDialog(imageUploadErrorMessage(m_ui.texts, *sent.fault));
        else
            tell(sent.result, texts);
    });
}

void ProfileResults::tell(const ChangeResult &result, const Texts &texts)
{
    const bool isRefused = result.kind == ChangeResult::Refused;
    const bool isKnown = result.kind != ChangeResult::Unknown;
    // An unknown outcome takes the `failed` text too; only a refusal takes `refused`.
    const QString text =
        result.isDone() ? m_ui.text(texts.done) : reasonOf(result, isRefused ? texts.refused : texts.failed);
    if (!m_isEditorOpen)
        m_ui.notices.showSnackBar(text, result.isDone() ? Notices::Success : Notices::Failure, std::chrono::seconds(8));
    else if (result.isDone())
        m_dialogs.run(show("profile.success.title", text, "check-circle", Theme::successColor()));
    else
        m_dialogs.run(show(isKnown ? "profile.error.title" : "profile.error.unanswered_title", text, "error",
                           isKnown ? Theme::dangerColor() : Theme::warningColor()));
}

void ProfileResults::showProfileErrorDialog(const QString &text)
{
    if (m_isEditorOpen)
        m_dialogs.run(show("profile.error.title", text, "error", Theme::dangerColor()));
    else
        m_ui.notices.showSnackBar(text, Notices::Failure, std::chrono::seconds(8));
}

bool ProfileResults::mayChange(const ProfileOwner &owner)
{
    if (owner.editKey.isEmpty())
        showProfileErrorDialog(m_ui.text("profile.error.alk_missing"));
    return !owner.editKey.isEmpty();
}

// Checks the edit key first, so a user who lacks both is told only about that one.
bool ProfileResults::mayUpload(const ProfileOwner &owner)
{
    if (!mayChange(owner))
        return false;
    if (owner.googleId.isEmpty())
        showProfileErrorDialog(m_ui.text("profile.error.google_id_missing"));
    return !owner.googleId.isEmpty();
}

QString ProfileResults::reasonOf(const ChangeResult &result, const QString &failedKey) const
{
    static const QHash<int, QString> keys{{Failure::Offline, "error.internet_issue"},
                                          {Failure::TimedOut, "error.connection_timeout"},
                                          {Failure::InsecureConnection, "error.secure_connection"},
                                          {Failure::Unavailable, "error.server_unavailable"},
                                          {Failure::Server, "error.server_unavailable"}};
    const QString failed = m_ui.text(failedKey);
    const auto &failure = result.reply.failure;
    // Only for a change that is known not to be done: after a timeout the user reads the failed
    // sentence, a space, and the generic sentence with the timeout as its detail. An unknown
    // outcome goes on to refusalText, even with the same failure.
    if (result.kind == ChangeResult::NotDone && failure && keys.contains(failure->kind))
        return failed + u' ' + m_ui.text("profile.error.generic", {{"detail", m_ui.text(keys[failure->kind])}});
    const QString reason = refusalText(m_ui.texts, result, failed);
    // A reason of 130 characters becomes its first 100 and three dots; one of exactly 100 stays
    // whole.
    return reason.size() > longestReason ? reason.left(longestReason) + "..." : reason;
}
