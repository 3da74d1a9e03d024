// The people in the room, in the order in which they are shown: the stage, the queue for the microphone, then everybody
// else. In each part the user himself stands first, then those who came earlier.
//
// A change concerns one person's row only, and finding it is a look-up, so a room with 500 people costs no more than
// one with five. The whole list is only built when the user enters.
#pragma once

#include "room/AudioTransitions.h"
#include "room/Floor.h"
#include "room/Mutes.h"
#include "room/ParticipantNames.h"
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

    Participants(const Clock &clock, const ServiceAddresses &addresses, RoomConnection &connection,
                 const LocalUser &user, const ServiceRecords &records, const RoomRoles &roles,
                 const ParticipantNames &names, const Floor &floor, Mutes &mutes, RoomMessages &messages,
                 const AudioTransitions &transitions);

    const ParticipantView *find(const QString &identity) const; // valid until the next event
    bool rejectsPrivate(const QString &identity) const { return m_profiles.value(identity).rejectsPrivate; }

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    // What a member tells about himself
    struct Profile {
        QString avatarUrl;
        QString status;
        bool rejectsPrivate = false;
        bool roomAudioOff = false;
        bool broadcastMuted = false;
        QString accountType;
    };

    // Decides the order; no two are equal. People who came at the same time stand in the same order in every program.
    struct Place {
        bool isOffStage;
        qsizetype inQueue; // beyond the last place for people who aren't in the queue
        bool isOther;
        qint64 joinedAt;
        QString identity;

        auto inOrder() const { return std::tie(isOffStage, inQueue, isOther, joinedAt, identity); }
        bool operator<(const Place &other) const { return inOrder() < other.inOrder(); }
    };

    struct Row {
        Place place;
        ParticipantView view;
    };

    void rebuild();
    void add(const MediaParticipant &participant);
    void leave(const MediaParticipant &participant);
    void remove(const QString &identity);
    void refresh(const QString &identity);
    void refreshStage();
    void refreshActiveSpeakers();
    void readProfile(const JsonRecord &message);

    std::unique_ptr<Row> newRow(const MediaParticipant &participant);
    ParticipantView::StageMarker stageMarkerFor(const QString &identity) const;
    ParticipantView viewOf(const MediaParticipant &participant) const;
    ParticipantView awayView(ParticipantView view) const;
    Place placeOf(const QString &identity, qint64 joinedAt) const;
    void move(Row &row, const Place &place);
    int rowFor(const Place &place) const; // his row, or the row before which he belongs

    const Clock &m_clock;
    const ServiceAddresses &m_addresses;
    const RoomConnection &m_connection;
    const LocalUser &m_user;
    const ServiceRecords &m_records;
    const RoomRoles &m_roles;
    const ParticipantNames &m_names;
    const Floor &m_floor;
    const Mutes &m_mutes;
    const AudioTransitions &m_transitions;

    std::vector<std::unique_ptr<Row>> m_rows; // in the order of the list
    QHash<QString, Row *> m_rowOf;
    QHash<QString, Profile> m_profiles; // also of people whose arrival hasn't been reported yet
    QStringList m_onStage; // speakers and queue, as the rows show them now
    QStringList m_activeSpeakers; // as the rows show them now
};
