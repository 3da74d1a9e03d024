// Somebody of a room's staff with a program of his own, over the real media engine.
#pragma once

#include "admin/Admin.h"
#include "support/LivePerson.h"

struct LiveStaff : LivePerson {
    using LivePerson::LivePerson;

    // Chooses an entry of somebody's menu as soon as he and the entry are there: the media server may announce him late.
    void choose(const QString &identity, const QString &id)
    {
        QTRY_VERIFY(room.participants()->find(identity));
        const auto menu = admin.openMenu(identity);
        const auto find = [&]() -> std::function<void()> {
            const auto sections = menu->sections();
            for (const MemberMenu::Section &section : sections) {
                for (const MemberMenu::Entry &entry : section.entries) {
                    if (entry.id == id)
                        return entry.run;
                }
            }
            return {};
        };
        QTRY_VERIFY2(find(), qPrintable(id));
        find()();
    }

    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
};
