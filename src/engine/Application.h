// The application, as the engine sees it. It is made once per process, with the view's window.
#pragma once

#include <QString>
#include <QStringList>

#include <memory>

class Messenger;
class QQuickView;

class Application
{
public:
    struct Start {
        QQuickView &view;
        Messenger &messenger;
        QString dataFolder;
        QStringList arguments;
    };

    virtual ~Application() = default;

    // Tells whether the host's window is minimised, when the view lies in one: Qt knows this only of its own windows.
    virtual void setWindowMinimized(bool minimized) = 0;

    // The system's fonts have changed.
    virtual void reloadFonts() = 0;
};

struct ApplicationType {
    void (*prepare)(); // runs before the QGuiApplication is made
    std::unique_ptr<Application> (*start)(const Application::Start &); // returns null when no view can be shown
};
