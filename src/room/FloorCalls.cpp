/*
 * Parses only a reply without a failure, and ends a FailureError from the parsing here.
 */
#include "FloorCalls.h"

std::optional<FloorState> FloorCalls::stateIn(const ApiReply &reply)
{
    if (reply.failure)
        return std::nullopt;
    try {
        return readFloorState(reply.json);
    } catch (const FailureError &) {
        return std::nullopt;
    }
}
