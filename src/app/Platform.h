// The outside components that the program needs. Tests replace them.
#pragma once

#include "base/Clock.h"
#include "platform/AudioPlayer.h"
#include "platform/FilePicker.h"
#include "platform/HttpClient.h"
#include "platform/MediaDevices.h"
#include "platform/MediaRoom.h"
#include "platform/Preferences.h"
#include "platform/SecureStorage.h"
#include "platform/SoundPlayer.h"
#include "platform/UrlLauncher.h"
#include "platform/VoiceRecorder.h"
#include "services/ServiceSettings.h"

class QWindow;

// The references own nothing, so the components must outlive whatever uses them. SystemApplication
// fills the fields by name, which C++ allows only in the order of their declaration; whoever moves
// one here must move it there.
struct Platform {
    Clock &clock;
    Preferences &preferences;
    SecureStorage &secureStorage;
    HttpClient &http;
    UrlLauncher &launcher;
    QString cacheFolder;
    QString dataFolder; // the settings are stored there, too
    SoundPlayer &soundPlayer;
    MediaRooms makeMediaRoom;
    MediaDevices &mediaDevices;
    FilePicker &filePicker;
    VoiceRecorder &voiceRecorder;
    AudioPlayers makeAudioPlayer;
    // This and the next do nothing by default, so they can be called even when nobody has set
    // them.
    std::function<void(bool)> setKeepScreenAwake = [](bool) {};
    std::function<void(QWindow &view)> bringToFront = [](QWindow &) {};
    ServiceSettings settings;
    // Has no default: calling it unset throws std::bad_function_call.
    std::function<void()> endProcess;
};
