// What the staff do in the room, to one person or to the stage. Others reach it through its doors, and the people's
// panel through the menu of each member.
#pragma once

#include "admin/MemberMenu.h"
#include "admin/Warnings.h"
#include "room/Stay.h"

class Admin
{
public:
    Admin(const Ui &ui, ServiceApi &api, RoomController &room, Warnings &warnings);

    // For as long as it is open, and no longer than the stay.
    std::unique_ptr<MemberMenu> openMenu(const QString &identity) const;

private:
    struct Parts {
        Parts(const Ui &ui, ServiceApi &api, RoomSession &session)
            : calls(api, session.localUser().join()), members(ui, session, calls), stage(ui, session)
        {
        }

        ModerationCalls calls;
        MemberActions members;
        StageActions stage;
    };

    void offerStage();
    void offerUnmute();
    void offerWarning(Warnings &warnings);
    void offerPointsAgent();

    const Ui &m_ui;
    RoomController &m_room;
    const Stay<Parts> m_parts;
};
