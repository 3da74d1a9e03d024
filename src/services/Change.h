// Calls that change something on the service, and what became of them. All features use this one way:
//
//     Change change;
//     change.send = [this] { return m_api.postJson(address, question, ServiceApi::defaultLimit, ServiceApi::once); };
//     change.holds = [this]() -> Task<std::optional<bool>> { ... }; // asks the service how things stand
//     const ChangeResult result = co_await makeChange(m_clock, std::move(change));
//
// An answer can be lost on its way although the service has done what it was asked. Whoever then tells the user "that
// didn't work" lies to him, so after a lost answer the service is asked how things stand.
#pragma once

#include "services/ServiceApi.h"

struct ChangeResult {
    enum Kind {
        Done,
        Refused, // by the service itself; `reply` has its reason
        NotDone, // no answer came, and the service was asked and doesn't show the change
        // No answer came, and the service couldn't be asked either; or the answer was late, and half a minute later the
        // change still didn't show.
        Unknown,
    };

    Kind kind = Unknown;
    ApiReply reply = {}; // the last one to the change itself

    bool isDone() const { return kind == Done; }
};

struct Change {
    std::function<Task<ApiReply>()> send; // once; makeChange() repeats it

    // Asks the service whether the user's wish holds now. Nothing: the service couldn't tell.
    std::function<Task<std::optional<bool>>()> holds = {};

    int tries = 1; // more than one only for what does no harm when the service does it twice

    // Somebody else may have been quicker, as with what is deleted: then the service refuses, and yet it is as the user
    // wants it. So a look follows a refusal, too.
    bool looksWhenRefused = false;
};

// What a single reply says. Only the service's own words are its answer. With a status of 500 or more it failed while
// it worked, and may have made the change before that.
ChangeResult::Kind resultOf(const ApiReply &reply);
// No answer came in time, though the request has arrived: the service may still be at work on it.
bool isLate(const ApiReply &reply);

Task<ChangeResult> makeChange(Clock &clock, Change change);

// For the log. The service's sentences stay out of it, as they can name somebody.
QString describe(const ChangeResult &result);
