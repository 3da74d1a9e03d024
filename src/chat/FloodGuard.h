// Keeps anybody, the user included, from filling the chat: no text twice in a row, five messages in five
// seconds and fifteen in thirty at most.
#pragma once

#include <QHash>
#include <QString>

class FloodGuard
{
public:
    // Whether it may pass; then it counts. `text` tells two messages apart.
    bool passesChatFloodGuard(const QString &sender, const QString &text, qint64 nowMs);

private:
    struct Sender {
        QString lastText;
        qint64 lastTextAt = 0;
        QList<qint64> passedAt;
    };

    QHash<QString, Sender> m_senders;
};
