// Tells the user whether the changes to his profile were saved.
#pragma once

#include "services/RefusalText.h"
#include "ui/Ui.h"

// The user's profile, and the keys that let him change it.
struct ProfileOwner {
    QString displayName = {};
    QString editKey = {};
    QString googleId = {};
};

class ProfileResults
{
public:
    explicit ProfileResults(const Ui &ui) : m_ui(ui) {}

    // While the editor is closed, the user is told only of failures.
    void setEditorOpen(bool isOpen) { m_isEditorOpen = isOpen; }

    void showProfileSuccessDialog(const QString &key);
    void showProfileErrorDialog(const QString &text);

    // Whether the user has what the service asks for before it changes a profile. Otherwise this
    // tells him what is missing.
    bool mayChange(const ProfileOwner &owner);
    bool mayUpload(const ProfileOwner &owner);

    // The service's own explanation if it gave one, else a sentence of what has failed and why.
    QString reasonOf(const ApiReply &reply, const QString &whatKey) const;

private:
    Task<> show(QString title, QString text, QString icon, QColor color);

    const Ui &m_ui;
    bool m_isEditorOpen = false;
    Scope m_dialogs;
};
