// A room in which the user belongs to the staff. The test plays the service.
#pragma once

#include "admin/Admin.h"
#include "support/RoomWorld.h"

inline const QString ali = "user_2_77";
inline const QString omar = "user_3_77"; // an admin

inline const Permissions allRights = defaultPermissionMask(roles::root);

// What a room token says of its user's role and rights. Without a mask he has the rights of his role.
inline QJsonObject grantOf(int role, std::optional<Permissions> rights = {})
{
    QJsonObject grant{{"tp", role}};
    if (rights)
        grant.insert("member_permissions", rights->toInt());
    return grant;
}

struct AdminWorld : RoomWorld {
    // `grant` is added to the user's room token. The service's answer about Ali allows everything.
    explicit AdminWorld(const QJsonObject &grant = grantOf(roles::root), int roleOfAli = roles::member)
    {
        QJsonObject &token = replies["generate_token"];
        for (const QString &key : grant.keys())
            token.insert(key, grant[key]);
        QJsonObject all;
        for (const char *name : {"add_as_member",
                                 "add_as_admin",
                                 "add_as_female_admin",
                                 "add_as_blue_admin",
                                 "add_as_super_admin",
                                 "demote_to_member",
                                 "change_to_admin",
                                 "change_to_female_admin",
                                 "change_to_blue_admin",
                                 "change_to_super_admin",
                                 "mute_chat",
                                 "mute_mic",
                                 "mute_camera",
                                 "ban_device",
                                 "ban_ip",
                                 "kick",
                                 "private_chat",
                                 "grant_mic",
                                 "revoke_mic",
                                 "view_user_info"})
            all.insert(QStringLiteral("can_") + QLatin1String(name), true);
        replies["get_admin_permissions"] = {{"success", true}, {"permissions", all}};

        enter({personAli(roleOfAli), {.identity = omar, .name = "Omar", .metadata = metadataOf(roles::admin)}});
        media().sent.clear();
    }

    static MediaParticipant personAli(int role = roles::member)
    {
        return {.identity = ali, .name = "Ali", .metadata = metadataOf(role, {{"google_id", "g2"}, {"user_id", 2}})};
    }

    // The entries that the menu offers now.
    static QStringList offered(const MemberMenu &menu)
    {
        QStringList ids;
        const auto sections = menu.sections();
        for (const MemberMenu::Section &section : sections) {
            for (const MemberMenu::Entry &entry : section.entries)
                ids << entry.id;
        }
        return ids;
    }

    static void choose(const MemberMenu &menu, const QString &id)
    {
        const auto sections = menu.sections();
        for (const MemberMenu::Section &section : sections) {
            for (const MemberMenu::Entry &entry : section.entries) {
                if (entry.id == id)
                    return entry.run();
            }
        }
        throw std::runtime_error("the menu doesn't offer " + id.toStdString());
    }

    // The commands that were sent to the room, each as a short text.
    QStringList told()
    {
        QStringList messages;
        for (const auto &sent : std::as_const(media().sent)) {
            const QJsonObject &message = sent.message;
            const QString type = message["type"].toString();
            if (type == "floor_control")
                messages << message["action"].toString();
            else if (type == "system_notification")
                messages << message["trKey"].toString();
            else if (type != "floor") // these only carry members' profiles
                messages << type;
        }
        return messages;
    }

    // The programs of those who were told to go obey.
    void letThemGo()
    {
        const QList<QJsonObject> orders = sent("floor_control");
        for (const QJsonObject &order : orders) {
            if (order["action"] == "KICK" && room.session().connection().find(order["target"].toString()))
                media().removeParticipant(order["target"].toString(), true);
        }
        clock.advance(std::chrono::seconds(1));
    }

    QJsonObject asked(const QString &call) const // the latest request of that name
    {
        for (auto request = http.requests.rbegin(); request != http.requests.rend(); ++request) {
            if (request->address.path().endsWith(u'/' + call))
                return decodeJson(request->body).toObject();
        }
        return {};
    }

    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
};
