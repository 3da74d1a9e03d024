// What ties the program to one service. Each value comes from the environment, else from the build. CMakeLists.txt
// lists those that a build can set.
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
