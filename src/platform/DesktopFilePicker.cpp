#include "DesktopFilePicker.h"

#include "base/Failure.h"

#include <QGuiApplication>
#include <QWindow>

#ifdef Q_OS_WIN

#include "base/Background.h"

#define WIN32_LEAN_AND_MEAN
#include <windows.h>

#include <commdlg.h>
#include <objbase.h>

namespace {

// The native window that holds our view.
HWND mainWindow()
{
    const QWindow *window = QGuiApplication::focusWindow();
    return window ? GetAncestor(HWND(window->winId()), GA_ROOT) : nullptr;
}

QString ask(HWND owner, const FileWish &wish)
{
    const QString patterns = "*." + wish.endings.join(";*.");
    const std::wstring filter = (patterns + QChar(0) + patterns + QChar(0)).toStdWString();
    const std::wstring title = wish.title.toStdWString();
    std::wstring path(32'768, L'\0');
    OPENFILENAMEW dialog{};
    dialog.lStructSize = sizeof dialog;
    dialog.hwndOwner = owner;
    dialog.lpstrFilter = filter.c_str();
    dialog.lpstrFile = path.data();
    dialog.nMaxFile = DWORD(path.size());
    dialog.lpstrTitle = title.c_str();
    dialog.Flags = OFN_EXPLORER | OFN_FILEMUSTEXIST | OFN_HIDEREADONLY | OFN_NOCHANGEDIR;
    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED); // the folders' icons and menus want it
    const bool isChosen = GetOpenFileNameW(&dialog);
    CoUninitialize();
    return isChosen ? QString::fromWCharArray(path.c_str()).replace(u'\\', u'/') : QString();
}

} // namespace

// Runs on another thread, as it returns only when the user has chosen. While the dialog is open our window takes no
// input. When the flow ends before that, the dialog stays open, and what the user chooses there is ignored.
Task<QString> DesktopFilePicker::pickFile(FileWish wish)
{
    const auto work = [owner = mainWindow(), wish] { return ask(owner, wish); };
    co_return co_await inBackground(*QThreadPool::globalInstance(), work);
}

#else

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDBusPendingCallWatcher>
#include <QUrl>
#include <QUuid>

namespace {

// The desktop's portal shows the dialog. It takes kinds of files with their patterns, and answers by a signal.
const QString portal = "org.freedesktop.portal.Desktop";
const QString portalRequest = "org.freedesktop.portal.Request";

struct Pattern {
    uint kind = 0; // 0: the pattern has wildcards
    QString text;
};

struct Filter {
    QString name;
    QList<Pattern> patterns;
};

QDBusArgument &operator<<(QDBusArgument &to, const Pattern &pattern)
{
    to.beginStructure();
    to << pattern.kind << pattern.text;
    to.endStructure();
    return to;
}

const QDBusArgument &operator>>(const QDBusArgument &from, Pattern &pattern)
{
    from.beginStructure();
    from >> pattern.kind >> pattern.text;
    from.endStructure();
    return from;
}

QDBusArgument &operator<<(QDBusArgument &to, const Filter &filter)
{
    to.beginStructure();
    to << filter.name << filter.patterns;
    to.endStructure();
    return to;
}

const QDBusArgument &operator>>(const QDBusArgument &from, Filter &filter)
{
    from.beginStructure();
    from >> filter.name >> filter.patterns;
    from.endStructure();
    return from;
}

QVariant filters(const QStringList &endings)
{
    qDBusRegisterMetaType<Pattern>();
    qDBusRegisterMetaType<QList<Pattern>>();
    qDBusRegisterMetaType<Filter>();
    qDBusRegisterMetaType<QList<Filter>>();
    Filter filter;
    QStringList names;
    for (const QString &ending : endings) {
        names << "*." + ending;
        filter.patterns << Pattern{0, "*." + ending} << Pattern{0, "*." + ending.toUpper()};
    }
    filter.name = names.join(u' ');
    return QVariant::fromValue(QList<Filter>{filter});
}

// The name of our window, so that the dialog stands above it. Only X11 windows have a name that other programs know.
QString parentWindow()
{
    const QWindow *window = QGuiApplication::focusWindow();
    return window && QGuiApplication::platformName() == "xcb" ? "x11:" + QString::number(window->winId(), 16)
                                                              : QString();
}

// One dialog, open as long as this object exists.
class PortalDialog : public QObject
{
    Q_OBJECT

public:
    explicit PortalDialog(const FileWish &wish)
    {
        const QString token = "tavu" + QUuid::createUuid().toString(QUuid::Id128);
        const QString self = m_bus.baseService().mid(1).replace(u'.', u'_');
        m_path = "/org/freedesktop/portal/desktop/request/" + self + u'/' + token;
        m_bus.connect(portal, m_path, portalRequest, "Response", this, SLOT(end(uint, QVariantMap)));
        auto call = QDBusMessage::createMethodCall(portal, "/org/freedesktop/portal/desktop",
                                                   "org.freedesktop.portal.FileChooser", "OpenFile");
        call << parentWindow() << wish.title
             << QVariantMap{{"handle_token", token}, {"modal", true}, {"filters", filters(wish.endings)}};
        auto *started = new QDBusPendingCallWatcher(m_bus.asyncCall(call), this);
        const auto onStart = [this, started] {
            if (started->isError())
                chosen.fail(std::make_exception_ptr(
                    FailureError({.kind = Failure::Other, .message = "no file dialog: " + started->error().name()})));
        };
        // Queued: this object is deleted when the flow ends, which must not happen while it sends the signal.
        connect(started, &QDBusPendingCallWatcher::finished, this, onStart, Qt::QueuedConnection);
    }
    ~PortalDialog() override
    {
        if (m_isOpen)
            m_bus.send(QDBusMessage::createMethodCall(portal, m_path, portalRequest, "Close"));
    }

    const Eventual<QString> chosen;

private Q_SLOTS:
    void end(uint answer, const QVariantMap &results)
    {
        m_isOpen = false;
        const bool isChosen = answer == 0;
        chosen.set(isChosen ? QUrl(results["uris"].toStringList().value(0)).toLocalFile() : QString());
    }

private:
    QDBusConnection m_bus = QDBusConnection::sessionBus();
    QString m_path;
    bool m_isOpen = true;
};

} // namespace

Task<QString> DesktopFilePicker::pickFile(FileWish wish)
{
    PortalDialog dialog(wish);
    co_return co_await dialog.chosen;
}

#include "DesktopFilePicker.moc"

#endif
