#include "SoundDevice.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include <QCoreApplication>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <thread>

#ifdef Q_OS_WIN
#include <qt_windows.h>

#include <combaseapi.h>
#endif

using namespace std::chrono_literals;

namespace {

// Shared by all devices. It is never deleted, as threads may still use it while the program ends.
struct System {
    std::mutex calls; // held while SDL opens or lists devices, which may never return
    std::atomic<int> open = 0; // number of open devices, including those that are being closed
    std::atomic<int> closing = 0;
    // When a device was last lost that the program hadn't closed.
    std::atomic<std::chrono::steady_clock::time_point> latestLoss = {};
    std::atomic<bool> isStarting = false;

    std::mutex lock; // held only for moments
    std::condition_variable changed;

    SoundDevices devices;
};
System &theSystem()
{
    static System &system = *new System;
    return system;
}

// Called on SDL's threads. Answering 0 drops the event, as nobody else reads SDL's events.
int notice(void *, SDL_Event *event)
{
    System &system = theSystem();
    if ((event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED) && !system.isStarting) {
        {
            const std::lock_guard lock(system.lock);
            system.changed.notify_all();
        }
        Q_EMIT system.devices.changed();
    }
    return 0;
}

// When one device is lost, the whole sound server may be gone. The other devices are then lost a moment later.
void waitForOtherLosses()
{
    const System &system = theSystem();
    std::this_thread::sleep_until(system.latestLoss.load() + 300ms);
    while (system.closing > 0 && std::chrono::steady_clock::now() < system.latestLoss.load() + 2s)
        std::this_thread::sleep_for(10ms);
}

// SDL doesn't notice that the sound server was restarted. It goes on with the old server's devices, whose numbers now
// belong to others: it would record what the loudspeaker plays. Only starting SDL anew helps, and that needs all
// devices to be closed.
void startAnew()
{
    static const bool isFirst = [] {
        SDL_SetMainReady();
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_APP_NAME, QCoreApplication::applicationName().toUtf8().constData());
        SDL_InitSubSystem(SDL_INIT_EVENTS);
        SDL_SetEventFilter(notice, nullptr);
        return true;
    }();
    Q_UNUSED(isFirst)
#ifdef Q_OS_WIN
    // Keeps SDL's system objects alive, which otherwise would be deleted with the thread that made them.
    static CO_MTA_USAGE_COOKIE cookie;
    static const HRESULT isShared = CoIncrementMTAUsage(&cookie);
    Q_UNUSED(isShared)
    CoInitializeEx(nullptr, COINIT_MULTITHREADED);
#endif
    waitForOtherLosses();
    if (theSystem().open > 0)
        return;
    theSystem().isStarting = true; // SDL now reports every device as if it were new
    if (SDL_WasInit(SDL_INIT_AUDIO))
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    theSystem().isStarting = false;
    // Keeps SDL on the same sound server. While that is away, SDL would otherwise take the sound cards for itself.
    if (const char *driver = SDL_GetCurrentAudioDriver())
        SDL_SetHint(SDL_HINT_AUDIODRIVER, driver);
}

QStringList list(SoundDevice::Kind kind)
{
    const bool isInput = kind == SoundDevice::Microphone;
    QStringList names;
    for (int place = 0; place < SDL_GetNumAudioDevices(isInput); ++place)
        names << QString::fromUtf8(SDL_GetAudioDeviceName(place, isInput));
    return names;
}

// On Linux a microphone is always opened by its name. Without a name, the sound server records what the loudspeaker plays
// when there is no microphone, and switches to that when the microphone is pulled out.
QString nameOfMicrophone(const QString &wanted)
{
    const QStringList present = list(SoundDevice::Microphone);
    if (present.isEmpty() || present.contains(wanted))
        return present.isEmpty() ? QString() : wanted;
    char *standard = nullptr;
    SDL_AudioSpec spec;
    SDL_GetDefaultAudioInfo(&standard, &spec, true);
    const QString name = QString::fromUtf8(standard);
    SDL_free(standard);
    return present.contains(name) ? name : present.first();
}

} // namespace

struct SoundDevice::Order {
    // Called on the devices' own threads. On Windows, once another device has become the default one, the sound no
    // longer comes in whole frames. The rest of a frame waits for the next call.
    static void speak(void *order, Uint8 *bytes, int size)
    {
        auto *self = static_cast<Order *>(order);
        self->flow();
        while (size > 0) {
            const int part = std::min(size, int(sizeof self->spoken) - self->done);
            std::memcpy(reinterpret_cast<Uint8 *>(self->spoken.data()) + self->done, bytes, size_t(part));
            bytes += part;
            size -= part;
            self->done = (self->done + part) % int(sizeof self->spoken);
            if (self->done == 0)
                self->sound->speak(self->spoken);
        }
    }
    static void hear(void *order, Uint8 *bytes, int size)
    {
        auto *self = static_cast<Order *>(order);
        self->flow();
        while (size > 0) {
            if (self->done == 0)
                self->heard = self->sound->hear();
            const int part = std::min(size, int(sizeof self->heard) - self->done);
            std::memcpy(bytes, reinterpret_cast<const Uint8 *>(self->heard.data()) + self->done, size_t(part));
            bytes += part;
            size -= part;
            self->done = (self->done + part) % int(sizeof self->heard);
        }
    }

    void flow()
    {
        if (!std::exchange(isFlowing, true))
            tell(&SoundDevice::flowing);
    }

    void tell(void (SoundDevice::*signal)())
    {
        const std::lock_guard lock(theSystem().lock);
        if (owner)
            QMetaObject::invokeMethod(
                owner, [owner = owner, signal] { Q_EMIT(owner->*signal)(); }, Qt::QueuedConnection);
    }

    bool isWanted()
    {
        const std::lock_guard lock(theSystem().lock);
        return owner;
    }

    SDL_AudioDeviceID open()
    {
        const std::lock_guard lock(theSystem().calls);
        if (!isWanted())
            return 0;
        startAnew();
        QString present = kind == Microphone                 ? nameOfMicrophone(name)
                          : list(Loudspeaker).contains(name) ? name
                                                             : QString();
        if (kind == Microphone && present.isEmpty())
            return 0;
#ifdef Q_OS_WIN
        // Without a name, the system's choice is opened, also when that changes: who plugs a headset in talks into it.
        if (present != name)
            present.clear();
#endif
        SDL_AudioSpec wanted{};
        wanted.freq = MediaSound::sampleRate;
        wanted.format = AUDIO_S16SYS;
        wanted.channels = kind == Microphone ? 1 : 2;
        // The loudspeaker gets twice as much, as a busy computer is late at times.
        wanted.samples = kind == Microphone ? MediaSound::samples : 2 * MediaSound::samples;
        wanted.callback = kind == Microphone ? speak : hear;
        wanted.userdata = this;
        const SDL_AudioDeviceID device = SDL_OpenAudioDevice(present.isEmpty() ? nullptr : present.toUtf8().constData(),
                                                             kind == Microphone, &wanted, nullptr, 0);
        theSystem().open += device != 0;
        return device;
    }

    const Kind kind;
    const QString name;
    const std::shared_ptr<MediaSound> sound;
    SoundDevice *owner; // null when the SoundDevice was deleted
    bool isFlowing = false;
    MediaSound::Spoken spoken = {}; // the present frame: of a microphone
    MediaSound::Heard heard = {}; // of a loudspeaker
    int done = 0; // the bytes of it that have passed
};

SoundDevice::SoundDevice(Kind kind, const QString &name, std::shared_ptr<MediaSound> sound)
    : m_order(new Order{kind, name, std::move(sound), this})
{
    std::thread(run, m_order).detach();
}

SoundDevice::~SoundDevice()
{
    const std::lock_guard lock(theSystem().lock);
    m_order->owner = nullptr;
    theSystem().changed.notify_all();
}

bool SoundDevice::is(const QString &name, const std::shared_ptr<MediaSound> &sound) const
{
    return m_order->name == name && m_order->sound == sound;
}

void SoundDevice::run(const std::shared_ptr<Order> &order)
{
    System &system = theSystem();
    const SDL_AudioDeviceID device = order->open();
    if (device) {
        SDL_PauseAudioDevice(device, false);
        const auto isOver = [&] { return !order->owner || SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_PLAYING; };
        std::unique_lock lock(system.lock);
        system.changed.wait(lock, isOver);
        ++system.closing;
        if (order->owner)
            system.latestLoss = std::chrono::steady_clock::now();
    }
    order->tell(&SoundDevice::ended);
    if (device) {
        SDL_CloseAudioDevice(device);
        --system.open;
        --system.closing;
    }
    SDL_TLSCleanup(); // frees what SDL keeps for each thread
}

SoundDevices &SoundDevices::ofTheSystem()
{
    return theSystem().devices;
}

SoundDevices::Names SoundDevices::look()
{
    const std::lock_guard lock(theSystem().calls);
    startAnew();
    const Names names{list(SoundDevice::Microphone), list(SoundDevice::Loudspeaker)};
    SDL_TLSCleanup();
    return names;
}
