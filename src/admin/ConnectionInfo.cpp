/*
 * Fetches one person's connection data and shows it as rows in a dialog, together with a
 * plain-text copy. The request and a loading dialog run side by side and share one answer, and the
 * first to finish decides whether the flow goes on. A good reply is read into a
 * ParticipantUserInfo and handed to the final dialog; a refused or unreadable one ends in a
 * failure notice.
 */
#include "ConnectionInfo.h"

#include "base/JsonRecord.h"
#include "services/RefusalText.h"

ParticipantUserInfo readParticipantUserInfo(const Translations &texts, const QJsonObject &json)
{
    const JsonRecord record(json);
    const QString unknown = texts.text("participants.user_info.unknown");
    const QString notAvailable = texts.text("participants.user_info.not_available");
    // The display name gets no replacement text, so that showInfo can recognise an empty one.
    // Trimming makes a name of mere blanks count as empty, too.
    return {.displayName = record.text("display_name").trimmed(),
            .country = record.text("country", unknown),
            .ipAddress = record.text("ip_address", notAvailable),
            .googleId = record.text("google_id", notAvailable),
            .connectedSince = record.text("connected_since", unknown)};
}

static QString label(const Translations &texts, const QString &name)
{
    return texts.text("participants.user_info." + name);
}

QString userInfoClipboardText(const Translations &texts, const ParticipantUserInfo &info)
{
    const auto line = [&](const QString &name, const QString &value) {
        return texts.text("common.labelled", {{"label", label(texts, name)}, {"value", value}});
    };
    return QStringList{line("username", info.displayName), line("country", info.country), line("ip", info.ipAddress),
                       line("identifier", info.googleId), line("connected_since", info.connectedSince)}
        .join(u'\n');
}

// The identity is taken by value because the coroutine keeps using it after the caller has gone
// on.
static Task<> ask(const ModerationCalls &calls, QString identity, Eventual<std::optional<ApiReply>> answer)
{
    const ApiReply reply = co_await calls.fetchParticipantUserInfo(identity);
    answer.set(reply);
}

static Task<> showThatItLoads(const Ui &ui, Eventual<std::optional<ApiReply>> answer)
{
    co_await ui.dialogs.showAppDialog("LoadingDialog");
    // An empty answer means that the user closed the loading dialog, which sets it apart from a
    // failed reply.
    answer.set(std::nullopt);
}

static Task<> showInfo(const Ui &ui, ParticipantUserInfo info, QString name)
{
    // This has to come before the values are put together, as both the dialog's title data and the
    // copied text use the name. With a display name of "  ", the reader yields "" and the name
    // from the target is shown.
    if (info.displayName.isEmpty())
        info.displayName = name;
    enum Kind { Words, Code };
    const auto row = [&](const char *icon, const char *name, const QString &value, Kind kind) {
        return QVariantMap{
            {"icon", icon}, {"label", label(ui.texts, name)}, {"value", value}, {"isCode", kind == Code}};
    };
    const QVariantList rows{row("public", "country", info.country, Words), row("lan", "ip", info.ipAddress, Code),
                            row("fingerprint", "identifier", info.googleId, Code),
                            row("schedule", "connected_since", info.connectedSince, Words)};
    const QVariantMap values{
        {"name", info.displayName}, {"rows", rows}, {"copied", userInfoClipboardText(ui.texts, info)}};
    co_await ui.dialogs.showAppDialog("ConnectionInfoDialog", values);
}

Task<> fetchAndShowUserInfo(const Ui &ui, const ModerationCalls &calls, ModerationTarget target)
{
    const auto refuse = [&ui](const QString &key, const QVariantMap &values = {}) {
        ui.notices.showSnackBar(ui.text("participants.user_info." + key, values), Notices::Failure);
    };
    if (!calls.hasSession()) {
        refuse("fetch_error");
        co_return;
    }
    Eventual<std::optional<ApiReply>> answer;
    Scope asking;
    asking.run(ask(calls, target.identity, answer));
    asking.run(showThatItLoads(ui, answer));
    const auto reply = co_await answer;
    // Ends whichever of the two flows is still running: the loading dialog after a reply, or the
    // request after the dialog was closed.
    asking.end();
    if (!reply)
        co_return;
    // A successful reply without a `user_info` object is treated like a refusal, since there is
    // nothing to read from it.
    if (!reply->isSuccess() || !reply->json["user_info"].isObject()) {
        const QString failed = ui.text("participants.user_info.fetch_failed");
        ui.notices.showSnackBar(refusalText(ui.texts, *reply, failed), Notices::Failure);
        co_return;
    }
    // The optional carries the result out of the try block, so the dialog is awaited outside it
    // and only failures in reading are reported as `general_error`.
    std::optional<ParticipantUserInfo> info;
    try {
        info = readParticipantUserInfo(ui.texts, reply->json["user_info"].toObject());
    } catch (const FailureError &failure) {
        refuse("general_error", {{"error", QString::fromUtf8(failure.what())}});
        co_return;
    }
    co_await showInfo(ui, *info, target.name);
}
