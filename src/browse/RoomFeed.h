// Asks the service for its list of rooms. Nothing else does.
#pragma once

#include "browse/RoomListPage.h"
#include "services/ServiceApi.h"

class RoomFeed
{
public:
    static constexpr int pageSize = 30;
    static constexpr int searchSize = 50;
    static constexpr int longestSearch = 40; // the service refuses longer texts

    RoomFeed(Clock &clock, ServiceApi &api) : m_clock(clock), m_api(api) {}

    // Throws a FailureError, whose kind `errorReasonKey` tells.
    Task<RoomListPage> fetchRoomsListPage(int page, int limit = pageSize, QString search = QString());

private:
    Clock &m_clock;
    ServiceApi &m_api;
};
