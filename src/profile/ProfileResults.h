// Tells the user how it went with what he changed of his profile.
#pragma once

#include "services/RefusalText.h"
#include "ui/Ui.h"

// Whose profile, and what lets him change it.
struct ProfileOwner {
    QString displayName = {};
    QString editKey = {};
    QString googleId = {};
};

class ProfileResults
{
public:
    explicit ProfileResults(const Ui &ui) : m_ui(ui) {}

    // While the editor is closed he hears only of what failed.
    void setEditorOpen(bool isOpen) { m_isEditorOpen = isOpen; }

    void showProfileSuccessDialog(const QString &key);
    void showProfileErrorDialog(const QString &text);

    // Whether the service can know who wants to change what. Else he is told what is missing.
    bool mayChange(const ProfileOwner &owner);
    bool mayUpload(const ProfileOwner &owner);

    // In the service's own words where it has some, else what it is that failed, and why.
    QString reasonOf(const ApiReply &reply, const QString &whatKey) const;

private:
    Task<> show(QString title, QString text, QString icon, QColor color);

    const Ui &m_ui;
    bool m_isEditorOpen = false;
    Scope m_dialogs;
};
