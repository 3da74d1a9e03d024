// What the staff do to the stage: they decide who speaks, who waits, and for how long somebody may speak.
//
// The service decides who is on the stage, and the room is told of a change only after the service has agreed. The request
// belongs to the user's account, so it goes on when he leaves the room. Speaking times are agreed among the programs in the
// room; the service doesn't know them.
#pragma once

#include "admin/ModerationCalls.h"

class StageActions
{
public:
    StageActions(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_ui(ui), m_session(session), m_calls(calls)
    {}

    void transferMic(const ModerationTarget &target); // he replaces the present speaker
    void grantMic(const ModerationTarget &target); // he speaks together with the present speaker
    void revokeSpeaker(const ModerationTarget &target);
    void removeFromMicQueue(const ModerationTarget &target);

    void renewSpeakerTime(const ModerationTarget &target);
    void extendSpeakerTime(const ModerationTarget &target, int seconds); // or SpeakingTime::unlimited

    // Whether another person can join those who speak.
    static bool hasSharedPlace(const Floor &floor);

private:
    Task<> handOver(ModerationTarget target);
    Task<> share(ModerationTarget target);
    Task<> take(QString action, QString command, QString identity);
    Task<bool> change(QString action, QString identity);
    void announce(const QString &key, const ModerationTarget &target);
    bool mayGiveTime() const;

    const Ui &m_ui;
    RoomSession &m_session;
    const ModerationCalls &m_calls;
    Scope m_flows;
};
