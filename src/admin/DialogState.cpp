/*
 * Opens a dialog around a state object and deletes that object on the way out if no dialog has
 * adopted it.
 */
#include "DialogState.h"

#include <QScopeGuard>

Task<std::optional<QVariant>> DialogState::show(const Ui &ui, QString view, QString name, DialogState *state)
{
    const QPointer made(state);
    // goWith sets the parent, so a state without one still belongs to this function. The QPointer
    // is null if the state has already been deleted, which prevents a second deletion.
    const auto unseen = qScopeGuard([made] {
        if (made && !made->parent())
            delete made;
    });
    const QVariantMap values{{name, QVariant::fromValue<QObject *>(state)}};
    co_return co_await ui.dialogs.showAppDialog(view, values);
}
