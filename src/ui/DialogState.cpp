#include "DialogState.h"

#include <QPointer>
#include <QScopeGuard>

Task<std::optional<QVariant>> DialogState::show(const Ui &ui, QString view, QString name,
                                                std::unique_ptr<DialogState> state)
{
    const QPointer made(state.release());
    const auto unseen = qScopeGuard([made] {
        if (made && !made->parent())
            delete made;
    });
    const QVariantMap values{{name, QVariant::fromValue<QObject *>(made)}};
    co_return co_await ui.dialogs.showAppDialog(view, values);
}
