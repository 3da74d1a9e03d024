#include "DialogState.h"

#include <QPointer>
#include <QScopeGuard>

Task<std::optional<QVariant>> DialogState::show(const Ui &ui, QString view, QString name,
                                                std::unique_ptr<DialogState> state)
{
    state->m_ui.emplace(ui);
    const QPointer made(state.release());
    const auto unseen = qScopeGuard([made] {
        if (made && !made->parent())
            delete made;
    });
    const QVariantMap values{{name, QVariant::fromValue<QObject *>(made)}};
    co_return co_await ui.dialogs.showAppDialog(view, values);
}

void DialogState::setOwner(QObject *dialog)
{
    setParent(dialog);
    connect(dialog, &QObject::destroyed, this, [this] {
        if (!isSending())
            return; // it is deleted with the dialog
        setParent(&m_ui->dialogs);
        m_staying.run(stayWhileSending());
    });
}

// It looks from time to time, as it must not be deleted by a signal of the flow that sends.
Task<> DialogState::stayWhileSending()
{
    while (isSending())
        co_await m_ui->clock.sleep(std::chrono::seconds(1));
    deleteLater();
}
