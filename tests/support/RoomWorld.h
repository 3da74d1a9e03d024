// Rooms with all that they need, for tests: the test is the service and the media server, and turns the clock.
//
//     RoomWorld world;
//     ScriptedMediaRoom &media = world.enter({{.identity = "user_2_77", .name = "Ali"}});
//     media.receive({{"type", "floor_control"}, {"action", "KICK"}, {"target", world.self.identity}}, {}, "user_2_77");
//
// People are called "user_<account>_<room>". In what the service says of them, "tp" is their role (base/Roles.h), and
// "RT" is "P" for a premium name and "R" for another registered one.
#pragma once

#include "support/ManualClock.h"
#include "support/RoomSurroundings.h"
#include "support/ScriptedMediaDevices.h"
#include "support/ScriptedMediaRoom.h"

#include <QCoreApplication>

class ListedTraces : public JoinTraces
{
public:
    void reportJoinTrace(const JoinTrace &trace) override
    {
        steps << (trace.code.isEmpty() ? trace.phase : trace.code + u' ' + trace.phase);
        details << trace.detail;
    }
    QStringList steps; // "token_ok", "W1010 livekit_connect_start"
    QStringList details;
};

struct RoomWorld : RoomSurroundings<ManualClock, ScriptedHttp> {
    explicit RoomWorld(bool signedIn = true) : RoomSurroundings("https://tavu.example", "key")
    {
        http.answer = [this](const HttpRequest &request) {
            const QString call = request.address.path().section(u'/', -1);
            calls << call;
            if (isServiceAway)
                return ScriptedHttp::fail(Failure::Offline);
            const auto reply = replies.constFind(call);
            return reply == replies.constEnd() ? ScriptedHttp::json({{"success", true}}) : ScriptedHttp::json(*reply);
        };
        if (signedIn) {
            const StoredAccount account{.id = 7, .googleId = "g7", .authProvider = "google"};
            session.saveSession("session", clock.msSinceEpoch() / 1000 + 360'000, account);
            changes.setAccount(account.id);
        }
    }

    // Begins to enter the room, without an answer of the media server yet.
    void connectToRoom(qint64 number = 77)
    {
        flows.run([this, number]() -> Task<> {
            const bool isIn = co_await room.connectToRoom("Layla", "Majlis", number);
            joins << isIn;
        });
    }

    ScriptedMediaRoom &enter(const QList<MediaParticipant> &others = {}, qint64 number = 77)
    {
        connectToRoom(number);
        media().admit(self, others);
        return media();
    }

    ScriptedMediaRoom &media() { return *rooms.last(); }

    // The computer has slept for so long. Timers stood still meanwhile, and the service's next reply tells how late it is.
    void sleep(std::chrono::hours span)
    {
        time.take(time.now().addDuration(span).toUTC().toString(Qt::RFC2822Date).toLatin1(), clock.elapsed());
    }

    // Runs what the program has put off until it is back in the event loop.
    static void settle() { QCoreApplication::processEvents(); }

    // Forgets requests and messages, which would fill the memory of tests that go on for long.
    void forgetRecords()
    {
        calls.clear();
        http.requests.clear();
        rooms.made.clear();
        traces.steps.clear();
        traces.details.clear();
        player.played.clear();
        devices.inputs.clear();
        devices.outputs.clear();
    }

    // The messages of a type that were sent, oldest first.
    QList<QJsonObject> sent(const QString &type)
    {
        QList<QJsonObject> messages;
        for (const auto &message : std::as_const(media().sent)) {
            if (message.message["type"] == type)
                messages << message.message;
        }
        return messages;
    }

    QStringList lines() const // the lines of the chat
    {
        QStringList texts;
        for (const ChatMessage &message : room.chatLog()->chatMessages())
            texts << message.text;
        return texts;
    }

    MediaParticipant self{.identity = "user_7_77", .name = "Layla"};
    QHash<QString, QJsonObject> replies{
        // The service's replies, by the last part of the address.
        {"generate_token", {{"token", "a.b.c"}, {"identity", "user_7_77"}, {"tp", roles::member}}},
    };
    bool isServiceAway = false;
    QStringList calls;
    QList<bool> joins; // whether each join has led into the room
    bool isScreenAwake = false;

    ListedTraces traces;
    ScriptedMediaRooms rooms;
    ScriptedMediaDevices devices;
    RoomController room{RoomNeeds{ui, api, session, preferences, settings, ignored, device, tokens, traces, sounds,
                                  devices, rooms.factory(), [this](bool on) { isScreenAwake = on; }}};
    Scope flows;
};
