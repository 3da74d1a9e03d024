// How something went that staff did, and the way that all of it goes: a notice that it is under way, the action, and a
// notice of its outcome.
#pragma once

#include "services/Change.h"
#include "ui/Ui.h"

struct Outcome {
    enum Kind { Done, HalfDone, Failed };

    QString text;
    Kind kind = Failed;
    Clock::Duration shownFor = std::chrono::seconds(4);

    static Outcome done(const QString &text) { return {text, Done, std::chrono::seconds(2)}; }
    static Outcome failed(const QString &text) { return {text}; }

    // What became of a change. `refused` is said where the service gives no reason of its own.
    static Outcome of(const Ui &ui, const ChangeResult &result, const QString &done, const QString &refused);

    bool isDone() const { return kind == Done; }
    void tell(const Ui &ui) const;

    static inline const QColor green = 0x4CAF50, orange = 0xF57C00, red = 0xF44336;
};

Task<Outcome> carryOut(const Ui &ui, QString progress, Task<Outcome> action);
