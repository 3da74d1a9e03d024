#include "RoomCommands.h"

RoomCommands::RoomCommands(RoomMessages &messages, const LocalUser &user, const Mutes &mutes)
    : m_messages(messages), m_user(user), m_mutes(mutes)
{
}

void RoomCommands::sendFloorControl(const QString &action, const QString &target, const QJsonObject &extras)
{
    QJsonObject command{{"type", "floor_control"},
                        {"action", action},
                        {"target", target},
                        {"from", m_user.localIdentity()},
                        {"fromName", m_user.displayName()}};
    for (auto extra = extras.begin(); extra != extras.end(); ++extra)
        command.insert(extra.key(), extra.value());
    m_messages.send(command);
}

void RoomCommands::resyncOwnMutes()
{
    const QJsonObject asReminder{{"resync", true}};
    const auto repeat = [&](const QString &action) {
        sendFloorControl(action, m_user.localIdentity(), asReminder);
    };
    if (m_mutes.localChatMuted() && m_mutes.localMicMuted() && m_mutes.localCameraMuted()
        && m_mutes.localPrivateMuted()) {
        repeat("MUTE_ALL");
        return;
    }
    for (const auto &kind : MuteStatus::kinds) {
        if ((m_mutes.own().*kind.mute).isOn)
            repeat("MUTE_" + QString::fromLatin1(kind.name).toUpper());
    }
}
