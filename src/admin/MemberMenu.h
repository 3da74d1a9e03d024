// What the staff can do with one person, for as long as his menu is open. The entries can change meanwhile: the
// user's rights arrive late, the person goes on stage, or somebody else of the staff is quicker. `changed` tells so;
// then read sections() again.
#pragma once

#include "admin/MemberActions.h"
#include "admin/StageActions.h"

class MemberMenu : public QObject
{
    Q_OBJECT

public:
    struct Entry {
        QString id;
        QString icon;
        QColor color;
        QString text; // the key of its text
        std::function<void()> run;
        bool isActive = false; // the mute is in force, and choosing the entry lifts it
    };
    struct Section {
        QString id = {};
        QString icon = {};
        QColor color = {};
        QString text = {}; // the key of its text
        QList<Entry> entries = {};
    };

    MemberMenu(RoomSession &session, const ModerationCalls &calls, MemberActions &members, StageActions &stage,
               const QString &identity);

    bool canOfferPrivateChat() const;
    bool isLoading() const { return m_isLoading; } // the user's rights haven't arrived yet
    // Whether there will be entries then. Over somebody who stands as high as the user or higher he has no rights.
    bool areEntriesToCome() const { return m_isLoading && mayOrder(m_session, m_target.identity); }

    // Sections without entries are left out. The section without an id has no title.
    QList<Section> sections() const;

Q_SIGNALS:
    void changed();

private:
    std::pair<int, Permissions> ownRights() const; // the role and what it permits
    Task<> loadMenuPermissions();
    QList<Entry> infoActions() const;
    QList<Entry> micSectionActions() const;
    QList<Entry> kickBanActions() const;
    QList<Entry> muteActions() const;
    QList<Entry> roleActions() const;

    RoomSession &m_session;
    const ModerationCalls &m_calls;
    MemberActions &m_members;
    StageActions &m_stage;
    ModerationTarget m_target;
    std::pair<int, Permissions> m_rights;
    AdminPermissions m_permissions;
    bool m_isLoading = false;
    Scope m_flows;
};
