// Dialogs without a screen. Each gets the answer that the test has prepared; without one it stays open.
#pragma once

#include "ui/Dialogs.h"

#include <QHash>
#include <QScopeGuard>

class ScriptedDialogs : public Dialogs
{
public:
    ScriptedDialogs() : Dialogs(nullptr) {}

    Task<std::optional<QVariant>> showAppDialog(QString view, QVariantMap values) override
    {
        shown << view;
        latest = values;
        open << view;
        whenShown();
        const auto closed = qScopeGuard([this, view] { open.removeOne(view); });
        // Not takeFirst(): debug builds with Qt 6.8 can't assign anything to a list that it has emptied.
        if (auto &next = answers[view]; !next.isEmpty())
            co_return std::exchange(next, next.sliced(1)).first();
        const Eventual<std::optional<QVariant>> answer;
        m_waiting[view] = answer;
        co_return co_await answer;
    }

    void answer(const QString &view, const std::optional<QVariant> &value) { m_waiting.take(view).set(value); }

    bool isOpen() const override { return !open.isEmpty(); }
    bool shows(const QString &view) const override { return open.contains(view); }

    QHash<QString, QList<std::optional<QVariant>>> answers; // by the dialog's name, in their order
    std::function<void()> whenShown = [] {};
    QStringList shown;
    QStringList open;
    QVariantMap latest; // the values that the latest dialog was given

private:
    QHash<QString, Eventual<std::optional<QVariant>>> m_waiting; // the latest of each name
};
