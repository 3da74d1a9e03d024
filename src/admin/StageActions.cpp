#include "StageActions.h"

#include "admin/Outcome.h"

void StageActions::transferMic(const ModerationTarget &target)
{
    if (m_session.localUser().hasStaffAccess())
        m_flows.run(handOver(target));
}

void StageActions::grantMic(const ModerationTarget &target)
{
    const Floor &floor = m_session.floor();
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

bool StageActions::hasSharedPlace(const Floor &floor)
{
    return !floor.speakers().isEmpty() && floor.speakers().size() < floor.maxTalkers();
}

Task<> StageActions::handOver(ModerationTarget target)
{
    const QStringList before = m_session.floor().speakers();
    const bool isDone = co_await change("transfer_mic", target.identity);
    if (!isDone)
        co_return;
    for (const QString &speaker : before) {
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

// Returns whether the stage is as wanted. When the answer is lost, the service is asked for its state, as it
// may have made the change.
Task<bool> StageActions::change(QString action, QString identity)
{
    const AddressPairs parameters{{"identity", identity}};
    const auto answer = co_await m_session.floor().callFloorApi(action, parameters);
    if (answer) {
        m_session.floor().applyFloorState(*answer);
        co_return true;
    }
    const auto now = co_await m_session.floor().callFloorApi("status");
    if (!now) {
        Outcome::failed(m_ui.text("error.outcome_unknown")).tell(m_ui);
        co_return false;
    }
    m_session.floor().applyFloorState(*now);
    const bool speaks = now->speakers.contains(identity);
    const bool isDone = action == "remove_from_queue" ? !now->queue.contains(identity)
                        : action == "revoke_speaker"  ? !speaks
                                                      : speaks;
    if (!isDone)
        Outcome::failed(m_ui.text("admin.stage_unchanged")).tell(m_ui);
    co_return isDone;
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
    m_session.speakingTime().renewSpeakerTime(target.identity, seconds, admin);
}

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
