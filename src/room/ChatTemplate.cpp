#include "ChatTemplate.h"


ChatTemplate::ChatTemplate(ServiceApi &api, const LocalUser &user, RoomMessages &messages) : m_api(api)
{
    messages.on("template_update", [this](const RoomMessage &message) {
        m_fetching.end(); // its answer would be older
        applyRoomTemplate(int(message.content.integer("template_id", 1)),
                          message.content.value("template_data").toObject());
    });
    if (user.join().roomNumber > 0)
        m_fetching.run(fetchChatTemplate(user.join().roomNumber));
}

void ChatTemplate::applyRoomTemplate(int id, const QJsonObject &theme)
{
    if (id < 1 || (id == m_chatTemplateId && theme == m_chatTemplateData))
        return;
    m_chatTemplateId = id;
    m_chatTemplateData = theme;
    Q_EMIT changed();
}

Task<> ChatTemplate::fetchChatTemplate(qint64 roomNumber)
{
    const QJsonObject question{{"room_number", roomNumber}};
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().buildApiUrl("get_chat_template"), question);
    if (reply.isSuccess())
        applyRoomTemplate(reply.json["chat_template"].toInt(1), reply.json["chat_template_data"].toObject());
}
