#include "ViewController.h"

#include <QDir>
#include <QGuiApplication>
#include <QQmlEngine>

namespace {

// Starts Qt, which is never stopped: other libraries keep references to it even when there is no view any more. It gets
// none of the program's arguments, as it would take some for its own.
void startToolkit(const ApplicationType &type, const char *dataFolder)
{
    if (QCoreApplication::instance())
        return;
    if (type.prepare)
        type.prepare();
    static std::string program = QDir(QString::fromUtf8(dataFolder)).filePath("../tavu_app").toStdString();
    static char *arguments[] = {program.data(), nullptr};
    static int count = 1;
    new QGuiApplication(count, arguments);
}

// In a minimised host window, the view would get a size of 0. It keeps its old size instead, so that lists keep their
// place.
class View : public QQuickView
{
public:
    using QQuickView::QQuickView;

protected:
    void resizeEvent(QResizeEvent *event) override
    {
        if (!event->size().isEmpty())
            QQuickView::resizeEvent(event);
    }
};

ViewController *controller(TavuView *view)
{
    return reinterpret_cast<ViewController *>(view);
}

const ApplicationType *applicationType = nullptr;

} // namespace

ViewController::ViewController(const ApplicationType &type, const TavuProject &project, void *parent, QSize size,
                               const QString &name)
    : m_embedded(parent)
{
    startToolkit(type, project.dataFolder);
    m_view = std::make_unique<View>();
    // Not a QWindow as its parent: from the last item, Tab would give the keyboard to that, where it reaches nobody.
    if (m_embedded)
        m_view->setProperty("_q_embedded_native_parent_handle", QVariant::fromValue(WId(parent)));
    m_view->setTitle(name);
    m_view->setResizeMode(QQuickView::SizeRootObjectToView);
    m_view->resize(m_embedded ? size / m_view->devicePixelRatio() : size);
    connect(m_view.get(), &QQuickWindow::frameSwapped, this, &ViewController::frameDrawn, Qt::QueuedConnection);

    QStringList arguments;
    for (int i = 0; i < project.argumentCount; ++i)
        arguments << QString::fromUtf8(project.arguments[i]);
    m_application = type.start({*m_view, m_messenger, QString::fromUtf8(project.dataFolder), arguments});
    if (m_application && m_embedded)
        m_view->show(); // the host's window around it is still hidden
}

void *ViewController::nativeWindow() const
{
    return m_embedded ? reinterpret_cast<void *>(m_view->winId()) : static_cast<void *>(m_view.get());
}

void ViewController::redraw()
{
    if (m_view->isExposed()) {
        m_view->update();
        return;
    }
    // Qt draws no frames for a hidden window, but the host waits for one before it shows the window.
    const auto drawHidden = [this] {
        if (!m_embedded && QGuiApplication::platformName() == "xcb") {
            showAsPixel();
            return;
        }
        if (m_embedded)
            m_view->grabWindow();
        frameDrawn(); // a window of its own needs none: Wayland shows it only with its first frame
    };
    QMetaObject::invokeMethod(this, drawHidden, Qt::QueuedConnection);
}

// An X11 server shows a window at once, but its first frame takes a while, and drawing without a window takes even
// longer. So until it is drawn, the window is shown as a single pixel without a border.
void ViewController::showAsPixel()
{
    m_isPixel = true;
    m_view->setFlag(Qt::BypassWindowManagerHint);
    m_view->setMask(QRect(0, 0, 1, 1));
    m_view->show();
}

void ViewController::onNextFrame(std::function<void()> action)
{
    m_frameActions.push_back(std::move(action));
}

void ViewController::frameDrawn()
{
    if (std::exchange(m_isPixel, false)) {
        m_view->hide();
        m_view->setMask({});
        m_view->setFlag(Qt::BypassWindowManagerHint, false);
    }
    for (const auto &action : std::exchange(m_frameActions, {}))
        action();
}

void ViewController::onWindowMessage(uint32_t message, uintptr_t wParam)
{
    constexpr uint32_t sized = 0x0005; // WM_SIZE
    constexpr uintptr_t minimized = 1; // SIZE_MINIMIZED
    if (message == sized)
        m_application->setWindowMinimized(wParam == minimized);
}

const TavuHostTable *ViewController::hostTable(uint32_t version, const ApplicationType &type)
{
    if (version != TAVU_HOST_VERSION)
        return nullptr;
    applicationType = &type;

    static const TavuHostTable table = {
        .version = TAVU_HOST_VERSION,
        .createView = [](const TavuProject *project, void *parent, int width, int height,
                         const char *name) -> TavuView * {
            auto view = std::make_unique<ViewController>(*applicationType, *project, parent, QSize(width, height),
                                                         QString::fromUtf8(name));
            return view->hasView() ? reinterpret_cast<TavuView *>(view.release()) : nullptr;
        },
        .destroyView = [](TavuView *view) { delete controller(view); },
        .nativeWindow = [](TavuView *view) { return controller(view)->nativeWindow(); },
        .redraw = [](TavuView *view) { controller(view)->redraw(); },
        .onNextFrame = [](TavuView *view, void (*callback)(void *),
                          void *context) { controller(view)->onNextFrame([=] { callback(context); }); },
        .windowMessage =
            [](TavuView *view, void *, uint32_t message, uintptr_t wParam, intptr_t, intptr_t *) {
                controller(view)->onWindowMessage(message, wParam);
                return false; // the host handles all of them, too
            },
        .reloadFonts = [](TavuView *view) { controller(view)->reloadFonts(); },
        .serveChannel = [](TavuView *view, const char *channel, TavuHandler handler,
                           void *context) { controller(view)->messenger().serveFromHost(channel, handler, context); },
        .callMethod =
            [](TavuView *view, const char *channel, const uint8_t *call, size_t size, TavuReply reply, void *context) {
                controller(view)->messenger().callFromHost(channel, call, size, reply, context);
            },
    };
    return &table;
}
