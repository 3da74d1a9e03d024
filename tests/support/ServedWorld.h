// A RoomWorld whose service is the stand-in, which can be asked afterwards what it has stored. Also a list of all that
// can become of an answer on its way to the user.
#pragma once

#include "support/DevService.h"
#include "support/RoomWorld.h"
#include "support/SignedIn.h"

struct ServedWorld : RoomWorld {
    ServedWorld(DevService &service, const QString &account) : RoomWorld(false), service(service)
    {
        changes.setAccount(storeSession(session, service, account));
        http.answer = [this](HttpRequest request) {
            const bool isOrder = request.address.query().contains("identity=");
            if (request.address.path().endsWith("/floor") && !isOrder) // which is asked again and again
                return ScriptedHttp::json({});
            ++asked;
            QUrl address(this->service.origin());
            address.setPath(request.address.path());
            address.setQuery(request.address.query());
            request.address = address;
            request.headers.set("X-App-Key", DevService::appKey);
            return wait(network.send(std::move(request)));
        };
        rooms.admitsAs = MediaParticipant(); // the media room lets him in at once, as the person whom his token names
    }

    // Turns the clock by some seconds. True when the program has asked the service nothing in that time.
    bool staysQuiet()
    {
        const int before = asked;
        for (int second = 0; second < 5; ++second) {
            clock.advance(std::chrono::seconds(1));
            QCoreApplication::processEvents();
        }
        return asked == before;
    }

    DevService &service;
    int asked = 0;
    NetworkHttpClient network;
};

struct LostAnswer {
    const char *name;
    QJsonObject fault; // for control("POST", "faults", ...), which devservice/README.md explains
    bool isDone = true; // the service has done what it was asked
    QString reason = {}; // what the service gives as its reason
};

inline QList<LostAnswer> lostAnswers()
{
    const QString reason = "ليس الآن";
    const QJsonObject refusal{{"success", false}, {"message", reason}};
    return {
        {"refused", {{"unhandled", true}, {"reply", refusal}}, false, reason},
        {"refused with 403", {{"error", "forbidden"}, {"reply", refusal}}, false, reason},
        {"lost once", {{"swallow", "drop"}, {"times", 1}}},
        {"lost three times", {{"swallow", "drop"}, {"times", 3}}},
        {"never arrives", {{"swallow", "drop"}, {"unhandled", true}}, false},
        {"somebody else's page", {{"body", "html"}}},
        {"a proxy's page", {{"status", 502}, {"body", "html"}}, false},
    };
}

// A row for each of `deeds` with each of these answers; both columns are places in their lists.
template <typename Deeds>
void addLostAnswers(const Deeds &deeds)
{
    QTest::addColumn<int>("deed");
    QTest::addColumn<int>("answer");
    for (int deed = 0; deed < deeds.size(); ++deed) {
        for (int answer = 0; answer < lostAnswers().size(); ++answer)
            QTest::addRow("%s: %s", deeds[deed].name, lostAnswers()[answer].name) << deed << answer;
    }
}
