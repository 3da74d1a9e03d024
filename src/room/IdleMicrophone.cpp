/*
 * Watches over a user who should be heard but isn't, with a single task. Each signal of the stage,
 * the connection or the devices leads to evaluate(), which weighs all conditions anew and starts
 * or ends watch(). The task only waits, asks and reports the wish to leave by exitWanted().
 */
#include "IdleMicrophone.h"

using namespace std::chrono_literals;

IdleMicrophone::IdleMicrophone(RoomNeeds &needs, RoomConnection &connection, Floor &floor)
    : m_needs(needs), m_connection(connection), m_floor(floor)
{
    connect(&floor, &Floor::changed, this, &IdleMicrophone::evaluate);
    connect(&connection, &RoomConnection::stateChanged, this, &IdleMicrophone::evaluate);
    connect(&connection, &RoomConnection::roomAudioOffChanged, this, &IdleMicrophone::evaluate);
    connect(&needs.devices, &MediaDevices::changed, this, &IdleMicrophone::evaluate);
}

void IdleMicrophone::setSuspended(bool suspended)
{
    m_isSuspended = suspended;
    evaluate();
}

void IdleMicrophone::evaluate()
{
    // A user who has paused his microphone knows that he isn't heard. One whose only microphone was pulled out doesn't.
    const bool isHeard = m_floor.isMicOpen() && !m_needs.devices.list(MediaDevice::AudioInput).isEmpty();
    // A watch that already runs is left alone, otherwise each further signal would start its 25
    // seconds again.
    if (m_isSuspended || isHeard || m_floor.broadcastMuted() || m_floor.awaitsPlace() || !m_floor.wantsToTalk() ||
        !m_connection.isConnected() || m_connection.roomAudioOff())
        m_watching.end();
    else if (!m_watching.isRunning())
        m_watching.run(watch());
}

Task<> IdleMicrophone::watch()
{
    for (;;) {
        co_await m_needs.clock.sleep(25s);
        // Without an answer the exit follows 60 seconds after the start: 25 of waiting and 35 for
        // the dialog.
        const auto inTime = co_await within(m_needs.clock, 35s, m_needs.dialogs.showAppDialog("IdleMicDialog"));
        if (!inTime) {
            Q_EMIT exitWanted(m_needs.text("error.mic_stuck_auto_exit"));
            co_return;
        }
        const std::optional<QVariant> &answer = *inTime;
        // An empty answer also differs from "retry", so it leads to the exit too.
        if (answer != "retry") {
            Q_EMIT exitWanted({});
            co_return;
        }
        m_floor.reopenMicrophone();
    }
}
