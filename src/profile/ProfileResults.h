// Sends the changes to the user's profile, and tells him whether they were saved. They belong to his account, so they go
// on when he closes the editor or leaves the room.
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

    // While the editor is closed, the user reads the result in a short notice.
    void setEditorOpen(bool isOpen) { m_isEditorOpen = isOpen; }

    // The keys of what he is told
    struct Texts {
        QString done;
        QString failed;
        QString refused = failed;
    };
    // `send` throws a FailureError when a file can't be sent.
    void carryOut(const QString &what, const std::function<Task<ChangeResult>()> &send, const Texts &texts);
    bool isUnderWay(const QString &what) const { return m_ui.changes.isUnderWay(matter(what)); }
    bool isAnyUnderWay() const { return m_ui.changes.isUnderWay(profile); }
    static QString matter(const QString &what) { return profile + u'/' + what; }

    // Whether the user has what the service asks for before it changes a profile. Otherwise this
    // tells him what is missing.
    bool mayChange(const ProfileOwner &owner);
    bool mayUpload(const ProfileOwner &owner);

private:
    static inline const QString profile = QStringLiteral("own profile");

    // Shows what became of a change: when it isn't done, the service's own explanation if it gave one, else a sentence
    // of what has failed and why.
    void tell(const ChangeResult &result, const Texts &texts);
    void showProfileErrorDialog(const QString &text);
    QString reasonOf(const ChangeResult &result, const QString &failedKey) const;
    Task<> show(QString title, QString text, QString icon, QColor color);

    const Ui &m_ui;
    bool m_isEditorOpen = false;
    Scope m_dialogs;
};
