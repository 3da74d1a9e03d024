// How something went that staff did, and the way that all of it goes: a notice that it is under way, the action, and a
// notice of its outcome.
#pragma once

#include "ui/Ui.h"

struct Outcome {
    QString text;
    QColor color;
    Clock::Duration shownFor = std::chrono::seconds(2);

    static Outcome done(const QString &text) { return {text, green}; }
    static Outcome failed(const QString &text) { return {text, red, std::chrono::seconds(4)}; }
    bool isDone() const { return color == green; }

    static inline const QColor green = 0x4CAF50, orange = 0xF57C00, red = 0xF44336;
};

Task<Outcome> carryOut(const Ui &ui, QString progress, Task<Outcome> action);
