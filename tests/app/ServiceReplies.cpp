/*
 * Pairs full replies of the service with the steps that make the program use them, and writes down
 * as text what it then shows. serviceReplies() turns each row of the table into a function that
 * builds a new House, answers the row's call with whatever reply and status it is given, and runs
 * the row's steps. A caller can so change a reply and compare the texts. The told() functions make
 * these texts from Qt properties, model rows, maps and lists, and the rows read by hand what those
 * don't cover. Runs share only the constant table, so their order doesn't matter.
 */
#include "ServiceReplies.h"

#include "activities/LuckyWheel.h"
#include "activities/Quiz.h"
#include "activities/SoundLibrary.h"
#include "admin/Admin.h"
#include "admin/AdminPanel.h"
#include "admin/AdminPanelDoor.h"
#include "admin/ConnectionInfo.h"
#include "base/Assets.h"
#include "browse/RoomFeed.h"
#include "chat/Chat.h"
#include "entry/AvatarCatalog.h"
#include "gifts/GiftParts.h"
#include "profile/ProfileEditor.h"
#include "profile/ProfileParts.h"
#include "services/AppSettingsService.h"
#include "services/VersionCheck.h"
#include "support/Places.h"
#include "support/RoomWorld.h"
#include "support/ScriptedFilePicker.h"
#include "support/Wait.h"

#include <QSequentialIterable>

using namespace std::chrono_literals;

namespace {

// All that an object tells the views, as one text. It lists nothing that is empty, false or 0.
QString told(const QVariant &value, int depth = 0);

// Writes the properties as "{name: text; name: text}", inherited ones included. The caller passes
// in how one is read, because Qt reads a QObject and a gadget in different ways while the rest is
// the same.
QString toldBy(const QMetaObject &kind, const std::function<QVariant(const QMetaProperty &)> &read, int depth)
{
    QStringList lines;
    for (int i = 0; i < kind.propertyCount(); ++i) {
        const QString text = told(read(kind.property(i)), depth + 1);
        // A property without text is left out with its name, so one that fell back to an empty
        // value looks the same as one that was never set.
        if (!text.isEmpty())
            lines << QLatin1String(kind.property(i).name()) + ": " + text;
    }
    // Without braces here, an object that has nothing to tell is in turn left out by the object
    // that holds it.
    return lines.isEmpty() ? QString() : u'{' + lines.join("; ") + u'}';
}

// Tells the properties first and then, if the object is a list model, its rows. The text thus has
// the form "{count: 2}a|b".
QString told(const QObject &object, int depth = 0)
{
    QStringList rows;
    if (const auto *model = qobject_cast<const QAbstractItemModel *>(&object)) {
        // roleNames() is a QHash, whose order can change from run to run. Sorted roles keep two
        // texts comparable.
        QList<int> roles = model->roleNames().keys();
        std::ranges::sort(roles);
        for (int row = 0; row < model->rowCount(); ++row) {
            // Unlike properties, empty values are kept here, so the place of a gap tells which
            // role is missing: two roles in two rows may give "a||c|d".
            for (const int role : std::as_const(roles))
                rows << told(model->index(row, 0).data(role), depth + 1);
        }
    }
    const auto read = [&](const QMetaProperty &property) { return property.read(&object); };
    return toldBy(*object.metaObject(), read, depth) + rows.join(u'|');
}

// Chooses by the type that the variant holds: object, gadget, map, list, and else plain text. The
// branches call told() again for what is inside, one level deeper.
QString told(const QVariant &value, int depth)
{
    const QMetaType type = value.metaType();
    // Objects may point to each other, for instance a part to its owner. The limit ends such a
    // circle, since whatever lies deeper than level 9 gives no text.
    if (depth > 9 || !value.isValid())
        return {};
    // The flag is set for pointers to derived classes too, so value<QObject *>() works for each of
    // them. A null pointer gives no text.
    if (type.flags() & QMetaType::PointerToQObject) {
        const auto *object = value.value<QObject *>();
        return object ? told(*object, depth) : QString();
    }
    if (type.flags() & QMetaType::IsGadget) {
        // A gadget has no QObject to ask, so its properties are read straight from the memory
        // inside the variant.
        const auto read = [&](const QMetaProperty &property) { return property.readOnGadget(value.constData()); };
        return toldBy(*type.metaObject(), read, depth);
    }
    if (type.id() == QMetaType::QVariantMap) {
        QStringList entries;
        // The copy must have a name: toMap() returns a temporary, and the iterators need one map
        // that lives through the loop. QVariantMap is sorted by key, so the order is stable.
        const QVariantMap map = value.toMap();
        for (auto entry = map.begin(); entry != map.end(); ++entry) {
            const QString text = told(*entry, depth + 1);
            if (!text.isEmpty())
                entries << entry.key() + ": " + text;
        }
        return entries.join("; ");
    }
    // A QString is kept out so that it reaches the last step as one text.
    if (type.id() != QMetaType::QString && value.canView<QSequentialIterable>()) {
        QStringList entries;
        // view() is not const, so it needs a copy of the variant that may be changed.
        QVariant list = value;
        const auto all = list.view<QSequentialIterable>();
        // Empty entries stay in, so the length of a list can be seen even if its entries have no
        // text: three times false gives "[, , ]".
        for (const QVariant &entry : all)
            entries << told(entry, depth + 1);
        return entries.isEmpty() ? QString() : u'[' + entries.join(", ") + u']';
    }
    // This makes a missing flag or number equal to false or 0, which is what a default usually is.
    // So true gives "true" and 50 gives "50", but false, 0 and the text "0" give nothing.
    const QString text = value.toString();
    return text == "false" || text == "0" ? QString() : text;
}

QJsonObject json(const char *text)
{
    return decodeJson(text).toObject();
}

// Somebody with all rights and a registered name, and all parts of the program that ask the service.
struct House : RoomWorld {
    // Prepares the answer to the room's token request, so that a row only has to call enter(). A
    // row that is about "generate_token" itself gets its own reply instead, since serviceReplies()
    // looks at the row's call first.
    House()
    {
        replies["generate_token"] = json(R"({"token": "a.b.c", "identity": "user_7_77", "tp": 9,
            "is_registered": true, "registration_type": "P", "registration_alk": "key"})");
        // The mask is computed from the role, so it can't stand in the JSON text above and is
        // added afterwards.
        replies["generate_token"]["member_permissions"] = defaultPermissionMask(roles::root).toInt();
    }

    // Joins the room with Omar in it. Replies that are asked for on entering must be set before
    // this call; those set afterwards only reach later requests.
    void enter()
    {
        connectToRoom(1077);
        // Without a room the steps that follow would have nothing to work on. The exception
        // carries the room's own error text, and serviceReplies() turns it into the text of the
        // row.
        if (!rooms.last())
            throw std::runtime_error("error: " + room.errorText().toStdString());
        // Rows that act on another person use this identity, "user_3_77", and the user_id 3 that
        // belongs to it.
        const MediaParticipant omar{
            .identity = "user_3_77", .name = "Omar", .metadata = R"({"user_id": 3, "is_registered": true, "RT": "P"})"};
        // Possible only now, as there are no media to admit anybody to before the room is joined.
        media().admit(self, {omar});
        // Lets whatever is timed for the first five seconds happen. Rows that wait for something
        // later count from here.
        clock.advance(5s);
    }

    // Enters the room, opens the door with Omar as its target and returns the object that the
    // dialog called name was given. It calls enter() itself, so a row that uses it sets its
    // replies first and doesn't enter on its own.
    template <typename T>
    T *opened(const QString &door, const char *name)
    {
        enter();
        openers.open(door, {{"identity", "user_3_77"}, {"name", "Omar"}});
        clock.advance(1s);
        // A name that was never opened gives an empty variant, and value() then gives null, just
        // as it does for an object of another class. Both end in the exception below.
        T *object = dialogs.latest[name].value<T *>();
        if (!object)
            throw std::runtime_error("error: nothing has opened");
        return object;
    }

    // The order of these members matters, because C++ builds them from top to bottom and later
    // ones take earlier ones: the editor needs profiles and files, the admin part needs warnings,
    // the wheel needs hints, and the chat needs privacy. They are destroyed in reverse order.
    ScriptedFilePicker files;
    GiftParts gifts{*this};
    ProfileParts profiles{*this};
    ProfileEditor editor{profiles.needs, files, room};
    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
    AdminPanelDoor panel{ui, api, room, files};
    SoundLibrary songs{ui, api, session, files, room};
    EntryHints hints{ui, api, room};
    LuckyWheel wheel{ui, api, sounds, room, hints};
    Quiz quiz{ui, sounds, api, session, room};
    ChatPrivacy privacy{preferences, ignored};
    Chat chat{{ui, settings, sounds, privacy, api, session}, room};
};

// One row of the table: a reply, the call that it answers and the steps that make it visible.
struct Reply {
    const char *name;
    const char *call; // as RoomWorld names it
    // Without "success", which serviceReplies() adds to every row.
    QJsonObject full;
    // Gets a House that hasn't entered the room yet, so a row may still set other replies before
    // it calls enter() or opened().
    std::function<QString(House &)> shown;
    // Fields that the row names as needed. "success" isn't listed here, because it is added for
    // every row.
    QStringList needed = {};
};

// Makes the steps for a row that shows one tab of the admin panel. Only the tab's content is told,
// so changes elsewhere in the panel don't alter the text.
std::function<QString(House &)> tab(const QString &id)
{
    // The id is copied, because the function is kept in the table long after tab() has returned.
    return [id](House &house) {
        auto *panel = house.opened<AdminPanel>("admin_panel", "panel");
        panel->open(id);
        // Gives the tab a second to ask for its data and fill its content.
        house.clock.advance(1s);
        return told(*panel->content());
    };
}

// Serves two rows as their reply and two others as a reply that has to be there first. It has no
// "success", so the latter two insert it themselves.
const char aProfile[] = R"({"data": {"id": 7, "display_name": "Layla", "google_id": "g7", "ALK": "key", "RT": "P",
    "RNM": "Layla H.", "GND": "F", "formatted": {"gender_label": "Woman"}, "BDT": "1990-05-01", "age": 35, "CNT": "SA",
    "LIV": "Jeddah", "RSP": "x", "WRK": "Poet", "ABT": "Me", "PIC": "7.jpg", "DUR": 100, "TKT": 50, "BND": 1, "VWS": 9,
    "COUNT": 1, "JTM": "2020-01-01", "MOD": "Coffee", "FCB": "f",
    "TWT": "t", "TIKTOK": "k", "INST": "i", "is_active": 1, "name_bg": "r1.png"}})";
// Shared by the room's facts, the settings and the looks, each of which wraps it in a "settings"
// field.
const QJsonObject settings = json(R"({"room_name": "Majlis", "owner_name": "Omar", "created_at": "2025-01-01",
    "expires_at": "2026-01-01", "lock_message": "Later", "welcome_message": "Welcome", "description": "Poems",
    "room_image_url": "https://a.test/77.png", "room_number": 77, "max_participants": 80, "voice_message_mode": 1,
    "camera_mode": 1, "talk_time_visitor": 30, "talk_time_member": 40, "talk_time_admin": 50, "max_admin": 5,
    "max_member": 6, "max_tp4": 7, "max_tp5": 8, "current_admins": 1, "current_members": 2, "current_tp4": 3,
    "current_tp5": 4, "chat_template": 3, "shared_talk_enabled": true, "room_locked": true,
    "private_chat_members_only": true, "switch_login_enabled": true})");
// A running quiz for the rows about its questions, results and state. It brings its own "success",
// because it is never the reply of a row but one that the row puts beside it.
const QJsonObject aQuiz = json(R"({"success": true, "competition": {"id": 5, "status": "active",
    "auto_status": "running", "admin_google_id": "g7", "admin_name": "Layla"}})");

// The static list is built at the first call and then stays where it is. The functions from
// serviceReplies() depend on this, as they keep references to its rows.
const QList<Reply> &table()
{
    static const QList<Reply> all{
        {"version", "check_version",
         json(R"({"update_required": true, "min_version": "9.0.0", "update_url": "https://tavu.example/new",
                  "update_message": "Please"})"),
         [](House &house) {
             // The version is checked without a room, so this row doesn't enter one.
             const VersionCheckResult result = wait(checkAppVersion(house.api));
             // Joined by hand, so each field keeps its place: the full reply gives "true|9.0.0|"
             // and so on, and without update_required the text would begin with "|".
             return QStringList{told(result.updateRequired), result.minVersion, result.updateUrl, result.updateMessage}
                 .join(u'|');
         }},
        {"app's settings", "get_app_settings",
         json(R"({"background": {"light": {"type": "solid", "color1": "#112233", "color2": "#445566"},
                                 "dark": {"type": "solid", "color1": "#111111", "color2": "#222222"}},
                  "logo_url": "https://a.test/logo.png", "announcement": "Hi", "announcement_enabled": true,
                  "announcement_url": "https://a.test"})"),
         [](House &house) {
             AppSettingsService settings(house.time, house.preferences, house.api);
             // The result isn't needed, since the service keeps what it fetched and told() reads
             // it from there.
             wait(settings.fetchAppSettings());
             return told(settings);
         }},
        {"rooms", "get_rooms_list",
         json(R"({"rooms": [{"room_number": 77, "room_name": "Majlis", "description": "Poems", "owner_name": "Omar",
                             "room_image_url": "https://a.test/77.png", "premium_color": "#112233",
                             "premium_text_color": "#FFFFFF", "country_code": "SA", "is_locked": true,
                             "max_participants": 80, "is_premium": 1, "online_count": 12}],
                  "total_count": 40, "total_online": 120, "premium_count": 3, "premium_online": 30, "has_more": true,
                  "country_counts": {"SA": 7}, "country_online_counts": {"SA": 70}, "page": 1, "limit": 30})"),
         [](House &house) {
             RoomFeed feed(house.time, house.api);
             const RoomListPage page = wait(feed.fetchRoomsListPage(1));
             // The figures are a plain struct here, so they are read one by one. The reply counts
             // 7 rooms and 70 people for SA; a country that isn't in the reply counts 0 and leaves
             // a gap.
             QStringList shown{told(page.hasMore),
                               told(page.figures.totalCount),
                               told(page.figures.totalOnline),
                               told(page.figures.premiumCount),
                               told(page.figures.premiumOnline),
                               told(page.figures.countryRoomCounts.value("SA")),
                               told(page.figures.countryOnlineCounts.value("SA"))};
             // Turned back into JSON, so that each field a room is written with shows up without
             // being listed here.
             for (const RoomSummary &room : page.rooms)
                 shown << QString::fromUtf8(encodeJson(roomSummaryToJson(room))).replace("null", "\"\"");
             return shown.join(u'|');
         }},
        {"room token",
         "generate_token",
         json(R"({"token": "a.eyJzdWIiOiJ1c2VyXzdfNzcifQ.c", "identity": "user_7_77", "tp": 9, "role": "Owner",
                  "is_master": false, "welcome_message": "Welcome", "can_publish_video": true, "camera_mode": 1,
                  "private_chat_members_only": true, "member_permissions": 1048575, "is_registered": true,
                  "registration_type": "P", "registration_message": "Coffee", "registration_alk": "key",
                  "registration_name_bg": "r1.png", "registration_pic": "7.jpg", "is_reseller": true,
                  "livekit_url": "wss://media.tavu.example", "go_api_url": "https://api.tavu.example",
                  "kit_url": "https://kit.tavu.example", "is_chat_muted": true, "muted_by": "Omar",
                  "chat_expires_at": 1760000900})"),
         [](House &house) {
             // Joining the room is what asks for the token, so this row's reply is in use as soon
             // as this returns.
             house.enter();
             const LocalUser &user = *house.room.localUser();
             // Read through its getters one by one, with the address of the media. The "x" is just
             // some path, there to show which base addresses the program now builds on.
             return QStringList{user.localIdentity(),
                                told(user.localRole()),
                                told(user.cameraMode()),
                                told(user.privateChatMembersOnly()),
                                told(user.memberPermissions().toInt()),
                                user.localAccountType(),
                                user.localMood(),
                                user.localProfileKey(),
                                user.localNameBackground(),
                                user.localPhotoName(),
                                told(user.localIsReseller()),
                                house.media().address.toString(),
                                house.addresses.buildApiUrl("x"),
                                house.addresses.buildKitUrl("x"),
                                house.lines().join(u'/')}
                 .join(u'|');
         },
         {"token"}},
        {"stage", "floor",
         json(R"({"speakers": ["user_3_77"], "speaker": "user_3_77", "queue": ["user_7_77"], "shared": true,
                  "maxTalkers": 2, "isAdmin": true, "bgMusicEnabled": true, "talkTimeVisitor": 30,
                  "talkTimeMember": 40, "talkTimeAdmin": 50})"),
         [](House &house) {
             // The state of the stage is there after entering, so no further step is needed.
             house.enter();
             const Floor &floor = *house.room.floor();
             // Begins with the properties and goes on with values that are asked for by role. Talk
             // times of 30, 40 and 50 differ, so a mix-up of visitor, member and admin would show.
             // What isn't known yet counts as false and leaves a gap.
             return QStringList{told(floor),
                                floor.speakers().join(u','),
                                floor.micQueue().join(u','),
                                told(floor.maxTalkers()),
                                told(floor.talkTimeFor(roles::visitor)),
                                told(floor.talkTimeFor(roles::member)),
                                told(floor.talkTimeFor(roles::admin)),
                                told(floor.isShared().value_or(false)),
                                told(floor.bgMusicEnabled().value_or(false)),
                                told(house.room.localUser()->hasStaffAccess())}
                 .join(u'|');
         }},
        {"mutes", "check_mute_status",
         json(R"({"is_chat_muted": true, "is_mic_muted": true, "is_camera_muted": true, "is_private_muted": true,
                  "muted_by": "Omar", "chat_expires_at": 1760000900, "mic_expires_at": "2025-10-09 09:30:00",
                  "camera_expires_at": 1760000900000, "private_expires_at": 1760000900})"),
         [](House &house) {
             // The reply gives the ends of the mutes in three forms: 1760000900 in seconds,
             // 1760000900000 for the same moment in milliseconds, and one as a date. All of them
             // end up in the room's lines.
             house.enter();
             return house.lines().join(u'|');
         }},
        {"look", "get_chat_template",
         json(R"({"chat_template": 40, "chat_template_data": {"id": 40, "template_id": 40, "name": "Sea",
                  "background_image": "bgs3.png", "is_dark": true, "primary_color": "112233",
                  "app_bar_color": "#112233", "my_bubble_color": "FF112233"}})"),
         [](House &house) {
             house.enter();
             // Wrapped in a variant, so that told() can choose by the type of the theme how to
             // take it apart.
             return told(QVariant::fromValue(house.room.chatTemplate()->currentRoomTheme()));
         }},
        {"looks", "get_chat_templates", json(R"({"templates": [{"id": 1, "name": "Classic"},
                                {"id": 40, "template_id": 40, "name": "Sea", "primary_color": "112233",
                                 "is_dark": true}]})"),
         [](House &house) {
             // The looks are offered in the settings tab, which first needs settings of its own.
             // They are set before tab() enters the room.
             house.replies["get_room_settings"] = {{"success", true}, {"settings", settings}};
             // tab() only makes a function, so it is called at once with this House.
             return tab("settings")(house);
         }},
        {"supporters' presence", "presence-vip",
         json(R"({"enabled": true, "entries": [{"user_id": 3, "display_name": "Omar", "rank": 2, "period": "week",
                                               "tier": 4}]})"),
         [](House &house) {
             house.enter();
             const auto supporter = wait(house.gifts.vips.findSupporterPresence(3, "Omar"));
             // Nobody found gives an empty text. The full reply gives "Omar|4|2|week", with the
             // tier before the rank.
             return supporter
                        ? QStringList{supporter->name, told(supporter->tier), told(supporter->rank), supporter->period}
                              .join(u'|')
                        : QString();
         }},
        {"gifts", "catalog", json(R"({"enabled": true, "excluded_rooms": [5], "gifts": [
                  {"id": 1, "name_ar": "وردة", "name_en": "Rose", "price_credits": 10, "thumb_url": "https://a.test/1.png",
                   "anim_small_url": "https://a.test/1.json", "anim_large_url": "https://a.test/1l.json",
                   "animation_type": "lottie", "animation_size": "small", "slug": "rose", "freeze_days": 7}]})"),
         [](House &house) {
             // A balance of 500 against a price of 10, so the picker is told for somebody who can
             // pay.
             house.replies["wallet"] = {{"success", true}, {"send_balance", 500}};
             house.enter();
             // Opened without opened(), because the picker is a part of gifts and can be told from
             // there.
             house.openers.open("send_gift", {{"identity", "user_3_77"}});
             house.clock.advance(1s);
             return told(house.gifts.picker);
         }},
        {"wallet", "wallet", json(R"({"enabled": true, "send_balance": 500})"),
         [](House &house) {
             house.enter();
             // Without a separator, so the full reply gives "true500". An unknown balance counts
             // as 0 and leaves no trace.
             return told(house.gifts.wallet.areGiftsEnabled()) + told(house.gifts.wallet.sendBalance().value_or(0));
         }},
        {"top supporters", "leaderboard", json(R"({"enabled": true, "period": "all",
                  "entries": [{"rank": 1, "user_id": 3, "total_credits": 900, "gift_level": 4, "display_name": "Omar",
                               "level_name_ar": "ذهبي", "level_name_en": "Gold", "registration_type": "P",
                               "avatar_key": "a12", "has_profile": true, "gift_count": 12, "level_badge": "gold"}],
                  "viewer": {"user_id": 7, "rank": 12, "previous_rank": 15, "is_ranked": true, "in_top_list": true,
                             "in_top_ten": true}})"),
         [](House &house) {
             house.enter();
             house.openers.open("gift_leaderboard");
             return told(house.gifts.leaderboard);
         }},
        {"showcase",
         "showcase",
         json(R"({"enabled": true, "user_id": 7, "display_name": "Layla", "is_owner": true, "registration_type": "P",
                  "picture_url": "7.jpg", "received_hidden": false,
                  "stats": {"received_count": 9, "received_net": 900, "unique_senders": 3, "sent_count": 2,
                            "sent_total": 20},
                  "level": {"level": 3, "xp": 5000, "xp_current": 500, "xp_next": 3000, "progress": 0.4,
                            "xp_sender_percent": 50, "badge": "gold", "badge_slug": "gold", "badge_name_ar": "ذهبي",
                            "badge_name_en": "Gold"},
                  "privacy_applied": {"show_received_wall": true, "show_sent_wall": true, "show_top_supporters": true,
                                      "show_values": true, "show_level": true, "show_social_names": true,
                                      "show_on_leaderboard": true},
                  "privacy_settings": {"show_sent_wall": true, "show_values": true},
                  "wallet": {"send_balance": 700, "earnings_balance": 9000, "frozen_earnings": 1000,
                             "available_earnings": 8000, "next_redeem_unlock_at": "2025-10-09T10:00:00",
                             "next_redeem_unlock_credits": 100,
                             "redemption": [{"type": "gift", "enabled": true, "fee_percent": 5, "min_net": 100,
                                             "points_per_100_credits": 2, "points_per_credit": 3},
                                            {"type": "points", "enabled": true, "fee_percent": 10, "min_net": 200,
                                             "points_per_100_credits": 2, "points_per_credit": 3}]},
                  "social": {"follower_count": 4, "like_count": 5, "is_following": true, "is_liked": true,
                             "can_interact": true, "names_visible": true,
                             "followers": [{"user_id": 3, "display_name": "Omar", "picture_url": "3.jpg",
                                            "registration_type": "P", "created_at": "2025-01-01"}],
                             "likers": [{"user_id": 3, "display_name": "Omar"}]},
                  "received_wall": [{"thumb_url": "https://a.test/1.png", "animation_size": "large", "count": 3,
                                     "total_net": 30, "gift_id": 1, "price_credits": 10, "slug": "rose",
                                     "name_ar": "وردة", "name_en": "Rose"}],
                  "sent_wall": [{"thumb_url": "https://a.test/1.png", "count": 3}],
                  "top_supporters": [{"display_name": "Omar", "gift_count": 3, "total_credits": 30}]})"),
         [](House &house) { return told(*house.opened<GiftShowcase>("gift_showcase", "showcase")); },
         {"is_owner"}},
        {"follower", "social",
         json(R"({"social": {"follower_count": 4, "like_count": 5, "is_following": true, "is_liked": true,
                             "can_interact": true, "names_visible": true}})"),
         [](House &house) {
             // The showcase must be open before one can follow its owner. Its reply allows that
             // with can_interact and gives no counts, so the 4 followers and 5 likes can only come
             // from the answer to follow().
             house.replies["showcase"] = json(R"({"success": true, "user_id": 3, "social": {"can_interact": true}})");
             auto *showcase = house.opened<GiftShowcase>("member_showcase", "showcase");
             showcase->people()->follow();
             // Told without the rest of the showcase, because this part is what the answer
             // changes.
             return told(*showcase->people());
         }},
        {"gift that is paid", "send", json(R"({"send_balance": 490, "transaction_id": 5})"),
         [](House &house) {
             // The catalog has to know gift 1 with its price before it can be sent.
             house.replies["catalog"] =
                 json(R"({"success": true, "gifts": [{"id": 1, "name_en": "Rose", "price_credits": 10}]})");
             house.replies["wallet"] = {{"success", false}}; // so the balance is the one that came with the answer
             house.enter();
             house.gifts.sending.sendGift(1, "user_3_77", "Omar");
             // Shows the balance from the answer, 490, followed directly by the notice to the
             // sender.
             return told(house.gifts.wallet.sendBalance().value_or(0)) + house.notices.text();
         }},
        {"redemption", "redeem",
         json(R"({"net": 950, "points_added": 20, "wallet": {"send_balance": 1650, "earnings_balance": 8000}})"),
         [](House &house) {
             // Redeeming takes a showcase of one's own that has earnings: 6000 of these 9000 are
             // redeemed below.
             house.replies["showcase"] = json(R"({"success": true, "user_id": 7, "is_owner": true,
                 "wallet": {"send_balance": 700, "earnings_balance": 9000}})");
             house.opened<GiftShowcase>("gift_showcase", "showcase");
             house.gifts.redemption.redeemEarnings("gift", 6000);
             // Only the notice is told, so a field of the reply counts here only if it changes
             // what the user reads.
             return house.notices.text();
         }},
        {"gift log", "ledger", json(R"({"total": 30, "page": 1, "limit": 20, "entries": [
                  {"id": 5, "type": "gift_receive", "amount": 100, "net_amount": 90, "created_at": "2025-10-09T08:00:00",
                   "notes": "gift", "thumb_url": "https://a.test/1.png", "animation_size": "large", "gift_id": 1,
                   "credits_converted": 1, "credits_received": 2, "points_received": 3,
                   "freeze_until": "2025-10-19T08:00:00", "sender_display_name": "Omar",
                   "receiver_display_name": "Layla", "fee": 10, "balance_after": 5, "status": "done",
                   "gift_name_ar": "وردة", "gift_name_en": "Rose"}]})"),
         [](House &house) {
             // The log belongs to the owner, so the showcase is opened as one's own, with no more
             // than the fields this takes.
             house.replies["showcase"] = {{"success", true}, {"user_id", 7}, {"is_owner", true}};
             auto *showcase = house.opened<GiftShowcase>("gift_showcase", "showcase");
             // The log isn't part of the showcase's reply. It has its own call, which this sets
             // off.
             showcase->giftLog()->loadOnce();
             return told(*showcase->giftLog());
         }},
        {"followers", "list", json(R"({"type": "followers", "total": 30, "page": 1, "limit": 20, "users": [
                  {"user_id": 3, "display_name": "Omar", "picture_url": "3.jpg", "registration_type": "P",
                   "created_at": "2025-01-01"}]})"),
         [](House &house) {
             house.replies["showcase"] = {{"success", true}, {"user_id", 7}, {"is_owner", true}};
             auto *showcase = house.opened<GiftShowcase>("gift_showcase", "showcase");
             // The list of followers has a call of its own too, apart from the counts in the
             // showcase.
             showcase->people()->followers()->loadOnce();
             return told(*showcase->people()->followers());
         }},
        {"profile",
         "get_registered_name",
         json(aProfile),
         [](House &house) { return told(*house.opened<OpenProfile>("profile", "profile")); },
         {"data"}},
        {"own profile",
         "get_registered_name",
         json(aProfile),
         [](House &house) {
             // The editor is a member of House and is told as a whole, so it is opened by its door
             // instead of through opened().
             house.enter();
             house.openers.open("profile_editor");
             return told(house.editor);
         },
         {"data"}},
        {"whose name it is", "check_registered_name",
         json(R"({"is_registered": true, "data": {"display_name": "Layla", "RT": "P", "is_valid": true, "MOD": "x"}})"),
         [](House &house) {
             // No record gives an empty text. Of a record only three fields are told, the account
             // type as "true" if it is Premium and as nothing if it is another.
             const auto record = wait(house.profiles.names.checkRegisteredName("Layla"));
             return record ? QStringList{record->displayName, told(record->isValid),
                                         told(record->accountType == RegistrationType::Premium)}
                                 .join(u'|')
                           : QString();
         }},
        {"pictures to choose from", "list.php", json(R"({"avatars": ["a1", "https://a.test/2.png"]})"),
         [](House &house) {
             // Needs no room, only a catalog of its own. The reply mixes a bare name, "a1", with a
             // full address, so both forms run through it.
             AvatarCatalog catalog(house.time, house.api, house.gifts.pictures);
             return wait(catalog.fetchAvatarCatalog(true)).join(u'|');
         }},
        {"photos", "get_profile_gallery",
         json(R"({"images": [{"id": 5, "filename": "5.jpg", "url": "https://a.test/5.jpg", "caption": "Sea",
                              "uploaded_at": "2025-01-01"}]})"),
         [](House &house) {
             // The photos are seen in an open profile, so that must load first. "success" is
             // inserted by hand, since serviceReplies() only adds it to the row's own reply.
             house.replies["get_registered_name"] = json(aProfile);
             house.replies["get_registered_name"].insert("success", true);
             return told(house.opened<OpenProfile>("profile", "profile")->photos());
         }},
        {"comments", "get_image_comments",
         json(R"({"comments": [{"id": 8, "commenter_name": "Omar", "comment_type": "emoji", "comment_text": "Nice",
                                "emoji": "🌹", "commented_at": "2025-10-09T08:00:00", "commenter_rt": "P"}]})"),
         [](House &house) {
             house.replies["get_registered_name"] = json(aProfile);
             house.replies["get_registered_name"].insert("success", true);
             // Asks for the comments on the photo with the id 5. As with the gift log, they come
             // with a call of their own, so loadOnce() must follow before there is anything to
             // tell.
             PhotoComments *comments = house.opened<OpenProfile>("profile", "profile")->comments(5);
             comments->loadOnce();
             return told(*comments);
         }},
        {"rights over others", "get_admin_permissions",
         json(R"({"permissions": {"can_add_as_member": true, "can_add_as_admin": true, "can_add_as_female_admin": true,
                  "can_add_as_blue_admin": true, "can_add_as_super_admin": true, "can_mute_chat": true,
                  "can_mute_mic": true, "can_mute_camera": true, "can_ban_device": true, "can_ban_ip": true,
                  "can_kick": true, "can_private_chat": true, "can_grant_mic": true, "can_revoke_mic": true,
                  "can_view_user_info": true}})"),
         [](House &house) {
             house.enter();
             // The rights decide what the menu offers, so its entries are the visible side of this
             // reply.
             const auto menu = house.admin.openMenu("user_3_77");
             QStringList offered;
             // Keeps the sections in a constant, so the loop runs over one list that lives long
             // enough.
             const QList<MemberMenu::Section> sections = menu->sections();
             for (const MemberMenu::Section &section : sections) {
                 // Only the ids are collected, in the order of the menu. A section without entries
                 // therefore leaves no trace in the text.
                 for (const MemberMenu::Entry &entry : section.entries)
                     offered << entry.id;
             }
             return offered.join(u'|');
         }},
        {"room's facts", "get_admin_dashboard", {{"settings", settings}}, tab("info"), {"settings"}},
        {"members",
         "get_admin_dashboard",
         json(R"({"members": {"admins": [{"google_id": "g3", "display_name": "Omar", "stored_tp": 2, "tp": 2,
                                          "permissions": 5, "is_active": true, "email": "a@b", "picture_url": "3.jpg",
                                          "role": "Admin"}],
                              "members": [{"google_id": "g4", "display_name": "Sara", "tp": 1}]}})"),
         tab("members"),
         {"members"}},
        {"who is inside", "get_admin_dashboard",
         json(R"({"online_users": [{"user_id": 3, "display_name": "Omar", "ip_code": "12345678", "google_id": "g3",
                                    "country": "SA", "duration_text": "5 min", "tp": 2, "id": 9,
                                    "entered_at": "2025-10-09 08:00:00"}]})"),
         tab("online")},
        {"bans",
         "get_admin_dashboard",
         json(R"({"bans": {"device_bans": [{"id": 1, "google_id": "g3", "display_name": "Omar", "user_id": 3,
                                            "created_at": "2025-10-09", "country": "SA", "banned_by_name": "Layla",
                                            "expires_at": "2025-10-19 08:00:00", "reason": "x"}],
                           "ip_bans": [{"id": 2, "ip_code": "12345678", "banned_name": "Omar",
                                        "created_at": "2025-10-09", "country": "SA", "banned_by_name": "Layla",
                                        "expires_at": "2025-10-19 08:00:00"}]}})"),
         tab("bans"),
         {"bans"}},
        {"mutes in the panel",
         "get_admin_dashboard",
         json(R"({"mutes": {"mutes": [{"id": 1, "google_id": "g3", "display_name": "Omar", "mute_type": "chat",
                                       "reason": "Noise", "muted_by_name": "Layla", "created_at": "2025-10-09 08:00:00",
                                       "expires_at": "2025-10-19 08:00:00", "country": "SA"}],
                            "stats": {"active": 1, "chat_mutes": 1, "mic_mutes": 2, "camera_mutes": 3,
                                      "private_mutes": 4}}})"),
         tab("mutes"),
         {"mutes"}},
        {"reports",
         "get_admin_dashboard",
         json(R"({"reports": {"total": 1, "reports": [
                  {"action": "promote", "action_text": "Made admin", "actor_name": "Layla",
                   "actor_google_id_code": "12345678", "target_name": "Omar", "old_value_text": "Member",
                   "new_value_text": "Admin", "details": "At night", "created_at": "2025-10-09T08:00:00",
                   "formatted_date": "Thursday"}]}})"),
         tab("reports"),
         {"reports"}},
        {"visits", "get_room_activity_log",
         json(R"({"total": 40, "logs": [{"id": 1, "user_id": 3, "display_name": "Omar", "ip_code": "12345678",
                                        "google_id": "g3", "country": "SA", "entered_at": "2025-10-09 08:00:00",
                                        "left_at": "2025-10-09 09:00:00", "is_online": true, "duration_text": "1 h",
                                        "tp": 2}]})"),
         tab("activity_log")},
        {"settings",
         "get_room_settings",
         {{"settings", settings}},
         tab("settings"),
         {"settings", "shared_talk_enabled", "talk_time_visitor", "talk_time_member", "talk_time_admin",
          "chat_template"}},
        {"room's songs", "get_room_songs", json(R"({"music_enabled": true, "max_songs": 5, "songs": [
                  {"id": 3, "title": "Oud", "duration_seconds": 60, "file_size": 50000}]})"),
         tab("songs")},
        {"assistant", "config",
         json(R"({"tavu_ai": {"enabled": true, "active": true, "bot_name": "Nour", "points_balance": 90.5,
                              "minutes_balance": 80.5, "bot_identity": "bot", "voice_id": "v1",
                              "avatar_url": "https://a.test/v.png", "style": "funny"}})"),
         tab("tavu_ai")},
        {"assistant's voices", "voices",
         json(R"({"voices": [{"id": 1, "voice_id": "v1", "gender": "female", "dialect": "gulf",
                              "avatar_url": "https://a.test/v.png", "name": "Nour"}]})"),
         [](House &house) {
             // The voices are chosen in the assistant's tab, so the assistant is switched on
             // first. The inner object is named as a QJsonObject because bare braces would not say
             // which kind of value they are.
             house.replies["config"] = {{"success", true}, {"tavu_ai", QJsonObject{{"enabled", true}}}};
             return tab("tavu_ai")(house);
         }},
        {"connection",
         "get_user_info.php",
         json(R"({"user_info": {"display_name": "Omar", "country": "SA", "ip_address": "1.2.3.4", "google_id": "g3",
                                "connected_since": "08:00"}})"),
         [](House &house) {
             house.enter();
             // The target is put together by hand, so the question is asked directly, without
             // going through a menu.
             ModerationTarget omar;
             omar.identity = "user_3_77";
             omar.name = "Omar";
             // Declared here so that it lives until the flow has run and its result is told.
             const ModerationCalls calls(house.api, house.room.localUser()->join());
             house.flows.run(fetchAndShowUserInfo(house.ui, calls, omar));
             // Tells both the dialogs and the notice, because the answer may end in either: the
             // facts in a dialog or an error as a notice.
             return told(house.dialogs.latest) + house.notices.text();
         },
         {"user_info"}},
        {"own songs", "get_user_songs", json(R"({"max_songs": 5, "total_bytes": 50000, "max_bytes": 900000, "songs": [
                  {"id": 3, "title": "Oud", "duration_seconds": 60, "file_size": 50000}]})"),
         [](House &house) {
             house.enter();
             house.openers.open("sound_library");
             return told(house.songs);
         }},
        {"song that begins", "play_user_song", json(R"({"duration_seconds": 90})"),
         [](House &house) {
             // The song is 60 seconds long in the library and 90 in this row's reply, so the text
             // shows which of the two the player goes by.
             house.replies["get_user_songs"] =
                 json(R"({"success": true, "songs": [{"id": 3, "title": "Oud", "duration_seconds": 60}]})");
             house.enter();
             house.openers.open("sound_library");
             // Changed only after entering, so the user isn't on the stage from the start but
             // becomes a speaker through the request below.
             house.replies["floor"] = {{"speakers", QJsonArray{"user_7_77"}}};
             house.room.floor()->requestOrToggleFloor();
             // Chooses the first row, which is song 3, the only one in the library.
             house.songs.rows()->choose(0, {});
             return told(house.songs);
         }},
        {"wheel", "status",
         json(R"({"enabled": true, "room_auto_show_enabled": true, "room_auto_show_minutes": 2, "is_guest": true,
                  "can_spin": true,
                  "campaign": {"description": "Win", "wheel_bg_color": "#112233", "wheel_border_color": "#112233",
                               "pointer_color": "#112233", "button_color": "#112233", "spin_cooldown_hours": 12},
                  "segments": [{"prize_points": 10, "color": "#112233"}]})"),
         [](House &house) {
             house.enter();
             // The wheel is set to show itself after 2 minutes. These 3, on top of the 5 seconds
             // in enter(), carry the clock past that.
             house.clock.advance(3min);
             // The number of segments is told separately, so a segment that gets lost shows as a
             // missing "1".
             return told(house.wheel) + told(house.wheel.status().segments.size());
         }},
        {"spin", "spin",
         json(R"({"message": "Well", "prize_points": 12, "rotation_degrees": 100.5, "remaining_spins": 1})"),
         [](House &house) {
             // The status has to allow a spin first. It sets the wheel to show itself after 1
             // minute, which the clock reaches below.
             house.replies["status"] = json(R"({"success": true, "enabled": true, "can_spin": true,
                                                "room_auto_show_minutes": 1})");
             house.enter();
             house.clock.advance(1min);
             house.wheel.spin();
             // Spinning takes time, so the text is taken ten seconds later and not in the middle
             // of it.
             house.clock.advance(10s);
             return told(house.wheel);
         }},
        {"talk challenge", "room_hint", json(R"({"active": true, "title": "Talk", "description": "An hour"})"),
         [](House &house) {
             house.enter();
             // Together with enter() this makes 15 seconds in the room before the hint is told.
             house.clock.advance(10s);
             return told(*house.hints.talkChallenge());
         }},
        {"stickers", "get_my_stickers", json(R"({"stickers": ["https://a.test/1", "https://a.test/2"]})"),
         [](House &house) {
             house.enter();
             // Entering doesn't bring the stickers by itself here; they are asked for as if the
             // user wanted to see them.
             house.chat.stickers()->loadMyStickers();
             return told(*house.chat.stickers());
         }},
        {"quiz",
         "current",
         json(R"({"competition": {"id": 5, "title": "Quiz", "status": "active", "admin_google_id": "g7",
                  "admin_name": "Layla", "current_question_id": 2, "show_final_results": true, "participant_count": 3,
                  "question_count": 5, "started_question_count": 2, "answer_time_seconds": 45,
                  "question_language": "en", "send_mode": "auto", "planned_question_count": 10,
                  "auto_status": "running", "auto_topic": "x", "auto_difficulty": "y",
                  "created_at": "2025-10-09 08:00:00"}})"),
         [](House &house) {
             // A quiz that is under way is found on entering, so no panel has to be opened.
             house.enter();
             return told(house.quiz);
         },
         {"id"}},
        {"question", "get_question",
         json(R"({"question": {"id": 2, "question_id": 2, "question_text": "Which?", "option_a": "A", "option_b": "B",
                  "option_c": "C", "option_d": "D", "correct_answer": "B", "time_limit": 30,
                  "end_time": 1760000030000, "user_answer": "B", "admin_name": "Layla", "question_number": 2,
                  "total_questions": 5}})"),
         [](House &house) {
             // A question is only asked for while a quiz runs, so the running one is put beside
             // this row's reply.
             house.replies["current"] = aQuiz;
             house.enter();
             return told(house.quiz);
         }},
        {"question's results", "get_results",
         json(R"({"correct_answer": "B", "question_number": 2, "total_questions": 5,
                  "results": [{"display_name": "Omar", "is_correct": true}],
                  "leaderboard": [{"google_id": "g3", "display_name": "Omar", "total_score": 20, "correct_answers": 2,
                                   "rank": 1}]})"),
         [](House &house) {
             house.replies["current"] = aQuiz;
             // Unlike in the row before, the question carries no right answer, so the "B" can only
             // come from the results.
             house.replies["get_question"] = json(R"({"success": true, "question": {"id": 2, "question_text": "Which?",
                 "option_a": "A", "option_b": "B", "time_limit": 30, "end_time": 1760000008000}})");
             house.enter();
             // Results belong to a question whose time is up, so the clock has to go on after
             // entering.
             house.clock.advance(10s);
             return told(house.quiz);
         }},
        {"last quiz", "last_results", json(R"({"competition_id": 4, "title": "Quiz", "leaderboard": [
                  {"google_id": "g3", "display_name": "Omar", "total_score": 20, "correct_answers": 2, "rank": 1}]})"),
         [](House &house) {
             house.enter();
             // The last results are asked for when a player opens the panel. This row sets no
             // running quiz, as they are about one that is over.
             house.quiz.player()->openCompetitionPanel();
             return told(house.quiz);
         }},
        {"quiz's state", "question_status",
         json(R"({"active": true, "question_id": 2, "answer_count": 3, "pending": [{"display_name": "Omar"}]})"),
         [](House &house) {
             house.replies["current"] = aQuiz;
             house.enter();
             // How many have answered and who is still missing is for the host, so it is the
             // manager that is opened here and not the player's panel.
             house.quiz.host()->openCompetitionManager();
             return told(house.quiz);
         }},
    };
    return all;
}

} // namespace

// Gives one entry for each row, in the order of the table. No steps run here: a House is only
// built when somebody calls the function of an entry, and each call builds another.
QList<ServiceReply> serviceReplies()
{
    QList<ServiceReply> replies;
    for (const Reply &each : table()) {
        // The function outlives this loop, but each refers to a row of the static list, so the
        // captured reference stays valid. The status is a parameter so that a caller can also play
        // a failing service.
        const auto shown = [&each](const QJsonObject &reply, int status) {
            House house;
            // The former answer is copied into usual before the new function takes its place.
            // Calling house.http.answer from inside instead would make it call itself without end.
            house.http.answer = [&, usual = house.http.answer](const HttpRequest &request) {
                // Compares the last part of the path as a whole, so a path that ends in
                // "/list.php" belongs to the pictures' row and not to the followers' row, whose
                // call is "list".
                const bool isIt = request.address.path().section(u'/', -1) == each.call;
                // Only the row's own call gets the given reply; all others are answered from
                // house.replies as usual.
                return isIt ? ScriptedHttp::json(reply, status) : usual(request);
            };
            try {
                return each.shown(house);
            } catch (const std::exception &failure) {
                // A failure is a result too: "error: nothing has opened" comes back as text and
                // can be compared like any other, instead of ending the caller's run.
                return QString::fromUtf8(failure.what());
            }
        };
        // A copy, because the rows of the table are constant.
        QJsonObject full = each.full;
        full.insert("success", true);
        // The settings row names six needed fields and so passes on seven, while a row that names
        // none passes on "success" alone.
        replies << ServiceReply{each.name, full, each.needed + QStringList{"success"}, shown};
    }
    return replies;
}
