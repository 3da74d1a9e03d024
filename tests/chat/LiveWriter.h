// Somebody with a program of his own who writes in a room, over the real media engine.
#pragma once

#include "chat/Chat.h"
#include "support/LivePerson.h"

struct LiveWriter : LivePerson {
    using LivePerson::LivePerson;

    // The latest message that he sees.
    ChatMessage latest() const
    {
        const ChatFeed *feed = chat.feed();
        return feed->data(feed->index(0), ChatFeed::Message).value<ChatMessage>();
    }
    void write(const QString &text) { chat.outgoing()->submitChatMessage(text); }

    ChatPrivacy privacy{preferences, ignored};
    Chat chat{{ui, settings, sounds, privacy, api, session}, room};
};
