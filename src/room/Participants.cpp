#include "Participants.h"

#include "base/Json.h"

Participants::Participants(const Translations &texts, RoomConnection &connection, const LocalUser &user,
                           const RoomRoles &roles, const Floor &, const Mutes &, RoomMessages &)
    : m_texts(texts), m_connection(connection), m_user(user), m_roles(roles)
{
    const auto refreshOne = [this](const MediaParticipant &participant) { refresh(participant.identity); };
    connect(&connection, &RoomConnection::connected, this, [this] { refresh(m_user.localIdentity()); });
    connect(&connection, &RoomConnection::participantJoined, this, refreshOne);
    connect(&connection, &RoomConnection::participantChanged, this, refreshOne);
    connect(&connection, &RoomConnection::participantLeft, this,
            [this](const MediaParticipant &participant) { remove(participant.identity); });
    connect(&roles, &RoomRoles::roleChanged, this, &Participants::refresh);
}

const ParticipantView *Participants::find(const QString &identity) const
{
    const int row = rowOf(identity);
    return row < 0 ? nullptr : &m_participants[row];
}

QStringList Participants::names() const
{
    QStringList names;
    for (const ParticipantView &participant : m_participants)
        names << participant.name;
    return names;
}

QString Participants::participantDisplayLabel(const QString &identity, const QString &name) const
{
    const int row = rowOf(identity);
    const QString label = row < 0 ? name.trimmed() : m_participants[row].name;
    return label.isEmpty() ? m_texts.text("error.participant_fallback") : label;
}

QString Participants::displayNameForIdentity(const QString &identity, const QString &given) const
{
    return given.trimmed().isEmpty() ? identity : given.trimmed();
}

int Participants::rowOf(const QString &identity) const
{
    const auto found = std::find_if(m_participants.begin(), m_participants.end(),
                                    [&](const ParticipantView &view) { return view.identity == identity; });
    return found == m_participants.end() ? -1 : int(found - m_participants.begin());
}

void Participants::refresh(const QString &identity)
{
    const MediaParticipant *participant = m_connection.find(identity);
    if (!participant || identity.startsWith("admin_viewer_") || identity.startsWith("music_bot_"))
        return;
    const QJsonValue stamped = decodeJson(participant->metadata.toUtf8());
    const ParticipantView view{.identity = identity,
                               .name = participant->name,
                               .isLocal = identity == m_user.localIdentity(),
                               .role = m_roles.participantRole(identity),
                               .accountType = stamped["is_registered"].toBool() ? stamped["RT"].toString() : QString()};
    const int row = rowOf(identity);
    if (row < 0) {
        beginInsertRows({}, int(m_participants.size()), int(m_participants.size()));
        m_participants.append(view);
        endInsertRows();
    } else if (m_participants[row] != view) {
        m_participants[row] = view;
        Q_EMIT dataChanged(index(row), index(row));
    }
}

void Participants::remove(const QString &identity)
{
    const int row = rowOf(identity);
    if (row < 0)
        return;
    beginRemoveRows({}, row, row);
    m_participants.removeAt(row);
    endRemoveRows();
}

int Participants::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_participants.size());
}

QVariant Participants::data(const QModelIndex &index, int role) const
{
    return role == Participant && checkIndex(index, CheckIndexOption::IndexIsValid)
        ? QVariant::fromValue(m_participants[index.row()])
        : QVariant();
}

QHash<int, QByteArray> Participants::roleNames() const
{
    return {{Participant, "participant"}};
}
