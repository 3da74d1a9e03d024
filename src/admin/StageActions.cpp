/*
 * Changes who speaks on the stage and who waits in the queue, and gives speakers more time. A
 * stage change first goes to the service through change(), which also brings the floor up to date
 * whether it succeeded or not. Only when it is done are the floor commands sent, followed by a
 * notice if somebody was given the microphone. Speaking time takes another path: a message goes
 * out and the same time is applied in this program, without waiting for an answer.
 */
#include "StageActions.h"

#include "admin/Outcome.h"
#include "services/RefusalText.h"

#include <QPointer>

void StageActions::transferMic(const ModerationTarget &target)
{
    if (m_session.localUser().hasStaffAccess())
        m_flows.run(handOver(target));
}

void StageActions::grantMic(const ModerationTarget &target)
{
    const Floor &floor = m_session.floor();
    // Does nothing for somebody who already speaks or when the stage is full: with two speakers
    // and maxTalkers() at 2, no request is made.
    if (!floor.speakers().contains(target.identity) && floor.speakers().size() < floor.maxTalkers())
        m_flows.run(share(target));
}

void StageActions::revokeSpeaker(const ModerationTarget &target)
{
    if (m_session.floor().speakers().contains(target.identity))
        m_flows.run(take("revoke_speaker", "REVOKE_MIC", target.identity));
}

void StageActions::removeFromMicQueue(const ModerationTarget &target)
{
    if (m_session.localUser().hasStaffAccess() && m_session.floor().micQueue().contains(target.identity))
        m_flows.run(take("remove_from_queue", "REMOVE_FROM_QUEUE", target.identity));
}

// An empty stage has nobody to share with. With maxTalkers() at 3, one or two speakers give true,
// none or three give false.
bool StageActions::hasSharedPlace(const Floor &floor)
{
    return !floor.speakers().isEmpty() && floor.speakers().size() < floor.maxTalkers();
}

Task<> StageActions::handOver(ModerationTarget target)
{
    // Copied before change(), which updates the floor, after which the former speakers may no
    // longer be listed.
    const QStringList before = m_session.floor().speakers();
    const bool isDone = co_await change("transfer_mic", target.identity);
    if (!isDone)
        co_return;
    for (const QString &speaker : before) {
        // The target may have been speaking already and must not be told to stop.
        if (speaker != target.identity)
            m_session.commands().sendFloorControl("REVOKE_MIC", speaker);
    }
    m_session.commands().sendFloorControl("GRANT_MIC", target.identity);
    announce("error.mic_transferred", target);
}

Task<> StageActions::share(ModerationTarget target)
{
    const bool isDone = co_await change("grant_speaker", target.identity);
    if (!isDone)
        co_return;
    m_session.commands().sendFloorControl("GRANT_MIC", target.identity);
    announce("error.shared_talk_granted", target);
}

Task<> StageActions::take(QString action, QString command, QString identity)
{
    const bool isDone = co_await change(action, identity);
    if (isDone)
        m_session.commands().sendFloorControl(command, identity);
}

// Handing over and sharing both fall to the last case: they count as done when the person is among
// the speakers.
static bool isAsWanted(const FloorState &stage, const QString &action, const QString &identity)
{
    const bool speaks = stage.speakers.contains(identity);
    return action == "remove_from_queue" ? !stage.queue.contains(identity)
           : action == "revoke_speaker"  ? !speaks
                                         : speaks;
}

static Task<ChangeResult> changeStage(Clock &clock, FloorCalls calls, QString action, QString identity)
{
    const AddressPairs who{{"identity", identity}};
    Change change;
    // Capturing by reference works because `who` and the parameters live in this coroutine's frame
    // until makeChange() has finished.
    change.send = [&]() -> Task<ApiReply> {
        ApiReply reply = co_await calls.ask(action, who, ServiceApi::defaultLimit);
        if (!reply.failure) // it tells the stage, and not always that it has succeeded
            reply.json.insert("success", true);
        co_return reply;
    };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const AddressPairs nobody;
        const ApiReply reply = co_await calls.ask("status", nobody, ServiceApi::defaultLimit);
        const auto stage = FloorCalls::stateIn(reply);
        // A status that can't be read gives no answer, so it isn't mistaken for a stage that
        // differs from what was wanted.
        co_return stage ? std::optional(isAsWanted(*stage, action, identity)) : std::nullopt;
    };
    co_return co_await makeChange(clock, change);
}

// Returns whether the stage is as wanted.
Task<bool> StageActions::change(QString action, QString identity)
{
    const auto send = [&clock = m_ui.clock, calls = m_session.floor().calls(), action, identity] {
        return changeStage(clock, calls, action, identity);
    };
    // The change can outlast the room, so the session is held by a pointer that becomes null with
    // it. A failure is told in any case, a success only when the session is gone.
    const auto tell = [ui = Ui(m_ui), room = QPointer(&m_session)](const ChangeResult &result) {
        if (!result.isDone())
            Outcome::failed(refusalText(ui.texts, result, ui.text("admin.stage_unchanged"))).tell(ui);
        else if (!room)
            ui.tellDone();
    };
    const ChangeResult result = co_await m_ui.changes.run<ChangeResult>(m_calls.matter("stage"), send, tell);
    // The reply may already contain the stage; if it doesn't, as after a lost connection, the
    // floor is asked for anew.
    if (const auto stage = FloorCalls::stateIn(result.reply))
        m_session.floor().applyFloorState(*stage);
    else
        m_session.floor().refreshFloorState();
    co_return result.isDone();
}

void StageActions::announce(const QString &key, const ModerationTarget &target)
{
    const QVariantMap values{{"admin", m_session.localUser().displayName()}, {"user", target.name}};
    m_session.staffNotices().broadcastSystemNotification(
        {.key = key, .target = target.identity, .values = values, .type = "system", .prefix = "🎤 "});
}

bool StageActions::mayGiveTime() const
{
    return m_session.connection().isConnected() && m_session.localUser().hasStaffAccess();
}

void StageActions::renewSpeakerTime(const ModerationTarget &target)
{
    // Without a positive limit for this speaker there is no time to renew.
    const int seconds = m_session.speakingTime().talkTimeLimitFor(target.identity);
    if (seconds <= 0 || !mayGiveTime())
        return;
    const QString &admin = m_session.localUser().displayName();
    m_session.messages().send({{"type", "renew_speaker_time"},
                               {"target", target.identity},
                               {"targetName", target.name},
                               {"newTime", seconds},
                               {"fromName", admin},
                               {"ts", m_ui.clock.msSinceEpoch()}});
    // Must match the message: the same seconds and the same name are applied here as were sent
    // out.
    m_session.speakingTime().renewSpeakerTime(target.identity, seconds, admin);
}

// Unlike a renewal, which starts from the speaker's limit, the amount comes from the caller and is
// passed on unchanged.
void StageActions::extendSpeakerTime(const ModerationTarget &target, int seconds)
{
    if (!mayGiveTime())
        return;
    const QString &admin = m_session.localUser().displayName();
    m_session.messages().send({{"type", "extend_speaker_time"},
                               {"target", target.identity},
                               {"targetName", target.name},
                               {"additionalTime", seconds},
                               {"fromName", admin},
                               {"ts", m_ui.clock.msSinceEpoch()}});
    m_session.speakingTime().extendSpeakerTime(target.identity, seconds, admin);
}
