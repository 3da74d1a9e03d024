// How people in the room are called. Names come from the media server's record, never from a message.
#pragma once

#include "base/Translations.h"
#include "room/ServiceRecords.h"

class LocalUser;

class ParticipantNames : public QObject
{
    Q_OBJECT

public:
    ParticipantNames(const Translations &texts, const RoomConnection &connection,
                     const ServiceRecords &records, const LocalUser &user);

    // In sentences, also of somebody who has left. `name` is for who isn't known. Never empty.
    QString participantDisplayLabel(const QString &identity, const QString &name = {}) const;

    // The same where only a name is told: it has to be that of one person here. Never empty.
    QString labelForParticipantName(const QString &name) const;

    // In lists and titles. `given` counts before what is known; the identity when there is no name at all.
    QString displayNameForIdentity(const QString &identity, const QString &given = {}) const;

    // Of all who are here, the user first: what "@" can call.
    QStringList all() const;

private:
    QString knownNameForIdentity(const QString &identity) const;

    const Translations &m_texts;
    const RoomConnection &m_connection;
    const ServiceRecords &m_records;
    const LocalUser &m_user;
    QHash<QString, QString> m_gone; // by the identity
};
