// The doors between features. A feature offers to open what is its own (a profile, the gift picker); others
// ask for it by name and know nothing else of it. What nobody offers is not shown.
#pragma once

#include "base/AppWide.h"

#include <QHash>
#include <QUrl>
#include <QVariantMap>

#include <functional>

class Openers : public QObject, public AppWide<Openers>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    using Open = std::function<void(const QVariantMap &values)>;

    explicit Openers(QObject *parent) : QObject(parent) {}

    // At start, before there are views.
    void offer(const QString &door, Open open) { m_doors.insert(door, std::move(open)); }

    Q_INVOKABLE bool offers(const QString &door) const { return m_doors.contains(door); }
    Q_INVOKABLE void open(const QString &door, const QVariantMap &values = {}) const
    {
        if (const auto found = m_doors.constFind(door); found != m_doors.constEnd())
            (*found)(values);
    }

    // The view of a kind of chat row (ChatMessage::systemMessageType) that a feature writes into the chat. It is given
    // the `message`. Without one, the row is a line of the system's.
    void offerRow(const QString &kind, const QUrl &view) { m_rows.insert(kind, view); }
    Q_INVOKABLE QString rowView(const QString &kind) const { return m_rows.value(kind).toString(); }

private:
    QHash<QString, Open> m_doors;
    QHash<QString, QUrl> m_rows;
};
