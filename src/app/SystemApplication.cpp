#include "SystemApplication.h"

#include "base/Addresses.h"
#include "platform/ScreenAwake.h"
#include "platform/UrlScheme.h"
#include "platform/WindowFront.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QQuickView>
#include <QStandardPaths>

#include <cstdio>
#include <cstdlib>

#ifdef Q_OS_WIN
#define WIN32_LEAN_AND_MEAN // the whole header has an ApplicationType, too
#include <windows.h>
#endif

// Qt's own messages contain addresses that it opens, and those of a sign-in carry secrets.
static void keepQueriesOutOfTheLog()
{
    static QtMessageHandler write = nullptr;
    write = qInstallMessageHandler([](QtMsgType type, const QMessageLogContext &context, const QString &message) {
        write(type, context, withoutQueries(message));
    });
}

const ApplicationType SystemApplication::type = {
    .prepare =
        [] {
            keepQueriesOutOfTheLog();
#if TAVU_WEBVIEW
            // The web view needs this before the first window is made. The view itself is loaded with the first web
            // page.
            QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
            QQuickWindow::setGraphicsApi(QSGRendererInterface::OpenGL);
#endif
            // Small pictures share one texture, for which Qt would take 8 MB. Those that find no place in it get their
            // own.
            qputenv("QSG_ATLAS_WIDTH", "1024");
            qputenv("QSG_ATLAS_HEIGHT", "512");
            QCoreApplication::setApplicationName("tavu");
            QCoreApplication::setApplicationVersion(TAVU_VERSION);
        },
    .start = [](const Application::Start &start) -> std::unique_ptr<Application> {
        registerUrlScheme("tavu", "Tavu");
        auto application = std::make_unique<SystemApplication>(start);
        return start.view.rootObject() ? std::move(application) : nullptr;
    },
};

SystemApplication::SystemApplication(const Start &start)
    : m_mediaEngine(start.dataFolder, m_clock),
      m_application(start, {.clock = m_clock,
                            .preferences = m_preferences,
                            .secureStorage = m_secureStorage,
                            .http = m_http,
                            .launcher = m_launcher,
                            .cacheFolder = QStandardPaths::writableLocation(QStandardPaths::CacheLocation),
                            .dataFolder = QFileInfo(PreferencesFile::defaultPath()).path(),
                            .soundPlayer = m_soundPlayer,
                            .makeMediaRoom = m_mediaEngine.rooms(),
                            .mediaDevices = m_mediaDevices,
                            .filePicker = m_filePicker,
                            .voiceRecorder = m_voiceRecorder,
                            .makeAudioPlayer = m_mediaDevices.notePlayers(),
                            .setKeepScreenAwake = setKeepScreenAwake,
                            .bringToFront = bringToFront,
                            .settings = ServiceSettings::read(),
                            .endProcess = [this] { endProcess(); }})
{}

void SystemApplication::endProcess()
{
    m_preferences.flush();
    std::fflush(nullptr);
#ifdef Q_OS_WIN
    // On Windows, _Exit still runs the libraries' clean-up, after their threads were killed. That could wait for ever.
    TerminateProcess(GetCurrentProcess(), EXIT_SUCCESS);
#endif
    std::_Exit(EXIT_SUCCESS);
}
