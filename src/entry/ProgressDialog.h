// Says what is going on while a flow waits. The user can't close it: it goes with the flow that shows it.
#pragma once

#include "ui/Dialogs.h"

class ProgressDialog
{
public:
    ProgressDialog(Dialogs &dialogs, const QString &text)
    {
        const QVariantMap values{{"text", text}};
        m_shown.run([&dialogs, values]() -> Task<> { co_await dialogs.showAppDialog("RoomConnectingDialog", values); });
    }

private:
    Scope m_shown;
};
