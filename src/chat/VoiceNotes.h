// Voice notes on their way: the user's own go out in pieces, as a message may not be so long, and those of the others are
// put together.
#pragma once

#include "chat/IncomingChat.h"
#include "chat/OutgoingChat.h"
#include "chat/VoiceNote.h"
#include "chat/VoicePieces.h"

class VoiceNotes
{
public:
    VoiceNotes(const ChatNeeds &needs, RoomSession &session, IncomingChat &incoming, OutgoingChat &outgoing, Outbox &outbox);

    // If not, the user is told why.
    bool maySendTo(const PrivateConversation &to) const;

    // Whether it is out. If not, the user is told why.
    Task<bool> sendVoiceMessage(VoiceNote note, PrivateConversation to);

private:
    Task<bool> publish(VoiceNote note, ChatMessage row);
    void receiveVoiceMessageChunk(const RoomMessage &piece);
    void receiveVoiceMessage(const RoomMessage &message, const QByteArray &text);

    const ChatNeeds m_needs;
    RoomSession &m_session;
    IncomingChat &m_incoming;
    OutgoingChat &m_outgoing;
    Outbox &m_outbox;
    VoicePieces m_pieces;
};
