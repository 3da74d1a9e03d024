// Tells the user whether the changes to his profile were saved.
#pragma once

#include "services/Change.h"
#include "ui/Ui.h"

// The user's profile, and the keys that let him change it.
struct ProfileOwner {
    QString displayName = {};
    QString editKey = {}; // the service calls it ALK
    QString googleId = {};
};

class ProfileResults
{
public:
    explicit ProfileResults(const Ui &ui) : m_ui(ui) {}

    // While the editor is closed, the user is told only of failures.
    void setEditorOpen(bool isOpen) { m_isEditorOpen = isOpen; }

    // Shows what became of a change: when it isn't done, the service's own explanation if it gave one, else a sentence
    // of what has failed and why.
    void tell(const ChangeResult &result, const QString &doneKey, const QString &failedKey);
    void showProfileErrorDialog(const QString &text);

    // Whether the user has what the service asks for before it changes a profile. Otherwise this
    // tells him what is missing.
    bool mayChange(const ProfileOwner &owner);
    bool mayUpload(const ProfileOwner &owner);

private:
    QString reasonOf(const ChangeResult &result, const QString &failedKey) const;
    Task<> show(QString title, QString text, QString icon, QColor color);

    const Ui &m_ui;
    bool m_isEditorOpen = false;
    Scope m_dialogs;
};
