// The one way to the service's list of rooms.
#pragma once

#include "browse/RoomListPage.h"
#include "services/ServiceApi.h"

class RoomFeed
{
public:
    static constexpr int pageSize = 30;
    static constexpr int searchSize = 50;

    RoomFeed(Clock &clock, ServiceApi &api) : m_clock(clock), m_api(api) {}

    // Throws FailureError; `errorReasonKey` tells its kind.
    Task<RoomListPage> fetchRoomsListPage(int page, int limit = pageSize, QString search = QString());

private:
    Clock &m_clock;
    ServiceApi &m_api;
};
