/*
 * Runs a request against a timer that each sign of progress starts afresh; whichever is done first
 * sets the result.
 */
#include "PatientRequest.h"

Task<std::optional<HttpReply>> sendPatiently(Clock &clock, HttpClient &http, HttpRequest request, Clock::Duration limit)
{
    const Eventual<std::optional<HttpReply>> result;
    Clock::Timer patience;
    const auto wait = [&] { patience = clock.after(limit, [result] { result.set(std::nullopt); }); };
    request.onProgress = wait;
    wait();
    Scope sending;
    sending.run(flow::pass(http.send(std::move(request)), result));
    co_return co_await result;
}
