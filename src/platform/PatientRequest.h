// For requests that may take long over a slow connection, such as photos.
#pragma once

#include "base/Clock.h"
#include "platform/HttpClient.h"

// Sends a request. It is given up only when nothing has gone out or come in for as long as `limit`; then there is no
// result. Throws FailureError as HttpClient does.
Task<std::optional<HttpReply>> sendPatiently(Clock &clock, HttpClient &http, HttpRequest request,
                                             Clock::Duration limit);
