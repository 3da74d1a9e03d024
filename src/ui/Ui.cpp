/*
 * Puts questions, self-opening dialogs and short notices before the user, with texts looked up by
 * key. ask() and askWhile() rest on choose(), which keeps a no apart from a closed question, and
 * they turn both into false. What opens by itself first waits in waitWithCard() until the user is
 * free or clicks the card.
 */
#include "Ui.h"

#include <QLoggingCategory>

Q_LOGGING_CATEGORY(logRefusals, "tavu.input")

Task<bool> Ui::ask(Question question) const
{
    const auto answer = co_await choose(std::move(question));
    co_return answer.value_or(false);
}

Task<bool> Ui::askWhile(std::function<bool()> isMeant, Question question) const
{
    const auto isSure = co_await during(clock, std::move(isMeant), ask(std::move(question)));
    // Empty when `isMeant` stopped holding before there was an answer, which counts as a no.
    co_return isSure.value_or(false);
}

Task<std::optional<bool>> Ui::choose(Question question) const
{
    QVariantMap values{{"title", text(question.title, question.values)},
                       {"text", text(question.text, question.values)},
                       {"cancelText", text(question.cancel)},
                       {"confirmText", text(question.confirm)},
                       {"icon", question.icon},
                       {"danger", question.isDangerous}};
    if (question.iconColor.isValid())
        values.insert("iconColor", question.iconColor);
    if (question.confirmColor.isValid())
        values.insert("confirmColor", question.confirmColor);
    const auto answer = co_await dialogs.showAppDialog("ConfirmDialog", values);
    co_return answer ? std::optional(answer->toBool()) : std::nullopt;
}

// Returns whether the user has clicked the card.
static Task<bool> waitWithCard(Ui ui, std::function<bool()> mayCome, QString icon, QString text)
{
    if (mayCome())
        co_return false;
    const Dialogs::Waiting waiting(ui.dialogs, icon, text);
    while (!mayCome()) {
        // The wait is cut into seconds because nothing announces that `mayCome` has changed: it
        // has to be asked again.
        const bool isCalled = co_await within(ui.clock, std::chrono::seconds(1), waiting.called);
        if (isCalled)
            co_return true;
    }
    co_return false;
}

Task<std::optional<QVariant>> Ui::showWhenFree(Arrival arrival, QString view, QVariantMap values) const
{
    const Clock::Duration begin = clock.elapsed();
    bool isCalled = false;
    // `begin` is set once, so time spent open or waiting counts as well. Once freshFor has passed
    // this stays false, and only a click on the card opens the dialog.
    const std::function<bool()> mayOpen = [&] {
        return dialogs.mayOpen() && clock.elapsed() - begin < arrival.freshFor;
    };
    // What he has called himself stays where he wants it.
    const std::function<bool()> mayStay = [&] { return isCalled || !dialogs.isAsked() || !arrival.mayGiveWay(); };
    // A dialog that had to give way is no longer awaited, so the next round waits with the card
    // even if the first one opened at once.
    for (;; arrival.isAwaited = false) {
        if (!arrival.isAwaited)
            isCalled = co_await waitWithCard(*this, mayOpen, arrival.icon, arrival.text);
        values.insert("focus", isCalled);
        const auto answer = co_await during(clock, mayStay, dialogs.showAppDialog(view, values));
        // There are two layers: the outer one is empty when the dialog gave way, the inner one
        // when the user closed it. Only the first leads to another round.
        if (answer)
            co_return *answer;
    }
}

Task<bool> Ui::waitUntilFree(QString icon, QString text) const
{
    // Captures the Dialogs object itself and not `this`, since the task runs on after this
    // function has returned.
    const std::function<bool()> isFree = [&dialogs = dialogs] { return !dialogs.isBusy(); };
    return waitWithCard(*this, isFree, icon, text);
}

void Ui::tell(const QString &key, const QVariantMap &values, Clock::Duration duration) const
{
    notices.showSnackBar(text(key, values), Notices::Plain, duration);
}

void Ui::refuse(const QString &key, const QVariantMap &values, Notices::Kind kind) const
{
    qCInfo(logRefusals, "Refused, and the user is told why: %s", qUtf8Printable(key));
    notices.showSnackBar(text(key, values), kind, std::chrono::seconds(3));
}
