#include "Outcome.h"

#include "services/RefusalText.h"

Outcome Outcome::of(const Ui &ui, const ChangeResult &result, const QString &done, const QString &refused)
{
    if (result.isDone())
        return Outcome::done(done);
    const bool isNotDone = result.kind == ChangeResult::NotDone;
    return failed(refusalText(ui.texts, result, isNotDone ? ui.text("error.connection_error") : refused));
}

void Outcome::tell(const Ui &ui) const
{
    if (kind == Dropped)
        return;
    const Notices::Kind shown = kind == Done       ? Notices::Success
                                : kind == HalfDone ? Notices::Warning
                                                   : Notices::Failure;
    ui.notices.showSnackBar(text, shown, shownFor);
}

Task<Outcome> carryOut(const Ui &ui, QString progress, Task<Outcome> action)
{
    ui.notices.showProgress(progress);
    const Outcome outcome = co_await std::move(action);
    outcome.tell(ui);
    co_return outcome;
}
