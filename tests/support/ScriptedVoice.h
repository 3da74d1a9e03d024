// A microphone and a loudspeaker for voice notes, as a test wants them.
#pragma once

#include "base/Failure.h"
#include "platform/AudioPlayer.h"
#include "platform/VoiceRecorder.h"

// Sound files in MPEG-4 begin like this.
inline const QByteArray someSound = QByteArray::fromHex("0000001c") + "ftypM4A " + QByteArray(600, 'x');

// Gives recordings whose course is set by the recorder's fields. They refer back to it, so changes
// reach recordings that have already begun.
class ScriptedVoiceRecorder : public VoiceRecorder
{
public:
    Task<std::shared_ptr<Recording>> record() override
    {
        // Counts attempts, including those that are refused or stay silent.
        ++begun;
        // Comes before the silence, so with both set the attempt fails and doesn't hang.
        failWhen(refusal);
        const Eventual<> never;
        if (isSilent)
            co_await never;
        co_return std::make_shared<Scripted>(*this);
    }

    std::optional<Failure::Kind> refusal; // recordings can't begin
    std::optional<Failure::Kind> trouble; // recordings give no file
    bool isPluggedIn = true;
    bool isSilent = false; // the microphone gives no sound, so no recording ever begins
    QByteArray sound = someSound;
    int begun = 0;
    // Recordings that exist now: up when one is made, down when its last owner lets go. A test can
    // tell from 0 that none was left behind.
    int open = 0;

private:
    struct Scripted : Recording {
        explicit Scripted(ScriptedVoiceRecorder &recorder) : recorder(recorder) { ++recorder.open; }
        ~Scripted() override { --recorder.open; }
        bool isRunning() const override { return recorder.isPluggedIn; }
        // Ignores the size it is given and hands out the whole sound. `trouble` is read here, so
        // it can be set after the recording began.
        Task<QByteArray> finish(qsizetype) override
        {
            failWhen(recorder.trouble);
            co_return recorder.sound;
        }
        // A reference, so the recorder must outlive its recordings, whose destructor still writes
        // to it.
        ScriptedVoiceRecorder &recorder;
    };

    static void failWhen(std::optional<Failure::Kind> kind)
    {
        if (kind)
            throw FailureError({.kind = *kind, .message = "scripted"});
    }
};

// Time doesn't pass by itself here: the place moves only through seek() and set().
class ScriptedAudioPlayer : public AudioPlayer
{
public:
    void play() override { set(true, place); }
    void pause() override { set(false, place); }
    void seek(qint64 ms) override { set(playing, ms); }
    bool isPlaying() const override { return playing; }
    qint64 position() const override { return place; }
    qint64 duration() const override { return length; }

    // Both values are stored before the signal, so listeners never see half a change. It is sent
    // even if nothing differs. After set(true, 0), seek(1500) keeps it playing, at 1500, and no
    // limit by `length` applies.
    void set(bool isPlaying, qint64 position)
    {
        playing = isPlaying;
        place = position;
        Q_EMIT changed();
    }

    QByteArray file;
    bool playing = false;
    qint64 place = 0, length = 0;
};

// The factory's function points to this object, which must stay in place as long as it is used.
struct ScriptedAudioPlayers {
    AudioPlayers factory()
    {
        return [this](const QByteArray &file) { return make(file); };
    }

    std::optional<Failure::Kind> refusal;
    QList<QPointer<ScriptedAudioPlayer>> made;

private:
    // Takes the bytes by value, because a coroutine may outlive what a reference parameter refers
    // to.
    Task<std::unique_ptr<AudioPlayer>> make(QByteArray file)
    {
        if (refusal)
            throw FailureError({.kind = *refusal, .message = "scripted"});
        auto player = std::make_unique<ScriptedAudioPlayer>();
        player->file = file;
        // Noted before ownership passes to the caller. The list doesn't own the player, and its
        // entry turns null once that is deleted.
        made << player.get();
        co_return player;
    }
};
