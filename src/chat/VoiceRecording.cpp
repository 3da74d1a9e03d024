#include "VoiceRecording.h"

#include "base/FailureTexts.h"
#include "base/Times.h"

#include <QScopeGuard>

using namespace std::chrono_literals;

static constexpr Clock::Duration tooShort = 500ms; // a click, not a recording
static constexpr qsizetype mostBytes = 50 * 1024;

namespace {

// Keeps the room from hearing the user: pauses his microphone on the stage, also when it only opens meanwhile, and
// undoes no pause but its own. It must end before the room's session does, as each recording is made to.
class Aside
{
public:
    explicit Aside(Floor &floor)
        : m_floor(floor), m_watching(QObject::connect(&floor, &Floor::changed, &floor, [this] { pause(); }))
    {
        pause();
    }
    Q_DISABLE_COPY_MOVE(Aside)
    ~Aside()
    {
        QObject::disconnect(m_watching);
        if (m_hasPaused && m_floor.broadcastMuted())
            m_floor.togglePauseMic();
    }

private:
    void pause()
    {
        if (m_floor.broadcastMuted() || !m_floor.isMicOpen())
            return;
        m_hasPaused = true;
        m_floor.togglePauseMic();
    }

    Floor &m_floor;
    bool m_hasPaused = false;
    const QMetaObject::Connection m_watching;
};

Task<> endWith(Eventual<> released, std::optional<Aside> &aside)
{
    co_await released;
    aside.reset();
}

} // namespace

VoiceRecording::VoiceRecording(const ChatNeeds &needs, RoomController &room, Chat &chat, VoiceRecorder &recorder)
    : m_needs(needs), m_room(room), m_chat(chat), m_recorder(recorder)
{
    connect(&room, &RoomController::sessionChanged, this, [this] { m_flows.end(); });
    needs.openers.offer("voice_note", {.icon = "mic", .color = 0xFF9800, .text = "chat.more_option.voice"},
                        [this](const QVariantMap &) { m_room.session().flows().run(showDialog()); });
}

QString VoiceRecording::elapsed() const
{
    return formatMinutesSeconds(m_elapsed.count());
}

void VoiceRecording::setState(State state, Clock::Duration elapsed)
{
    m_state = state;
    m_elapsed = elapsed;
    Q_EMIT changed();
}

Task<> VoiceRecording::showDialog()
{
    if (!m_room.localUser()->hasRegisteredName()) {
        m_needs.refuse("chat.more_option.registered_only");
        co_return;
    }
    m_to = m_chat.conversations()->open();
    if (m_chat.voiceNotes().ensureMaySendTo(m_to))
        co_await m_needs.dialogs.showAppDialog("VoiceNoteDialog");
}

void VoiceRecording::startVoiceRecording()
{
    if (m_state == Idle && m_chat.voiceNotes().ensureMaySendTo(m_to))
        m_flows.restart(record());
}

void VoiceRecording::cancel()
{
    if (m_state == Sending)
        m_released.set(); // the button is gone, so it can't tell any more
    else
        m_flows.end();
}

Task<> VoiceRecording::record()
{
    const auto idle = qScopeGuard([this] { setState(Idle); });
    const PrivateConversation to = m_to; // he may open the dialog for another conversation before the note is sent
    m_released = {};
    setState(Preparing);
    std::optional<Aside> aside(std::in_place, *m_room.floor());
    bool isSent = false;
    try {
        std::shared_ptr<VoiceRecorder::Recording> recording = co_await m_recorder.record();
        const bool isLongEnough = co_await listen(*recording);
        Scope speaking;
        speaking.run(endWith(m_released, aside));
        if (isLongEnough)
            isSent = co_await send(std::move(recording), to);
    } catch (const FailureError &error) {
        m_needs.notices.showSnackBar(recordingErrorText(m_needs.texts, error.failure.kind));
    }
    // Until he lets go of the button, he may still be speaking: the time was over, or the microphone is gone.
    setState(Idle);
    co_await m_released;
    if (isSent)
        Q_EMIT sent();
}

// Waits until the user releases the button or the time is over. It measures the time by the clock, since on a busy
// machine its steps may come late.
Task<bool> VoiceRecording::listen(VoiceRecorder::Recording &recording)
{
    const Clock::Duration start = m_needs.clock.elapsed();
    setState(Recording);
    while (!m_released.isSet() && m_elapsed < longestVoiceNote) {
        co_await within(m_needs.clock, 100ms, letGo());
        if (!recording.isRunning())
            throw FailureError({.kind = Failure::Sound, .message = "the microphone is gone"});
        setState(Recording, std::min<Clock::Duration>(longestVoiceNote, m_needs.clock.elapsed() - start));
    }
    co_return m_elapsed > tooShort;
}

Task<> VoiceRecording::letGo()
{
    co_await m_released;
}

Task<bool> VoiceRecording::send(std::shared_ptr<VoiceRecorder::Recording> recording, PrivateConversation to)
{
    VoiceNote note{.durationMs = int(m_elapsed.count())};
    setState(Sending, m_elapsed);
    note.sound = co_await recording->finish(mostBytes);
    recording.reset(); // releases the microphone, too
    const bool isOut = co_await m_chat.voiceNotes().sendVoiceMessage(note, to);
    if (isOut)
        m_needs.tell("voice.sent_success", {}, 1s);
    co_return isOut;
}
