// A room in which the user has opened the talk with the assistant: the test writes its answers, piece by piece.
#pragma once

#include "activities/Assistant.h"
#include "support/RoomWorld.h"

struct AssistantWorld : RoomWorld {
    explicit AssistantWorld(const QString &provider = "google")
    {
        const StoredAccount account{.id = 7, .googleId = "g7", .authProvider = provider};
        session.saveSession("session", clock.msSinceEpoch() / 1000 + 360'000, account);
        enter();
        http.streams.emplace();
        openers.open("assistant");
    }

    AssistantChat &chat() { return *assistant.chat(); }
    ScriptedStream &stream() { return *http.streams->last(); }

    // The conversation's rows, such as "> a question" and "an answer".
    QStringList talk()
    {
        QStringList turns;
        for (int row = 0; row < chat().messages()->rowCount(); ++row) {
            const QModelIndex index = chat().messages()->index(row);
            const QString text = index.data(AssistantMessages::Content).toString();
            turns << (index.data(AssistantMessages::IsOwn).toBool() ? "> " + text : text);
        }
        return turns;
    }

    Assistant assistant{{ui, http, addresses, session}, room};
};

inline QByteArray say(const QString &words)
{
    return "data: " + encodeJson(QJsonObject{{"content", words}}) + "\n\n";
}
