// Sends a photo of the user. He sees it once more in a preview before it is sent.
#pragma once

#include "chat/Chat.h"
#include "platform/FilePicker.h"
#include "ui/PictureToSend.h"

class ChatPhotos
{
public:
    ChatPhotos(const ChatNeeds &needs, RoomController &room, Chat &chat, FilePicker &files);

private:
    Task<> sendChatPhoto();
    Task<> showBusy();
    Task<QString> choose();
    Task<std::optional<PictureToSend>> prepare(QString path);
    Task<QString> uploadChatPhoto(PictureToSend photo);
    void tell(const QString &key, Failure::Kind reason = Failure::Other) const;

    const ChatNeeds m_needs;
    RoomController &m_room;
    Chat &m_chat;
    FilePicker &m_files;
};
