#include "Outcome.h"

Task<Outcome> carryOut(const Ui &ui, QString progress, Task<Outcome> action)
{
    ui.notices.showProgress(progress);
    const Outcome outcome = co_await std::move(action);
    ui.notices.showSnackBar(outcome.text, outcome.color, outcome.shownFor);
    co_return outcome;
}
