// What ties the program to one service. Each value comes from the environment, else from the build, where a
// CMake cache entry of the same name sets it: TAVU_SERVICE_ORIGIN, TAVU_APP_KEY.
#pragma once

#include <QString>

struct ServiceSettings {
    QString serviceOrigin; // https and a host; plain http only on this computer
    QString appKey;

    // Where people sign in, and what this program is called there.
    QString googleOrigin;
    QString googleClientId;
    QString appleOrigin;
    QString appleClientId;

    static ServiceSettings read();
};
