// Everything that a class needs to speak with the user. There is one for the whole program. It holds only references,
// so a class that may outlive the one it was given keeps a copy.
#pragma once

#include "base/Clock.h"
#include "base/Translations.h"
#include "services/AccountChanges.h"
#include "ui/Dialogs.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Openers.h"

// A question that is answered by yes or no. Its texts are keys.
//
//     const Question question{.title = "room.clear_chat.title", ...}; // the compiler wants a name for it
//     const bool isSure = co_await m_ui.ask(question);
struct Question {
    QString title;
    QString text;
    QString cancel;
    QString confirm;
    QVariantMap values = {}; // what the texts' placeholders stand for
    QString icon = {};
    QColor iconColor = {};
    QColor confirmColor = {};
    bool isDangerous = false;
};

// Something that opens by itself, such as a poll. Until then a card with this icon and text tells of it.
struct Arrival {
    QString icon;
    QString text;
    bool isAwaited = false; // it follows what he has just seen, so it opens at once
    Clock::Duration freshFor = Clock::Duration::max(); // later it opens only by its card
    std::function<bool()> mayGiveWay = [] { return true; };
};

struct Ui {
    Clock &clock;
    Translations &texts;
    Dialogs &dialogs;
    Notices &notices;
    Openers &openers;
    Navigator &navigator;
    AccountChanges &changes;

    QString text(const QString &key, const QVariantMap &values = {}) const { return texts.text(key, values); }

    // False for a no, and also when the user closes the question.
    Task<bool> ask(Question question) const;
    // For a question that closes when `isMeant` no longer holds, as with a right that he has lost meanwhile.
    Task<bool> askWhile(std::function<bool()> isMeant, Question question) const;
    // The same where a no does something, too: nothing when the user closes the question.
    Task<std::optional<bool>> choose(Question question) const;

    // Shows a dialog that opens by itself, when the user is free. It gives way to a question such as a quiz's, and comes
    // back when he is free again. Unless he has clicked its card, the keyboard stays with what he is doing.
    Task<std::optional<QVariant>> showWhenFree(Arrival arrival, QString view, QVariantMap values) const;
    // For what isn't a dialog, or not always the same: only waits, and tells of it with a card. Returns whether he has
    // clicked that.
    Task<bool> waitUntilFree(QString icon, QString text) const;

    // A short notice that something was done.
    void tell(const QString &key, const QVariantMap &values = {},
              Clock::Duration duration = std::chrono::seconds(2)) const;
    // The same for what only the view shows in which he asked for it, and which he has closed since.
    void tellDone() const { tell("common.done", {}, std::chrono::seconds(4)); }
    // A short notice that tells why something the user did has no effect.
    void refuse(const QString &key, const QVariantMap &values = {}, Notices::Kind kind = Notices::Warning) const;
};
