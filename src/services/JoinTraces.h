// Tells the service how far each join of a room came, so that it sees which computers fail, and where.
#pragma once

#include <QString>

struct JoinTrace {
    QString code = {}; // by which the service knows the step, also one that was passed; some have none
    QString phase = {};
    qint64 roomNumber = 0;
    bool success = true;
    QString detail = {};
    QString sessionToken = {};
};

class JoinTraces
{
public:
    JoinTraces() = default;
    Q_DISABLE_COPY_MOVE(JoinTraces)
    virtual ~JoinTraces() = default;

    // Nobody waits for this, and it never fails.
    virtual void reportJoinTrace(const JoinTrace &trace) = 0;
};
