// Somebody with a program of his own, over the real media engine and the stand-in service.
#pragma once

#include "services/JoinTraceReports.h"
#include "support/DevService.h"
#include "support/RoomWorld.h"
#include "support/SignedIn.h"

// A clock that the test can make run faster, for what takes half a minute. What repeats (`every`) keeps its pace, such
// as the seconds of a speaker's turn.
class HastyClock : public SystemClock
{
public:
    void setSpeed(int times)
    {
        m_before = elapsed();
        m_since = SystemClock::elapsed();
        m_times = times;
    }
    Duration elapsed() const override { return m_before + m_times * (SystemClock::elapsed() - m_since); }
    Timer after(Duration delay, std::function<void()> action) override
    {
        return SystemClock::after(delay / m_times, std::move(action));
    }

private:
    Duration m_before{0};
    Duration m_since = SystemClock::elapsed();
    int m_times = 1;
};

struct LivePerson : RoomSurroundings<HastyClock, NetworkHttpClient> {
    static constexpr qint64 roomNumber = 101;

    LivePerson(DevService &service, MediaRooms rooms, const QString &account,
               std::unique_ptr<MediaDevices> with = std::make_unique<ScriptedMediaDevices>())
        : RoomSurroundings(service.origin(), DevService::appKey), devices(std::move(with)),
          makeMediaRoom(std::move(rooms))
    {
        changes.setAccount(storeSession(session, service, account));
    }

    // Sets how long everybody may speak in that room, from visitors to members. On a busy machine, the usual time may
    // be over before the test is.
    static void setTalkTime(DevService &service, int seconds)
    {
        const QJsonObject rules{{"talkTimeVisitor", seconds}, {"talkTimeMember", seconds}};
        service.changeRoom(roomNumber, {{"stage", rules}});
    }

    bool enter(const QString &name) { return wait(room.connectToRoom(name, "Majlis", roomNumber)); }

    QString identity() const { return room.localUser()->localIdentity(); }

    // The names in the list of people, sorted.
    QStringList people() const
    {
        QStringList names;
        const Participants &list = *room.participants();
        for (int row = 0; row < list.rowCount(); ++row)
            names << list.data(list.index(row), Participants::Participant).value<ParticipantView>().name;
        names.sort();
        return names;
    }

    std::unique_ptr<MediaDevices> devices;
    JoinTraceReports traces{api, device};
    MediaRooms makeMediaRoom;
    RoomController room{
        {ui, api, session, preferences, settings, ignored, device, tokens, traces, sounds, *devices, makeMediaRoom}};
};
