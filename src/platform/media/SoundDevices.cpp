/*
 * Keeps SDL's audio system up and runs at most one microphone and one loudspeaker. Requests are
 * posted to m_there, so devices are opened and closed one after another on m_thread, and failures
 * are signalled from there. SDL reports added and removed devices through notice(), which passes
 * them on as changed().
 */
#include "SoundDevices.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include <QCoreApplication>

SoundDevices::SoundDevices() : m_there(new QObject)
{
    SDL_SetMainReady();
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, QCoreApplication::applicationName().toUtf8().constData());
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    SDL_AddEventWatch(notice, this);
    m_there->moveToThread(&m_thread);
    m_thread.start();
}

SoundDevices::~SoundDevices()
{
    SDL_DelEventWatch(notice, this);
    // Posted before deleteLater(), as calls still waiting for m_there are dropped when it is
    // deleted.
    speakWith({}, nullptr);
    listenWith({}, nullptr);
    m_there->deleteLater();
    m_thread.quit();
    m_thread.wait();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

int SoundDevices::notice(void *devices, SDL_Event *event)
{
    if (event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED)
        Q_EMIT static_cast<SoundDevices *>(devices)->changed();
    return 0;
}

QStringList SoundDevices::list(bool isInput)
{
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT); // nobody takes them
    QStringList names;
    // SDL answers -1 when it can't tell the number; the list stays empty then.
    for (int place = 0; place < SDL_GetNumAudioDevices(isInput); ++place)
        names << QString::fromUtf8(SDL_GetAudioDeviceName(place, isInput));
    return names;
}

void SoundDevices::speakWith(const QString &microphone, std::shared_ptr<MediaSound> sound)
{
    QMetaObject::invokeMethod(m_there, [this, microphone, sound] {
        if (!run(m_microphone, true, microphone, sound))
            Q_EMIT microphoneFailed();
    });
}

void SoundDevices::listenWith(const QString &loudspeaker, std::shared_ptr<MediaSound> sound)
{
    QMetaObject::invokeMethod(m_there, [this, loudspeaker, sound] {
        if (!run(m_loudspeaker, false, loudspeaker, sound))
            Q_EMIT loudspeakerFailed();
    });
}

// True also when there was nothing to run, so false means that a device was wanted and doesn't
// run. One that has stopped is opened again, even with the same name and sound.
bool SoundDevices::run(std::unique_ptr<SoundDevice> &running, bool isInput, const QString &name,
                       const std::shared_ptr<MediaSound> &sound)
{
    if (running && running->isRunning() && running->is(name, sound))
        return true;
    running.reset();
    if (!sound)
        return true;
    running = std::make_unique<SoundDevice>(isInput, name, sound);
    return running->isRunning();
}
