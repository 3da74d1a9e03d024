// A machine's devices as a test wants them, and what the program did with them.
#pragma once

#include "platform/MediaDevices.h"
#include "platform/MediaRoom.h"

#include <QMap>
#include <QPointer>

class ScriptedMediaDevices : public MediaDevices
{
public:
    // A kind without an entry in `present` gives an empty list, as cameras do until a test plugs
    // one in.
    QList<MediaDevice> list(MediaDevice::Kind kind) override { return present[kind]; }
    Task<> look() override { co_return; }
    void selectInput(const QString &id) override { inputs << id; }
    void selectOutput(const QString &id) override { outputs << id; }
    void selectCamera(const QString &id) override { cameras << id; }
    void connectTo(MediaRoom *connected) override { room = connected; }

    // Replaces the whole list of this kind, so an empty one unplugs them all. The list is stored
    // before the signal, so that listeners who call list() already see the new devices.
    void plug(MediaDevice::Kind kind, const QList<MediaDevice> &devices)
    {
        present[kind] = devices;
        Q_EMIT changed();
    }

    QMap<MediaDevice::Kind, QList<MediaDevice>> present{
        {MediaDevice::AudioInput, {{"microphone", "Microphone"}}},
        {MediaDevice::AudioOutput, {{"loudspeaker", "Loudspeaker"}}},
    };
    // Ids are noted without a look at `present`, and repeated choices are listed again.
    QStringList inputs, outputs, cameras; // each that was selected
    // Becomes null by itself when the room is deleted.
    QPointer<MediaRoom> room;
};
