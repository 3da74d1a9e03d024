// Records the user's voice while he holds a button, and for no longer than a note may be. It goes to the
// conversation in which he began it.
#pragma once

#include "chat/Chat.h"
#include "platform/VoiceRecorder.h"

class VoiceRecording : public QObject, public AppWide<VoiceRecording>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(State state READ state NOTIFY changed)
    Q_PROPERTY(QString elapsed READ elapsed NOTIFY changed) // "00:07"

public:
    enum State { Idle, Preparing, Recording, Sending };
    Q_ENUM(State)

    VoiceRecording(const ChatNeeds &needs, RoomController &room, Chat &chat, VoiceRecorder &recorder);

    State state() const { return m_state; }
    QString elapsed() const;

    Q_INVOKABLE void startVoiceRecording();
    Q_INVOKABLE void stopVoiceRecordingAndSend() { m_released.set(); }
    Q_INVOKABLE void explain() const { m_needs.tell("voice.long_press_to_record", {}, std::chrono::seconds(1)); }
    // Discards the recording.
    Q_INVOKABLE void cancel();

Q_SIGNALS:
    void changed();
    void sent(); // and the button is released

private:
    Task<> showDialog();
    Task<> record();
    Task<bool> listen(VoiceRecorder::Recording &recording);
    Task<> letGo();
    Task<bool> send(std::shared_ptr<VoiceRecorder::Recording> recording, PrivateConversation to);
    void setState(State state, Clock::Duration elapsed = {});

    const ChatNeeds m_needs;
    RoomController &m_room;
    Chat &m_chat;
    VoiceRecorder &m_recorder;
    PrivateConversation m_to; // the conversation in which the dialog was opened
    State m_state = Idle;
    Clock::Duration m_elapsed = {};
    Eventual<> m_released;
    Scope m_flows;
};
