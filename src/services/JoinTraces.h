// Tells the service how far each join of a room came, so that it sees which computers fail, and where.
#pragma once

#include <QString>

class JoinTraces
{
public:
    JoinTraces() = default;
    Q_DISABLE_COPY_MOVE(JoinTraces)
    virtual ~JoinTraces() = default;

    // `code` is empty for a step that was passed. Nobody waits for this, and it never fails.
    virtual void reportJoinTrace(const QString &code, const QString &phase, qint64 roomNumber, bool success,
                                 const QString &detail = {}, const QString &sessionToken = {}) = 0;
};
