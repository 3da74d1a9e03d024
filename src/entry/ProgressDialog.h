// Tells the user what he is waiting for. The dialog is open as long as this object exists. It has a button to cancel
// only for what the user hasn't asked for.
#pragma once

#include "ui/Dialogs.h"

class ProgressDialog
{
public:
    ProgressDialog(Dialogs &dialogs, const QString &text, std::function<void()> cancel = nullptr)
    {
        const QVariantMap values{{"text", text}, {"canCancel", cancel != nullptr}};
        m_shown.run([this, &dialogs, values, cancel]() -> Task<> {
            const auto answer = co_await dialogs.showAppDialog("RoomConnectingDialog", values);
            if (!answer || !cancel)
                co_return;
            m_isCancelled = true;
            cancel();
        });
    }

    bool isCancelled() const { return m_isCancelled; }

private:
    bool m_isCancelled = false;
    Scope m_shown;
};
