#include "Outcome.h"

#include "services/RefusalText.h"

Outcome Outcome::of(const Ui &ui, const ChangeResult &result, const QString &done, const QString &refused)
{
    switch (result.kind) {
    case ChangeResult::Done:
        return Outcome::done(done);
    case ChangeResult::Refused:
        return failed(refusalText(ui.texts, result.reply, refused));
    case ChangeResult::NotDone:
        return failed(ui.text("error.connection_error"));
    default:
        return failed(ui.text("admin.outcome_unknown"));
    }
}

void Outcome::tell(const Ui &ui) const
{
    const QColor &color = kind == Done ? green : kind == HalfDone ? orange : red;
    ui.notices.showSnackBar(text, color, shownFor);
}

Task<Outcome> carryOut(const Ui &ui, QString progress, Task<Outcome> action)
{
    ui.notices.showProgress(progress);
    const Outcome outcome = co_await std::move(action);
    outcome.tell(ui);
    co_return outcome;
}
