// What opens beside somebody who was tapped in the people's list: what one can do with him, or about oneself.
#pragma once

#include "base/AppWide.h"
#include "chat/MessageActions.h"
#include "ui/Ui.h"

class PeopleMenus : public QObject, public AppWide<PeopleMenus>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    PeopleMenus(const Ui &ui, RoomController &room, Chat &chat, MessageActions &messages);

    Q_INVOKABLE void onParticipantTileTap(QQuickItem *tile, const ParticipantView &participant);

private:
    struct Action;
    struct Section;

    Action door(const QString &name, const QVariantMap &values = {}, const QString &key = {}) const;
    QList<Action> profileQuickActions(const ParticipantView &self) const;
    QList<Action> micQuickActions(const ParticipantView &self) const;
    QList<Action> selfUnmuteQuickActions(const ParticipantView &self) const;
    QList<Action> memberQuickActions(const ParticipantView &member);
    void toggleIgnored(const ParticipantView &member);
    Task<> showMemberPanel(QPointer<QQuickItem> tile, ParticipantView member);
    Task<> showLocalQuickPanel(QPointer<QQuickItem> tile, ParticipantView self);
    Task<> choose(QPointer<QQuickItem> tile, QString name, QList<Section> sections);

    const Ui &m_ui;
    RoomController &m_room;
    Chat &m_chat;
    MessageActions &m_messages;
    Scope m_open;
};
