// The names of the people in the room. They come from the media server's record, never from a message, in which
// anybody could use any name.
#pragma once

#include "base/Translations.h"
#include "room/ServiceRecords.h"

class LocalUser;

class ParticipantNames : public QObject
{
    Q_OBJECT

public:
    ParticipantNames(const Translations &texts, const RoomConnection &connection, const ServiceRecords &records,
                     const LocalUser &user);

    // For sentences, also about people who have left. `name` is used when the identity is unknown. Never empty.
    QString participantDisplayLabel(const QString &identity, const QString &name = {}) const;

    // For messages that only hold a name. It counts when it is the user's own, or when exactly one person in the room
    // has it. Never empty.
    QString labelForParticipantName(const QString &name) const;

    // As the service has it, also for people who have left: with signs that can't be seen, which all others leave out.
    // Empty when the identity is unknown.
    QString knownNameForIdentity(const QString &identity) const;

    // For lists and titles. `given` is preferred to the known name. Without any name the result is the identity.
    QString displayNameForIdentity(const QString &identity, const QString &given = {}) const;

    // The names of everybody in the room, the user's first. These are the names that "@" can mention.
    QStringList all() const;

private:
    const Translations &m_texts;
    const RoomConnection &m_connection;
    const ServiceRecords &m_records;
    const LocalUser &m_user;
    QHash<QString, QString> m_gone; // names of people who have left, by identity
};
