// The result of an action of the staff, and the steps that all these actions share: a notice that it is being done, the
// action itself, and a notice of its result.
#pragma once

#include "services/Change.h"
#include "ui/Ui.h"

struct Outcome {
    enum Kind { Done, HalfDone, Failed, Dropped };

    QString text;
    Kind kind = Failed;
    Clock::Duration shownFor = std::chrono::seconds(4);

    static Outcome done(const QString &text) { return {text, Done, std::chrono::seconds(2)}; }
    static Outcome failed(const QString &text) { return {text}; }
    static Outcome dropped() { return {{}, Dropped}; } // by the user himself, who needn't be told

    // Turns the result of a change into an outcome. `refused` is the text for a refusal without
    // a reason from the service.
    static Outcome of(const Ui &ui, const ChangeResult &result, const QString &done, const QString &refused);

    bool isDone() const { return kind == Done; }
    void tell(const Ui &ui) const;
};

Task<Outcome> carryOut(const Ui &ui, QString progress, Task<Outcome> action);
