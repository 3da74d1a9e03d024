// What the staff can do with one person, for as long as his menu is open. Rights come late, he may go to the stage, and
// somebody else may be quicker: then it says so, and is to be read again.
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
        QString text; // its key
        std::function<void()> run;
        bool isActive = false; // in force now, and lifted by it
    };
    struct Section {
        QString id = {};
        QString icon = {};
        QColor color = {};
        QString text = {}; // its key
        QList<Entry> entries = {};
    };

    MemberMenu(RoomSession &session, const ModerationCalls &calls, MemberActions &members, StageActions &stage,
               const QString &identity);

    bool canOfferPrivateChat() const;
    bool isLoading() const { return m_isLoading; } // the rights

    // Without those in which there is nothing. One without an id needs no title.
    QList<Section> sections() const;

Q_SIGNALS:
    void changed();

private:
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
    AdminPermissions m_permissions;
    bool m_isLoading = false;
    Scope m_flows;
};
