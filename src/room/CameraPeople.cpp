/*
 * Keeps the list free of duplicates and wraps each change in the model's begin and end calls, so
 * that views stay in step. `changed` follows only afterwards, when listeners can already read the
 * new list.
 */
#include "CameraPeople.h"

void CameraPeople::add(const QString &identity)
{
    if (contains(identity))
        return;
    // The new row's number is the old count: the fourth member gets row 3.
    beginInsertRows({}, count(), count());
    m_identities << identity;
    endInsertRows();
    Q_EMIT changed();
}

bool CameraPeople::remove(const QString &identity)
{
    const int row = int(m_identities.indexOf(identity));
    if (row < 0)
        return false;
    beginRemoveRows({}, row, row);
    m_identities.removeAt(row);
    endRemoveRows();
    Q_EMIT changed();
    return true;
}

QStringList CameraPeople::takeAll()
{
    // Resets and emits even if the list was already empty.
    beginResetModel();
    const QStringList all = std::exchange(m_identities, {});
    endResetModel();
    Q_EMIT changed();
    return all;
}

QVariant CameraPeople::data(const QModelIndex &index, int role) const
{
    const QString identity = m_identities.value(index.row());
    return role == Identity ? identity : role == Name ? m_names.displayNameForIdentity(identity) : QVariant();
}
