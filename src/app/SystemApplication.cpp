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
#define WIN32_LEAN_AND_MEAN // without this, <windows.h> defines another ApplicationType
#include <windows.h>

extern "C" HRESULT WINAPI OleFlushClipboard(); // <ole2.h> defines another ApplicationType, too
#endif

// Qt writes the addresses that it opens into the log, and the query of a sign-in's address contains secrets.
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
            qSetMessagePattern("%{time yyyy-MM-dd hh:mm:ss} %{if-category}%{category}: %{endif}%{message}");
#if TAVU_WEBVIEW
            // The web view needs this before the first window is made. The view itself is loaded with the first web
            // page.
            QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
            QQuickWindow::setGraphicsApi(QSGRendererInterface::OpenGL);
#endif
            // Qt puts small pictures into one texture, which would take 8 MB. In a smaller one some pictures find no
            // place; they get their own.
            qputenv("QSG_ATLAS_WIDTH", "1024");
            qputenv("QSG_ATLAS_HEIGHT", "512");
            // Newer versions of Qt would ignore how quickly the wheel is turned.
            qputenv("QT_QUICK_FLICKABLE_WHEEL_DECELERATION", "1500");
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
    OleFlushClipboard(); // what the user has copied could else not be pasted any more
    // On Windows, _Exit kills all threads and then still runs the libraries' clean-up, which could wait for those
    // threads for ever.
    TerminateProcess(GetCurrentProcess(), EXIT_SUCCESS);
#endif
    std::_Exit(EXIT_SUCCESS);
}
