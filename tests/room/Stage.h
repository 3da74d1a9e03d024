// A room whose stage the test's own service keeps, with the user in it.
#pragma once

#include "support/RoomWorld.h"

#include <QUrlQuery>

struct Stage : RoomWorld {
    explicit Stage(const QStringList &speaking = {})
    {
        speakers = speaking;
        http.answer = [this, others = http.answer](const HttpRequest &request) {
            if (!request.address.path().endsWith("/floor"))
                return others(request);
            asked << QUrlQuery(request.address).queryItemValue("action");
            return isDown ? ScriptedHttp::fail(Failure::TimedOut) : ScriptedHttp::json(answer(asked.last()));
        };
        enter({ali});
    }

    QJsonObject answer(const QString &action)
    {
        const QString &me = self.identity;
        if (action == "release")
            speakers.removeAll(me);
        if (action == "release" || action == "cancel")
            queue.removeAll(me);
        if (action == "request" && !speakers.contains(me))
            (speakers.isEmpty() ? speakers : queue) << me;
        return state();
    }

    QJsonObject state() const
    {
        return {{"speakers", QJsonArray::fromStringList(speakers)}, {"queue", QJsonArray::fromStringList(queue)}};
    }

    // Puts these people on the stage, and sends the command that staff's programs would send.
    void put(const QStringList &onStage, const QString &command)
    {
        speakers = onStage;
        queue.removeAll(self.identity);
        tell(command, other);
    }
    void tell(const QString &command, const QString &sender)
    {
        const QJsonObject message{{"type", "floor_control"}, {"action", command}, {"target", self.identity}};
        media().receive(message, {}, sender);
    }
    void mute(bool on)
    {
        MuteStatus status;
        status.mic.isOn = on;
        replies["check_mute_status"] = {{"success", true}, {"is_mic_muted", on}};
        room.mutes()->applyMuteStatus(status);
    }

    Floor &floor() { return *room.floor(); }
    bool isHeard() { return media().self().hasOpen(MediaTrack::Microphone); }

    // Breaks the connection for so long that the program has to enter the room anew.
    void connectAnew()
    {
        media().becomeReconnecting();
        clock.advance(std::chrono::seconds(31));
        media().admit(self, {ali});
    }

    // Gives or takes the right to publish, as the service does. Without it, the user's tracks are gone.
    void letPublish(bool may)
    {
        media().change(self.identity, [may](MediaParticipant &own) {
            own.mayPublish = may;
            if (!may)
                own.tracks.clear();
        });
        media().answersPublish = may;
    }

    const QString other = "user_2_77"; // of the room's staff
    const MediaParticipant ali{.identity = other, .name = "Ali", .metadata = metadataOf(roles::admin)};
    QStringList speakers, queue;
    QStringList asked;
    bool isDown = false;
};
