// Sends and receives voice notes. A message can't be long enough for a whole note, so it is sent in pieces and put
// together by the receiver.
#pragma once

#include "chat/IncomingChat.h"
#include "chat/OutgoingChat.h"
#include "chat/VoiceNote.h"
#include "chat/VoicePieces.h"

class VoiceNotes
{
public:
    VoiceNotes(const ChatNeeds &needs, RoomSession &session, IncomingChat &incoming, OutgoingChat &outgoing);

    // Whether the user may send a note there. If not, he is told why.
    bool ensureMaySendTo(const PrivateConversation &to) const;

    // Returns whether the note was sent. If not, the user has been told why. He can't say it again as easily as he can
    // send a text again, so the note waits for some minutes while he or its receiver has no connection.
    Task<bool> sendVoiceMessage(VoiceNote note, PrivateConversation to);

private:
    Task<bool> publish(VoiceNote note, ChatMessage row);
    void receiveVoiceMessageChunk(const RoomMessage &piece);
    void receiveVoiceMessage(const RoomMessage &message, const QByteArray &text);

    const ChatNeeds m_needs;
    RoomSession &m_session;
    IncomingChat &m_incoming;
    OutgoingChat &m_outgoing;
    VoicePieces m_pieces;
};
