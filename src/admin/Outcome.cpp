#include "Outcome.h"

#include "services/RefusalText.h"

#include <QLoggingCategory>

using namespace std::chrono_literals;

Q_LOGGING_CATEGORY(logOrders, "tavu.staff")

Outcome Outcome::of(const Ui &ui, const ChangeResult &result, const QString &done, const QString &refused)
{
    if (result.isDone())
        return Outcome::done(done);
    qCInfo(logOrders, "An order: %s", qUtf8Printable(describe(result)));
    const bool isNotDone = result.kind == ChangeResult::NotDone;
    return failed(refusalText(ui.texts, result, isNotDone ? ui.text("error.connection_error") : refused));
}

void Outcome::tell(const Ui &ui) const
{
    if (kind == Dropped)
        return;
    const Notices::Kind shown = kind == Done ? Notices::Success : kind == Failed ? Notices::Failure : Notices::Warning;
    ui.notices.showSnackBar(text, shown, shownFor);
}

static Task<Outcome> showProgress(Ui ui, QString progress, Outcome::Action action)
{
    const Notices::Progress shown(ui.notices, progress);
    const Clock::Duration begun = ui.clock.elapsed();
    Outcome outcome = co_await action();
    if (ui.clock.elapsed() - begun > 10s) // by now he looks elsewhere
        outcome.shownFor = 8s;
    co_return outcome;
}

Eventual<Outcome> carryOut(const Ui &ui, const QString &matter, const QString &progress, const Outcome::Action &action)
{
    const auto send = [ui, progress, action] { return showProgress(ui, progress, action); };
    return ui.changes.run<Outcome>(matter, send, [ui](const Outcome &outcome) { outcome.tell(ui); });
}
