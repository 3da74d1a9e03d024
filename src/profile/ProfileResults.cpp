#include "ProfileResults.h"

#include "services/RefusalText.h"
#include "ui/Theme.h"

static constexpr qsizetype longestReason = 100;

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

void ProfileResults::tell(const ChangeResult &result, const QString &doneKey, const QString &failedKey)
{
    if (!result.isDone()) {
        const bool isKnown = result.kind != ChangeResult::Unknown;
        m_dialogs.run(show(isKnown ? "profile.error.title" : "profile.error.unanswered_title",
                           reasonOf(result, failedKey), "error",
                           isKnown ? Theme::dangerColor() : Theme::warningColor()));
    } else if (m_isEditorOpen) {
        m_dialogs.run(show("profile.success.title", m_ui.text(doneKey), "check-circle", Theme::successColor()));
    }
}

void ProfileResults::showProfileErrorDialog(const QString &text)
{
    m_dialogs.run(show("profile.error.title", text, "error", Theme::dangerColor()));
}

bool ProfileResults::mayChange(const ProfileOwner &owner)
{
    if (owner.editKey.isEmpty())
        showProfileErrorDialog(m_ui.text("profile.error.alk_missing"));
    return !owner.editKey.isEmpty();
}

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
    if (result.kind == ChangeResult::NotDone && failure && keys.contains(failure->kind))
        return failed + u' ' + m_ui.text("profile.error.generic", {{"detail", m_ui.text(keys[failure->kind])}});
    const QString reason = refusalText(m_ui.texts, result, failed);
    return reason.size() > longestReason ? reason.left(longestReason) + "..." : reason;
}
