// The reasons why somebody may not enter a room: the service's code for each, whom it concerns, and how he is told.
#pragma once

#include <QColor>
#include <QString>

struct JoinErrorCode {
    // A service that is overloaded refuses everybody, which says nothing about anybody. And a room may be full because
    // the user himself is in it.
    enum Concerned { Everybody, Nobody, Newcomers, Returning, Present };

    QString code;
    QString reported = "W1002"; // by which the user can report it
    Concerned concerned = Nobody;
    QString title = "unable_to_enter"; // the key of a text below "rooms."; many have a "…_subtitle", too
    QString icon = "error-outline";
    QColor color = 0xEF5350; // when invalid, the theme's colour is used
    QString words = {}; // the pattern of a refusal that has only words
    bool sparesStaff = false; // so whoever is refused for this isn't staff, or is no longer
};

// For a code that the program doesn't know, the values are those above.
const JoinErrorCode &joinErrorCode(const QString &code);

// Empty when the words tell none of these reasons.
QString joinErrorCodeIn(const QString &message);
