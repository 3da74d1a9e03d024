// What the gifts need of the rest of the program.
#pragma once

#include "platform/Preferences.h"
#include "services/ExternalLinks.h"
#include "services/SecureSessionStore.h"
#include "services/ServiceApi.h"
#include "ui/Ui.h"

struct GiftNeeds : Ui {
    ServiceApi &api;
    SecureSessionStore &sessionStore;
    Preferences &preferences;
    ExternalLinks &links;

    // Shows what is only to be read. The texts are ready, as the second may be the service's own words.
    Task<> explain(QString title, QString text) const
    {
        co_await dialogs.showAppDialog("ConfirmDialog", explanation(title, text));
    }
    // The dialog's values. As it tells of money, it is still there when the user has lost the room while he was away.
    QVariantMap explanation(const QString &title, const QString &text) const
    {
        return {{"title", title},
                {"text", text},
                {"cancelText", ""},
                {"confirmText", Ui::text("gifts.ok")},
                {"outlastsPage", true}};
    }
};
