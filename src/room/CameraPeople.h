// A list of members around the user's camera, in the order in which they were added: those who may see it, or those
// who ask to.
#pragma once

#include "room/ParticipantNames.h"

#include <QAbstractListModel>

class CameraPeople : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(int count READ count NOTIFY changed)

public:
    enum Role { Identity = Qt::UserRole, Name };

    explicit CameraPeople(const ParticipantNames &names) : m_names(names) {}

    const QStringList &identities() const { return m_identities; }
    bool contains(const QString &identity) const { return m_identities.contains(identity); }
    void add(const QString &identity);
    bool remove(const QString &identity); // returns whether he was in the list
    QStringList takeAll();

    int count() const { return int(m_identities.size()); }
    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Identity, "identity"}, {Name, "name"}}; }

Q_SIGNALS:
    void changed();

private:
    const ParticipantNames &m_names;
    QStringList m_identities;
};
