// What opens beside somebody who was tapped in the people's list: what one can do with him, or about oneself.
#pragma once

#include "base/AppWide.h"
#include "base/Translations.h"
#include "chat/MessageActions.h"

class PeopleMenus : public QObject, public AppWide<PeopleMenus>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    PeopleMenus(const Translations &texts, Dialogs &dialogs, Notices &notices, const Openers &openers,
                RoomController &room, Chat &chat, MessageActions &messages);

    Q_INVOKABLE void onParticipantTileTap(QQuickItem *tile, const ParticipantView &participant);

private:
    struct Action;
    struct Section;

    Action door(const Action &action, const QString &name, const QVariantMap &values) const;
    QList<Action> profileQuickActions(const ParticipantView &self) const;
    QList<Action> micQuickActions(const ParticipantView &self) const;
    QList<Action> selfUnmuteQuickActions(const ParticipantView &self) const;
    QList<Action> memberQuickActions(const ParticipantView &member);
    void toggleIgnored(const ParticipantView &member);
    Task<> showMemberPanel(QPointer<QQuickItem> tile, ParticipantView member);
    Task<> showLocalQuickPanel(QPointer<QQuickItem> tile, ParticipantView self);
    Task<> choose(QPointer<QQuickItem> tile, QString name, QList<Section> sections);

    const Translations &m_texts;
    Dialogs &m_dialogs;
    Notices &m_notices;
    const Openers &m_openers;
    RoomController &m_room;
    Chat &m_chat;
    MessageActions &m_messages;
    Scope m_open;
};
