/*
 * Lists the cameras and runs one at a time, passing its pictures on as signals. run() stops the
 * old camera and begins start(), which finds the device by its id and creates either a Filming or
 * a Drawing; that object films for as long as it lives. The list for display and the list of
 * devices that can be started are cached apart, as getting the latter opens all cameras on
 * Windows. Both are dropped when the system reports a change.
 */
#include "CameraDevices.h"

#include <QCamera>
#include <QCameraDevice>
#include <QImage>
#include <QMediaCaptureSession>
#include <QPainter>
#include <QTime>
#include <QTimer>
#include <QVideoSink>

#include <algorithm>
#include <cstring>
#include <tuple>

#ifdef Q_OS_WIN
#include "base/Background.h"

#include <QLibrary>

#include <qt_windows.h>

#include <mfapi.h>
#include <mfidl.h>
#include <wrl/client.h>
#endif

using namespace std::chrono_literals;

#ifdef Q_OS_LINUX
// Qt's other backend crashes when GStreamer lacks a plug-in. The choice must be made before Qt looks for a backend.
static const bool isBackendChosen =
    qEnvironmentVariableIsSet("QT_MEDIA_BACKEND") || qputenv("QT_MEDIA_BACKEND", "ffmpeg");
#endif

// Returns the place of the format with the smallest distance, the first one among equals. An empty
// list gives 0, so the caller has to check that there is such a place.
qsizetype bestFormat(const QList<CameraFormat> &formats)
{
    const auto distance = [](const CameraFormat &format) {
        const int pixels = format.size.width() * format.size.height();
        // Tuples compare from left to right: at least 24 pictures a second matters most, then
        // closeness to 1280 x 720, then planes, then closeness to 30. So 640 x 480 at 30 (614,400
        // pixels away) wins over 1920 x 1080 at 30 (1,152,000 away), and also over 1280 x 720 at
        // 10.
        return std::tuple(format.rate < 24, std::abs(pixels - 1280 * 720), !format.isInPlanes,
                          std::abs(format.rate - 30));
    };
    return std::ranges::min_element(formats, {}, distance) - formats.begin();
}

static QCameraFormat formatFor(const QCameraDevice &camera)
{
    const QList<QCameraFormat> offered = camera.videoFormats();
    QList<CameraFormat> formats;
    for (const QCameraFormat &format : offered) {
        const auto pixels = format.pixelFormat();
        formats.append({format.resolution(), format.maxFrameRate(),
                        pixels == QVideoFrameFormat::Format_NV12 || pixels == QVideoFrameFormat::Format_YUV420P});
    }
    // When the camera offers no formats, value() gives a null format, and Filming leaves the
    // choice to Qt.
    return offered.value(bestFormat(formats));
}

// The common base lets m_running hold a real or a drawn camera; deleting the object is what stops
// it.
class CameraDevices::Running
{
public:
    Running() = default;
    Q_DISABLE_COPY_MOVE(Running)
    virtual ~Running() = default;
};

class CameraDevices::Filming : public Running
{
public:
    Filming(CameraDevices &devices, const QCameraDevice &device) : m_camera(device)
    {
        if (const QCameraFormat format = formatFor(device); !format.isNull())
            m_camera.setCameraFormat(format);
        m_session.setCamera(&m_camera);
        m_session.setVideoSink(&m_sink);
        connect(&m_sink, &QVideoSink::videoFrameChanged, &devices, [&devices](const QVideoFrame &picture) {
            if (picture.isValid())
                Q_EMIT devices.pictured(picture);
        });
        // Queued: a camera may fail while it is being started, before anybody can react to that.
        connect(
            &m_camera, &QCamera::errorOccurred, &devices, [&devices] { Q_EMIT devices.failed(); },
            Qt::QueuedConnection);
        // Started last, when the sink and both signals are connected, so that no early picture or
        // error is missed.
        m_camera.start();
    }

private:
    // Members are destroyed in reverse order, so the session goes before the camera and the sink
    // that it points to.
    QVideoSink m_sink;
    QCamera m_camera;
    QMediaCaptureSession m_session;
};

// A drawn person who nods, with the time, which shows how late the picture arrives elsewhere.
class CameraDevices::Drawing : public Running
{
public:
    Drawing(CameraDevices &devices, bool isBack) : m_devices(devices), m_isBack(isBack)
    {
        m_pace.callOnTimeout([this] { draw(); });
        // About 15 pictures a second.
        m_pace.start(66ms);
    }

private:
    void draw()
    {
        QImage image(640, 480, QImage::Format_RGBX8888);
        image.fill(m_isBack ? QColor(0x37474F) : QColor(0x80CBC4));
        QPainter painter(&image);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        // A full nod takes 2π / 0.15, about 42 steps, or 2.8 seconds at 66 ms each.
        const double nod = 12 * std::sin(++m_step * 0.15);
        painter.setBrush(QColor(0x5C6BC0));
        painter.drawEllipse(QPointF(320, 520), 190, 190);
        painter.setBrush(QColor(0xD7A98C));
        painter.drawEllipse(QPointF(320, 240 + nod), 85, 105);
        painter.setBrush(QColor(0x3E2723));
        // Qt counts angles in sixteenths of a degree, so this is the upper half of the ellipse:
        // the hair.
        painter.drawChord(QRectF(230, 125 + nod, 180, 150), 0, 180 * 16);
        painter.drawEllipse(QPointF(290, 240 + nod), 8, 8);
        painter.drawEllipse(QPointF(350, 240 + nod), 8, 8);
        painter.setPen(Qt::white);
        QFont font = painter.font();
        font.setPixelSize(36);
        painter.setFont(font);
        // Ten characters keep the tenths of a second: 12:34:56.789 is shown as 12:34:56.7.
        painter.drawText(QRect(0, 20, 640, 48), Qt::AlignCenter, QTime::currentTime().toString("HH:mm:ss.z").left(10));
        painter.end();

        QVideoFrame picture(QVideoFrameFormat(image.size(), QVideoFrameFormat::Format_RGBX8888));
        if (!picture.map(QVideoFrame::WriteOnly))
            return;
        // Copied row by row, as the rows of a video frame may be padded beyond the 640 x 4 bytes
        // of the image.
        for (int row = 0; row < image.height(); ++row)
            std::memcpy(picture.bits(0) + row * picture.bytesPerLine(0), image.constScanLine(row),
                        size_t(image.width()) * 4);
        picture.unmap();
        Q_EMIT m_devices.pictured(picture);
    }

    CameraDevices &m_devices;
    const bool m_isBack;
    int m_step = 0;
    QTimer m_pace;
};

#ifdef Q_OS_WIN

// The system allocates the text and the caller has to free it, hence the copy. Empty when the
// camera lacks this attribute.
static QString textOf(IMFActivate &camera, const GUID &name)
{
    wchar_t *text = nullptr;
    UINT32 length = 0;
    if (FAILED(camera.GetAllocatedString(name, &text, &length)))
        return {};
    const QString copy = QString::fromWCharArray(text, length);
    CoTaskMemFree(text);
    return copy;
}

// Qt opens every camera to list it: their lights go on, and it takes seconds. This gives the same list without.
static QList<MediaDevice> presentCameras()
{
    // Some editions of Windows lack these two libraries, and must start the program all the same.
    const auto makeAttributes =
        reinterpret_cast<decltype(&MFCreateAttributes)>(QLibrary::resolve("mfplat", "MFCreateAttributes"));
    const auto findSources =
        reinterpret_cast<decltype(&MFEnumDeviceSources)>(QLibrary::resolve("mf", "MFEnumDeviceSources"));
    Microsoft::WRL::ComPtr<IMFAttributes> wanted;
    // Either function is null when its library is missing; the list is then empty.
    if (!makeAttributes || !findSources || FAILED(makeAttributes(wanted.GetAddressOf(), 2)))
        return {};
    QList<MediaDevice> cameras;
    // Appends what matches the attributes in `wanted` at the time of the call. Each entry and the
    // array itself belong to the caller, so both are released here.
    const auto add = [&] {
        IMFActivate **found = nullptr;
        UINT32 count = 0;
        if (FAILED(findSources(wanted.Get(), &found, &count)))
            return;
        for (UINT32 place = 0; place < count; ++place) {
            // The symbolic link serves as the id. start() compares it with the ids that Qt gives,
            // so both have to be the same text.
            cameras.append({textOf(*found[place], MF_DEVSOURCE_ATTRIBUTE_SOURCE_TYPE_VIDCAP_SYMBOLIC_LINK),
                            textOf(*found[place], MF_DEVSOURCE_ATTRIBUTE_FRIENDLY_NAME)});
            found[place]->Release();
        }
        CoTaskMemFree(found);
    };
    wanted->SetGUID(MF_DEVSOURCE_ATTRIBUTE_SOURCE_TYPE, MF_DEVSOURCE_ATTRIBUTE_SOURCE_TYPE_VIDCAP_GUID);
    add();
    // Some tablets' cameras are only there.
    constexpr GUID sensors = {0x24e552d7, 0x6523, 0x47f7, {0xa6, 0x47, 0xd3, 0x46, 0x5b, 0xf1, 0xf5, 0xca}};
    // Added to the source type set above, this narrows the second search to that category.
    wanted->SetGUID(MF_DEVSOURCE_ATTRIBUTE_SOURCE_TYPE_VIDCAP_CATEGORY, sensors);
    add();
    return cameras;
}

// What is needed to start one. This opens them all.
static Task<QList<QCameraDevice>> openableCameras()
{
    const auto ask = [] {
        // COM has to be set up on each thread that uses it, and this one is new. The work runs
        // there because opening the cameras would block the caller for seconds.
        CoInitializeEx(nullptr, COINIT_MULTITHREADED);
        const QList<QCameraDevice> cameras = QMediaDevices::videoInputs();
        CoUninitialize();
        return cameras;
    };
    co_return co_await onOwnThread(ask);
}

#else

static QList<MediaDevice> presentCameras()
{
    QList<MediaDevice> cameras;
    for (const QCameraDevice &camera : QMediaDevices::videoInputs()) {
        const auto facing = camera.position() == QCameraDevice::FrontFace  ? MediaDevice::Front
                            : camera.position() == QCameraDevice::BackFace ? MediaDevice::Back
                                                                           : MediaDevice::Unknown;
        // The default camera goes to the front and the others keep their order: A, B (default), C
        // becomes B, A, C.
        cameras.insert(camera.isDefault() ? 0 : cameras.size(),
                       {QString::fromUtf8(camera.id()), camera.description(), facing});
    }
    return cameras;
}

static Task<QList<QCameraDevice>> openableCameras()
{
    co_return QMediaDevices::videoInputs();
}

#endif

CameraDevices::CameraDevices() : m_isDrawn(qEnvironmentVariableIntValue("TAVU_DRAWN_CAMERA") != 0)
{
    connect(&m_system, &QMediaDevices::videoInputsChanged, this, [this] {
        // Both caches are emptied before list() is called, or it would return the old cameras.
        m_list.reset();
        m_openable.clear();
        const QList<MediaDevice> present = list();
        const bool isThere =
            std::ranges::any_of(present, [this](const MediaDevice &camera) { return camera.id == m_id; });
        // Only the loss of the camera in use counts as a failure. A drawn camera is lost too when
        // a real one is plugged in, as list() then no longer names it.
        if ((m_running || m_starting.isRunning()) && !isThere) {
            stop();
            Q_EMIT failed();
        }
        Q_EMIT changed();
    });
}

// Defined here, where Running is a complete type, as deleting m_running needs its destructor.
CameraDevices::~CameraDevices() = default;

QList<MediaDevice> CameraDevices::list()
{
    if (!m_list)
        m_list = presentCameras();
    // The drawn cameras aren't stored in m_list, which holds only what the system has.
    if (m_list->isEmpty() && m_isDrawn)
        return {{"drawn-front", "Drawn camera, front", MediaDevice::Front},
                {"drawn-back", "Drawn camera, back", MediaDevice::Back}};
    return *m_list;
}

void CameraDevices::run(const QString &id)
{
    // Asking again for the same camera doesn't interrupt it. After an error while filming
    // m_running is still set, so stop() has to come before another try with the same id.
    if ((m_running || m_starting.isRunning()) && id == m_id)
        return;
    stop(); // first, as some computers can run only one camera at a time
    m_id = id;
    m_starting.run(start(id));
}

// The id is taken by value, as the coroutine may go on after the caller's string is gone.
Task<> CameraDevices::start(QString id)
{
    const auto find = [&] {
        return std::ranges::find_if(m_openable,
                                    [&](const QCameraDevice &one) { return QString::fromUtf8(one.id()) == id; });
    };
    // The slow listing is skipped when the device is known from an earlier start.
    if (find() == m_openable.end())
        m_openable = co_await openableCameras();
    // Searched again, as the list may have been replaced and the old iterators with it.
    const auto camera = find();
    if (camera != m_openable.end())
        m_running = std::make_unique<Filming>(*this, *camera);
    else if (m_openable.isEmpty() && m_isDrawn && id.startsWith("drawn-"))
        m_running = std::make_unique<Drawing>(*this, id == "drawn-back");
    else
        QMetaObject::invokeMethod(this, &CameraDevices::failed, Qt::QueuedConnection);
}

void CameraDevices::stop()
{
    // A start that still waits for the devices is ended first, or it could set m_running after the
    // stop.
    m_starting.end();
    m_running.reset();
}
