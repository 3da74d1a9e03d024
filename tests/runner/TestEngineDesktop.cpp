#include "TestEngine.h"

#include <QDBusConnection>
#include <QGuiApplication>
#include <QWindow>

#include <sstream>
#include <xcb/xcb.h>

namespace testengine {
namespace {

QWindow *mainWindow = nullptr;

// Writes down what the launcher is told.
class Launcher : public QObject
{
    Q_OBJECT

public:
    Launcher()
    {
        QDBusConnection::sessionBus().connect({}, {}, QStringLiteral("com.canonical.Unity.LauncherEntry"),
                                              QStringLiteral("Update"), this, SLOT(update(QString, QVariantMap)));
    }

private Q_SLOTS:
    void update(const QString &, const QVariantMap &entry)
    {
        std::string line = "launcher: " + entry[QStringLiteral("count")].toString().toStdString();
        if (entry[QStringLiteral("count-visible")].toBool())
            line += ", shown";
        if (entry[QStringLiteral("urgent")].toBool())
            line += ", urgent";
        record(line);
    }
};

std::string propertyText(const std::string &name, const std::string &type)
{
    auto connection = qApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
    auto atom = [&](const std::string &text) {
        auto cookie = xcb_intern_atom(connection, false, uint16_t(text.size()), text.c_str());
        auto found = xcb_intern_atom_reply(connection, cookie, nullptr);
        return std::unique_ptr<xcb_intern_atom_reply_t, decltype(&free)>(found, free)->atom;
    };
    auto cookie =
        xcb_get_property(connection, false, xcb_window_t(mainWindow->winId()), atom(name), atom(type), 0, 1024);
    auto reply = xcb_get_property_reply(connection, cookie, nullptr);
    std::string text(static_cast<const char *>(xcb_get_property_value(reply)),
                     size_t(xcb_get_property_value_length(reply)));
    free(reply);
    return text;
}

} // namespace

void *makeWindow(void *, int width, int height, const char *name)
{
    static char program[] = "tavu_app";
    static char *arguments[] = {program, nullptr};
    static int count = 1;
    new QGuiApplication(count, arguments);
    mainWindow = new QWindow;
    mainWindow->resize(width, height);
    mainWindow->setTitle(QString::fromUtf8(name));
    return mainWindow;
}

void destroyWindow(void *)
{
    delete mainWindow;
}

void runOnUserThread(std::function<void()> action)
{
    QMetaObject::invokeMethod(qApp, std::move(action), Qt::QueuedConnection);
}

void runPlatformCommand(const std::string &command)
{
    if (command == "window") {
        std::ostringstream text;
        text << (mainWindow->isVisible() ? "shown " : "hidden ") << mainWindow->width() << 'x' << mainWindow->height()
             << ' ' << mainWindow->title().toStdString();
        record(text.str());
    } else if (command == "close") {
        mainWindow->close();
    } else if (command == "log out") {
        QCoreApplication::quit();
    } else if (command == "end") {
        delete std::exchange(mainWindow, nullptr);
    } else if (command == "listen") {
        new Launcher;
        record("listening");
    } else if (command.starts_with("property ")) {
        std::istringstream words(command);
        std::string verb, name, type;
        words >> verb >> name >> type;
        record(propertyText(name, type));
    }
}

bool takeWindowMessage(uint32_t, intptr_t)
{
    return false;
}

} // namespace testengine

#include "TestEngineDesktop.moc"
