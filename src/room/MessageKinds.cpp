#include "MessageKinds.h"

#include "MuteStatus.h"

using namespace std::chrono_literals;

namespace {

// For messages that only the service could send.
bool nobody(const RoomMessage &)
{
    return false;
}
bool anybody(const RoomMessage &)
{
    return true;
}
bool staff(const RoomMessage &message)
{
    return message.isFromStaff;
}
bool superior(const RoomMessage &message)
{
    return message.mayOrder;
}

// A gift covers everybody's chat for a while, and guests can neither give one nor win a prize.
bool giver(const RoomMessage &message)
{
    return message.mayGive;
}

// Members can only report their own turns.
bool ownTurn(const RoomMessage &message)
{
    return message.content.text("identity", message.sender) == message.sender;
}
bool ownTransition(const RoomMessage &message)
{
    return message.content.text("identity") == message.sender;
}
bool ownProfile(const RoomMessage &message)
{
    return message.content.text("from") == message.sender;
}
// Members repeat their own mutes, so that newcomers learn of them.
bool superiorOrOwnMute(const RoomMessage &message)
{
    return message.mayOrder || (message.content.truth("resync") && message.content.text("target") == message.sender);
}

const QString noTopic = "";
const QString chat = "chat";
const QString floorTopic = "floor";
const QString floorControl = "floor_control";
const QString competition = "competition";

using Otherwise = MessageKind::Otherwise;
constexpr Otherwise asksAbout(Matter matter)
{
    return {.asksAbout = matter};
}
constexpr Otherwise isShown{.isShown = true};

using Lasting = Outbox::Lasting;
constexpr Lasting once{};
// Until those who were away for some minutes are back
constexpr Lasting lasts{.time = 5min};
// The same for what the user can send again himself: he is told at once that it wasn't sent.
constexpr Lasting written{.time = 5min, .waits = false};
constexpr Lasting chatText{.time = 5min, .waits = false, .isPaced = true, .isReadAgain = true};
constexpr Lasting voicePiece{.time = 5min, .waits = false, .isReadAgain = true};
constexpr Lasting untilGone{.time = 5min, .isUntilGone = true};
constexpr Lasting shortly{.time = 1min}; // the longest poll takes a minute, and the stage changes by the minute
constexpr Lasting asked{.time = 1min, .waits = false}; // in a poll
constexpr Lasting paid{.time = 60min}; // many gifts in a row wait for each other

QStringList mutes(const JsonRecord &order)
{
    QStringList all;
    const QString name = order.text("action").section(u'_', 1).toLower();
    for (const auto &kind : MuteStatus::kindsNamed(name))
        all << "mute " + QLatin1String(kind.name) + u' ' + order.text("target");
    return all;
}
QStringList place(const JsonRecord &order)
{
    return {"place " + order.text("target")};
}
QStringList look(const JsonRecord &)
{
    return {"look"};
}
QStringList pollState(const JsonRecord &message)
{
    return {"poll " + message.text("pollId", message.value("poll")["id"].toString())};
}

MessageKind order(MessageKind::Right right, Matter matter, Lasting lasting,
                  MessageKind::Decides decides = MessageKind::nothing)
{
    return {{noTopic}, right, {40, 30s}, lasting, asksAbout(matter), decides, {floorControl}};
}
const MessageKind removal = order(superior, Matter::Standing, untilGone);
const MessageKind mute = order(superiorOrOwnMute, Matter::OwnMutes, lasts, mutes);
const MessageKind unmute = order(superior, Matter::OwnMutes, lasts, mutes);
const MessageKind stageOrder = order(superior, Matter::Stage, shortly, place);

} // namespace

const QHash<QString, MessageKind> &MessageKind::all()
{
    static const QHash<QString, MessageKind> table{
        // Chat. Deletions also depend on who wrote the message; their reader checks that.
        {"chat", {{chat}, anybody, {60, 30s}, chatText}},
        {"delivery_receipt", {{chat}, anybody, {300, 30s}, lasts}},
        {"read_receipt", {{chat}, anybody, {300, 30s}, lasts}},
        {"reaction", {{chat}, anybody, {100, 60s}, lasts}},
        {"delete_message", {{chat}, anybody, {100, 60s}, lasts}},
        {"private_chat_identity", {{chat}, anybody, {40, 60s}, lasts}},
        {"clear_all_messages", {{chat}, staff, {3, 30s}}},
        {"voice", {{chat}, anybody, {10, 30s}}},
        {"voice_chunk", {{chat}, anybody, {600, 60s}, voicePiece}},
        {"voice_complete", {{chat}, anybody, {30, 30s}, voicePiece}},

        // Cameras: messages between the owner and his viewers. Both sides agree again after a break.
        {"camera_view_request", {{chat}, anybody, {10, 30s}}},
        {"camera_view_response", {{chat}, anybody, {10, 30s}}},
        {"camera_view_revoke", {{chat}, anybody, {10, 30s}}},
        {"camera_view_stop", {{chat}, anybody, {10, 30s}}},

        // Commands to members
        {"floor_control/KICK", removal},
        {"floor_control/BAN_DEVICE", removal},
        {"floor_control/BAN_IP", removal},
        {"floor_control/MUTE_CHAT", mute},
        {"floor_control/MUTE_MIC", mute},
        {"floor_control/MUTE_CAMERA", mute},
        {"floor_control/MUTE_PRIVATE", mute},
        {"floor_control/MUTE_ALL", mute},
        {"floor_control/UNMUTE_CHAT", unmute},
        {"floor_control/UNMUTE_MIC", unmute},
        {"floor_control/UNMUTE_CAMERA", unmute},
        {"floor_control/UNMUTE_PRIVATE", unmute},
        {"floor_control/UNMUTE_ALL", unmute},
        {"floor_control/GRANT_MIC", stageOrder},
        {"floor_control/REVOKE_MIC", stageOrder},
        {"floor_control/REMOVE_FROM_QUEUE", stageOrder},

        // The stage, and how long somebody may speak. The speaker's program repeats his time by itself.
        {"floor_state", {{"floor_state"}, nobody, {}, once, asksAbout(Matter::Stage)}},
        {"speaker_time", {{floorControl, chat}, ownTurn, {60, 30s}}},
        {"speaker_time_ended", {{floorControl, chat}, ownTurn, {20, 30s}}},
        {"extend_speaker_time", {{floorControl, chat}, superior, {20, 30s}, shortly}},
        {"renew_speaker_time", {{floorControl, chat}, superior, {20, 30s}, shortly}},
        {"talk_mode_change", {{noTopic}, staff, {5, 30s}, once, asksAbout(Matter::Stage)}},
        {"audio_profile_transition", {{floorControl}, ownTransition, {10, 30s}, once, {}, nothing, {noTopic}}},
        {"audio_profile_transition_end", {{floorControl}, ownTransition, {10, 30s}, once, {}, nothing, {noTopic}}},

        // Who somebody is. His program repeats it by itself.
        {"floor/profile", {{floorTopic}, ownProfile, {40, 30s}, once, {}, nothing, {}, MediaMessage::Lossy}},
        {"floor/request_profile", {{floorTopic}, anybody, {20, 30s}, once, {}, nothing, {}, MediaMessage::Lossy}},
        // Staff have changed what the room's members may do. Who was away asks the service anyway when he is back.
        {"rules_change", {{floorControl}, staff, {10, 30s}}},
        {"role_change", {{"role_update"}, nobody, {}, once, asksAbout(Matter::Standing)}},

        // Who was away asks the others for what he has missed.
        {"repeat_missed", {{floorControl}, anybody, {10, 30s}}},

        // Notices. A warning depends on the roles of both sides; its reader compares them. The service has it on record
        // before it is sent, so it waits.
        {"admin_notification", {{"admin_notification"}, staff, {20, 30s}, lasts, isShown}},
        {"system_notification", {{floorControl}, staff, {40, 30s}, lasts, isShown}},
        {"public_message", {{floorControl}, staff, {3, 30s}, written}},
        {"admin_broadcast", {{floorControl}, nobody, {}, once, isShown}},
        {"user_warning", {{floorControl}, anybody, {3, 60s}, lasts, isShown, nothing, {chat, noTopic}}},
        {"template_update", {{floorControl}, staff, {10, 30s}, lasts, asksAbout(Matter::Theme), look}},

        // Activities. A poll can be closed by its creator and by staff; its reader checks that.
        {"poll_create", {{floorControl}, staff, {3, 30s}, asked, {}, pollState}},
        {"poll_vote", {{floorControl}, anybody, {40, 30s}, asked}},
        {"poll_close", {{floorControl}, anybody, {6, 30s}, shortly, {}, pollState}},
        {"poll_results", {{floorControl}, anybody, {6, 30s}, lasts, {}, pollState}},
        {"lucky_wheel_win", {{floorControl}, giver, {3, 30s}, lasts}},
        {"gift_sent", {{"gift"}, giver, {15, 30s}, paid}},
        {"gift_balance_updated", {{"gift"}, nobody, {}, once, asksAbout(Matter::Wallet)}},
        {"competition_started", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"question_countdown", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"question_broadcast", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        // Comes with each answer; ignored, as the host asks the service for the number.
        {"answer_count_update", {{competition}, nobody}},
        {"question_results", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"question_generating", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"auto_run_started", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"final_results", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
        {"competition_ended", {{competition}, nobody, {}, once, asksAbout(Matter::Quiz)}},
    };
    return table;
}

const MessageKind *MessageKind::find(const QString &name)
{
    const auto kind = all().constFind(name);
    return kind == all().constEnd() ? nullptr : &*kind;
}

QString MessageKind::nameOf(const QJsonObject &message)
{
    const QString type = message["type"].toString();
    return find(type) ? type : type + u'/' + message["action"].toString();
}

QString MessageKind::knownTopic(const QString &topic)
{
    static const QSet<QString> topics = [] {
        QSet<QString> known;
        for (const MessageKind &kind : all())
            known += QSet<QString>(kind.topics.begin(), kind.topics.end());
        return known;
    }();
    return topics.contains(topic) ? topic : noTopic;
}
