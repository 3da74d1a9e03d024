// The state of the stage, as the service tells it.
#pragma once

#include <QJsonObject>
#include <QStringList>

#include <optional>

struct FloorState {
    QStringList speakers; // identities, like the next one
    QStringList queue;    // the people who wait for the microphone
    bool shared = false; // several people may speak at once
    int maxTalkers = 1;
    bool isAdmin = false; // the user may manage this stage
    std::optional<bool> bgMusicEnabled;

    // How many seconds somebody with this role may speak
    int talkTimeVisitor = 60;
    int talkTimeMember = 120;
    int talkTimeAdmin = 300;

    bool operator==(const FloorState &) const = default;
};

// Throws a FailureError when a value has an unexpected type.
FloorState readFloorState(const QJsonObject &reply);
