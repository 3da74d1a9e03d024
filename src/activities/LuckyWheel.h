// The lucky wheel. It opens by itself some minutes after the user has entered a room. He can spin it once, and
// everybody in the room is told what he has won. The service decides on the prize, and on how far the wheel turns.
#pragma once

#include "activities/EntryHints.h"
#include "activities/LuckyWheelStatus.h"
#include "room/SoundEffectsPlayer.h"

class LuckyWheel : public QObject, public AppWide<LuckyWheel>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(LuckyWheelStatus status READ status NOTIFY changed)
    Q_PROPERTY(Phase phase READ phase NOTIFY changed)
    Q_PROPERTY(double rotationDegrees READ rotationDegrees NOTIFY changed) // how far the wheel turns, clockwise
    Q_PROPERTY(int turnDuration READ turnDuration CONSTANT) // in milliseconds
    Q_PROPERTY(int prizePoints READ prizePoints NOTIFY changed)
    Q_PROPERTY(QString notice READ notice NOTIFY changed) // why a spin has brought no result
    Q_PROPERTY(QStringList nextTryLines READ nextTryLines NOTIFY changed)

public:
    enum Phase { Idle, Asking, Turning, Won, Lost };
    Q_ENUM(Phase)

    LuckyWheel(const Ui &ui, ServiceApi &api, SoundEffectsPlayer &sounds, RoomController &room, EntryHints &hints);

    const LuckyWheelStatus &status() const { return m_status; }
    Phase phase() const { return m_phase; }
    double rotationDegrees() const { return m_rotationDegrees; }
    static int turnDuration() { return 5200; }
    int prizePoints() const { return m_prizePoints; }
    const QString &notice() const { return m_notice; }
    QStringList nextTryLines() const;

    Q_INVOKABLE void spin();

Q_SIGNALS:
    void changed();

private:
    std::unique_ptr<Scope> begin(RoomSession &session);
    Task<> autoShowLuckyWheel(RoomSession &session);
    Task<std::optional<LuckyWheelStatus>> fetchLuckyWheelStatus(RoomSession &session,
                                                                Clock::Duration limit = ServiceApi::defaultLimit,
                                                                int tries = ServiceApi::defaultTries);
    Task<> openLuckyWheelDialog();
    Task<> spinLuckyWheel(RoomSession &session);
    Task<std::optional<ApiReply>> askToSpin(RoomSession &session);
    Task<bool> maySpinAgain(RoomSession &session, Clock::Duration limit);
    void sendLuckyWheelWin(RoomSession &session);
    void onLuckyWheelWin(RoomSession &session, const RoomMessage &message);
    void show(Phase phase, const QString &notice = {});

    const Ui m_ui;
    ServiceApi &m_api;
    SoundEffectsPlayer &m_sounds;
    RoomController &m_room;
    EntryHints &m_hints;

    LuckyWheelStatus m_status;
    Phase m_phase = Idle;
    QString m_notice;
    bool m_mayHaveSpun = false; // a spin was sent, but its answer was lost
    double m_rotationDegrees = 0;
    int m_prizePoints = 0;

    const Stay<Scope> m_flows;
};
