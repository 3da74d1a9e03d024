// The program as users start it, with the system's own components. Tests make TavuApplication with others.
#pragma once

#include "TavuApplication.h"
#include "platform/DesktopFilePicker.h"
#include "platform/DesktopUrlLauncher.h"
#include "platform/KeychainStorage.h"
#include "platform/NetworkHttpClient.h"
#include "platform/PreferencesFile.h"
#include "platform/media/MediaEngine.h"
#include "platform/media/SystemMediaDevices.h"
#include "platform/media/SystemSoundPlayer.h"
#include "platform/media/SystemVoiceRecorder.h"
#include "ui/Fonts.h"

class SystemApplication : public Application
{
public:
    static const ApplicationType type;

    explicit SystemApplication(const Start &start);

    void setWindowMinimized(bool minimized) override { m_application.setWindowMinimized(minimized); }
    void reloadFonts() override { fonts::reload(); }

private:
    void endProcess();

    // The platform's components, in the order in which they are made. The application is made last and deleted first.
    SystemClock m_clock;
    PreferencesFile m_preferences;
    KeychainStorage m_secureStorage;
    NetworkHttpClient m_http;
    DesktopUrlLauncher m_launcher;
    MediaEngine m_mediaEngine;
    SystemMediaDevices m_mediaDevices{m_clock};
    SystemSoundPlayer m_soundPlayer{m_mediaDevices};
    SystemVoiceRecorder m_voiceRecorder{m_mediaDevices};
    DesktopFilePicker m_filePicker;
    TavuApplication m_application;
};
