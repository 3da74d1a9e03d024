// What the library brings to the engine: made once per process, with the view's window.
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

    // Of the host's window, when the view lies in one: the toolkit sees that only of its own.
    virtual void setWindowMinimized(bool minimized) = 0;

    // The system's fonts have changed.
    virtual void reloadFonts() = 0;
};

struct ApplicationType {
    void (*prepare)();                                             // before there is a QGuiApplication
    std::unique_ptr<Application> (*start)(const Application::Start &); // null: no view can be shown
};
