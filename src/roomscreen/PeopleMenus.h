// What opens beside somebody who was tapped in the people's list: what one can do with him, or about oneself.
#pragma once

#include "base/AppWide.h"
#include "base/Translations.h"
#include "room/RoomController.h"
#include "ui/Dialogs.h"
#include "ui/Openers.h"

class PeopleMenus : public QObject, public AppWide<PeopleMenus>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    PeopleMenus(const Translations &texts, Dialogs &dialogs, const Openers &openers, RoomController &room);

    Q_INVOKABLE void onParticipantTileTap(QQuickItem *tile, const ParticipantView &participant);

private:
    struct Action;
    struct Section;

    Action door(const Action &action, const QString &name, const QVariantMap &values) const;
    QList<Action> profileQuickActions(const ParticipantView &self) const;
    QList<Action> micQuickActions(const ParticipantView &self) const;
    QList<Action> selfUnmuteQuickActions(const ParticipantView &self) const;
    Task<> showLocalQuickPanel(QPointer<QQuickItem> tile, ParticipantView self);
    Task<> choose(QPointer<QQuickItem> tile, QString name, QList<Section> sections);

    const Translations &m_texts;
    Dialogs &m_dialogs;
    const Openers &m_openers;
    RoomController &m_room;
    Scope m_open;
};
