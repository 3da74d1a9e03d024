// The people in the room, in the order in which they are shown. What happens to one touches his row only.
#pragma once

#include "base/Translations.h"
#include "room/Floor.h"
#include "room/Mutes.h"
#include "room/ParticipantView.h"
#include "room/RoomRoles.h"

#include <QAbstractListModel>

class Participants : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")

public:
    enum Role { Participant = Qt::UserRole }; // `required property participantView participant`

    Participants(const Translations &texts, RoomConnection &connection, const LocalUser &user, const RoomRoles &roles,
                 const Floor &floor, const Mutes &mutes, RoomMessages &messages);

    const ParticipantView *find(const QString &identity) const; // valid until the next change
    const ParticipantView &at(int row) const { return m_participants[row]; }
    QStringList names() const;

    // How somebody is called in a sentence; never empty.
    QString participantDisplayLabel(const QString &identity, const QString &name = {}) const;

    // His name without a stand-in: `given` when it is one, else what is known, else the identity.
    QString displayNameForIdentity(const QString &identity, const QString &given = {}) const;

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    void refresh(const QString &identity);
    void remove(const QString &identity);
    int rowOf(const QString &identity) const;

    const Translations &m_texts;
    RoomConnection &m_connection;
    const LocalUser &m_user;
    const RoomRoles &m_roles;
    QList<ParticipantView> m_participants;
};
