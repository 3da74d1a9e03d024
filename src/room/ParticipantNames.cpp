#include "ParticipantNames.h"

#include "base/ChatText.h"
#include "base/Identity.h"
#include "room/RoomConnection.h"

ParticipantNames::ParticipantNames(const Translations &texts, const RoomConnection &connection,
                                   const ServiceRecords &records, const LocalUser &user)
    : m_texts(texts), m_connection(connection), m_records(records), m_user(user)
{
}

QString ParticipantNames::knownNameForIdentity(const QString &identity) const
{
    const MediaParticipant *participant = m_connection.find(identity);
    return participant ? participant->name.trimmed() : QString();
}

QString ParticipantNames::participantDisplayLabel(const QString &identity, const QString &name) const
{
    for (const QString &candidate : {knownNameForIdentity(identity), name}) {
        if (const QString label = sanitizeSingleLine(candidate); isPersonName(label, identity))
            return label;
    }
    return identity.trimmed().isEmpty() ? m_texts.text("error.participant_fallback") : identity.trimmed();
}

QString ParticipantNames::labelForParticipantName(const QString &name) const
{
    const QString wanted = sanitizeSingleLine(name);
    const auto others = m_connection.others();
    const bool isClear = wanted == m_user.displayName().trimmed() ||
                         std::count_if(others.begin(), others.end(), [&](const MediaParticipant *other) {
                             return !isHiddenParticipant(other->identity) && other->name.trimmed() == wanted;
                         }) == 1;
    return isClear && !wanted.isEmpty() ? wanted : m_texts.text("error.participant_fallback");
}

QString ParticipantNames::displayNameForIdentity(const QString &identity, const QString &given) const
{
    for (const QString &candidate :
         {given, knownNameForIdentity(identity), m_records.of(identity).displayName}) {
        if (isPersonName(candidate, identity))
            return candidate.trimmed();
    }
    return given.trimmed().isEmpty() ? identity : given.trimmed();
}

QStringList ParticipantNames::all() const
{
    QStringList names{m_user.displayName().trimmed()};
    for (const MediaParticipant *other : m_connection.others()) {
        if (!isHiddenParticipant(other->identity))
            names << other->name.trimmed();
    }
    return names;
}
