/*
 * Chooses a name for an identity from several sources and falls back step by step when one is of
 * no use. Names of people present come from the connection, and those of people who leave are kept
 * in m_gone. Apart from knownNameForIdentity(), the methods clean names with sanitizeSingleLine()
 * before they compare or return them.
 */
#include "ParticipantNames.h"

#include "base/ChatText.h"
#include "base/Identity.h"
#include "room/RoomConnection.h"

ParticipantNames::ParticipantNames(const Translations &texts, const RoomConnection &connection,
                                   const ServiceRecords &records, const LocalUser &user)
    : m_texts(texts), m_connection(connection), m_records(records), m_user(user)
{
    connect(&connection, &RoomConnection::participantLeft, this,
            [this](const MediaParticipant &participant) { m_gone.insert(participant.identity, participant.name); });
}

QString ParticipantNames::knownNameForIdentity(const QString &identity) const
{
    // Somebody who has come back still has an entry in m_gone, so his present record must be asked
    // first.
    const MediaParticipant *participant = m_connection.find(identity);
    return (participant ? participant->name : m_gone.value(identity)).trimmed();
}

QString ParticipantNames::participantDisplayLabel(const QString &identity, const QString &name) const
{
    for (const QString &candidate : {knownNameForIdentity(identity), name}) {
        if (const QString label = sanitizeSingleLine(candidate); isPersonName(label, identity))
            return label;
    }
    return isPersonName(identity, {}) ? identity.trimmed() : m_texts.text("error.participant_fallback");
}

QString ParticipantNames::labelForParticipantName(const QString &name) const
{
    const QString wanted = sanitizeSingleLine(name);
    const QStringList names = all();
    // all() puts the user's own name first, so the list is never empty here. With two others
    // called "Anna" the count is 2 and the fallback text is returned, unless the user is called
    // "Anna" himself.
    const bool isClear = names.first() == wanted || names.count(wanted) == 1;
    return isClear && !wanted.isEmpty() ? wanted : m_texts.text("error.participant_fallback");
}

QString ParticipantNames::displayNameForIdentity(const QString &identity, const QString &given) const
{
    for (const QString &candidate : {given, knownNameForIdentity(identity), m_records.of(identity).displayName}) {
        if (const QString name = sanitizeSingleLine(candidate); isPersonName(name, identity))
            return name;
    }
    // No candidate passed as a person's name. The cleaned `given` is still preferred to the bare
    // identity.
    const QString name = sanitizeSingleLine(given);
    return name.isEmpty() ? identity : name;
}

QStringList ParticipantNames::all() const
{
    QStringList names{sanitizeSingleLine(m_user.displayName())};
    for (const MediaParticipant *other : m_connection.others()) {
        if (!isHiddenParticipant(other->identity))
            names << sanitizeSingleLine(other->name);
    }
    return names;
}
