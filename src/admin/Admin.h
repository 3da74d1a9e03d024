// What the staff do in the room: to single people and to the stage. The list of people opens somebody's menu with
// openMenu(). Other features use the doors, which are all given the person's `identity`:
//     "grant_mic", "transfer_mic", "warn_member"
//     "remove_mute"   type: the name of a MuteType ("chat")
//     "points_agent"  name: his name, as it is shown
#pragma once

#include "admin/MemberMenu.h"
#include "admin/Warnings.h"
#include "room/Stay.h"

class Admin
{
public:
    Admin(const Ui &ui, ServiceApi &api, RoomController &room, Warnings &warnings);

    // The menu's owner must delete it when the menu closes, and before the user leaves the room.
    std::unique_ptr<MemberMenu> openMenu(const QString &identity) const;

private:
    struct Parts {
        Parts(const Ui &ui, ServiceApi &api, RoomSession &session)
            : calls(api, session.localUser().join()), members(ui, session, calls), stage(ui, session, calls)
        {}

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
