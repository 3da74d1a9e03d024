// What the staff do to the stage: who speaks, who waits, and for how long somebody may speak.
//
// The service keeps the stage; the room hears of a change only when it has agreed. Speaking time is the room's own.
#pragma once

#include "admin/ModerationTarget.h"

class StageActions
{
public:
    StageActions(const Ui &ui, RoomSession &session) : m_ui(ui), m_session(session) {}

    void transferMic(const ModerationTarget &target); // in place of who speaks now
    void grantMic(const ModerationTarget &target);    // along with who speaks now
    void revokeSpeaker(const ModerationTarget &target);
    void removeFromMicQueue(const ModerationTarget &target);

    void renewSpeakerTime(const ModerationTarget &target);
    void extendSpeakerTime(const ModerationTarget &target, int seconds); // or SpeakingTime::unlimited

    // Whether one more may speak along with those who do.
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
    Scope m_flows;
};
