// The result of an action of the staff, and the steps that all these actions share: a notice that it is being done, the
// action itself, and a notice of its result.
#pragma once

#include "services/Change.h"
#include "ui/Ui.h"

struct Outcome {
    using Action = std::function<Task<Outcome>()>;
    enum Kind {
        Done,
        Waiting, // the service has done it, but the room hasn't followed yet
        HalfDone,
        Failed,
        Dropped,
    };

    QString text;
    Kind kind = Failed;
    Clock::Duration shownFor = std::chrono::seconds(4);

    static Outcome done(const QString &text) { return {text, Done, std::chrono::seconds(2)}; }
    static Outcome failed(const QString &text) { return {text}; }
    static Outcome dropped() { return {{}, Dropped}; } // by the user himself, who needn't be told

    // Turns the result of a change into an outcome. `refused` is the text for a refusal without
    // a reason from the service.
    static Outcome of(const Ui &ui, const ChangeResult &result, const QString &done, const QString &refused);

    bool isDone() const { return kind == Done || kind == Waiting; }
    void tell(const Ui &ui) const;
};

// What the user orders belongs to his account (services/AccountChanges.h): it goes on without the panel and without the
// room, and tells him its outcome wherever he is. So `action` must hold nothing that ends with them. What is left to do
// in the room follows the outcome, which can be awaited:
//
//     const Outcome outcome = co_await carryOut(m_ui, matter, progress, action);
//     tellTheRoom(outcome);
Eventual<Outcome> carryOut(const Ui &ui, const QString &matter, const QString &progress, const Outcome::Action &action);
