// The doors between features. A feature offers to open what is its own (a profile, the gift picker), and says how menus
// show it and for whom it is open now:
//
//     openers.offer("send_gift", {.icon = "card-giftcard", .color = 0xE91E63, .text = "gifts.send",
//                                 .isOpen = [this](const QVariantMap &who) { return hasWallet(who["identity"]); }},
//                   [this](const QVariantMap &who) { showPicker(who); });
//
// Other features know only the door's name. A menu names the doors that it shows, and leaves out those that are closed.
#pragma once

#include "base/AppWide.h"

#include <QColor>
#include <QHash>
#include <QMap>
#include <QUrl>
#include <QVariantMap>

#include <functional>

struct DoorEntry {
    enum State { Idle, Active, Muted }; // Active: it is going on. Muted: staff have taken it from the user

    QString icon = {};
    QColor color = {};
    QString text = {}; // its key; a menu may word it in its own way
    State state = Idle;
    std::function<bool(const QVariantMap &values)> isOpen = {}; // now, and for those values; without it always
    std::function<void(DoorEntry &shown, const QVariantMap &values)> adapt = {}; // changes the values above
    std::function<void(const QVariantMap &values)> hold = {}; // what a long press does while it is active
};

class Openers : public QObject, public AppWide<Openers>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(int changes READ changes NOTIFY changed) // for Doors.qml, by which views follow the doors
    Q_PROPERTY(QList<QUrl> layers READ layers CONSTANT)

public:
    using Open = std::function<void(const QVariantMap &values)>;

    explicit Openers(QObject *parent) : QObject(parent) {}

    // At start, before there are views.
    void offer(const QString &door, const DoorEntry &entry, Open open)
    {
        m_doors.insert(door, {entry, std::move(open)});
    }
    void offer(const QString &door, Open open) { offer(door, {}, std::move(open)); }

    // To be called when `isOpen` or `adapt` of some door may give another answer.
    void update()
    {
        ++m_changes;
        Q_EMIT changed();
    }

    // How a menu shows it; nothing when it isn't open.
    std::optional<DoorEntry> entry(const QString &door, const QVariantMap &values = {}) const;
    Q_INVOKABLE bool offers(const QString &door, const QVariantMap &values = {}) const
    {
        return entry(door, values).has_value();
    }
    int changes() const { return m_changes; }
    Q_INVOKABLE void open(const QString &door, const QVariantMap &values = {}) const;
    void hold(const QString &door, const QVariantMap &values = {}) const;

    // The view of a kind of chat row (ChatMessage::systemMessageType) that a feature writes into the chat. It is given
    // the `message`, with the feature's own `data`. Without one, the row is a line of the system's.
    void offerRow(const QString &kind, const QUrl &view) { m_rows.insert(kind, view); }
    Q_INVOKABLE QString rowView(const QString &kind) const { return m_rows.value(kind).toString(); }

    // A view over the room's content, above those with a lower number (RoomScreen.qml names them). It fills the place
    // and takes neither pointer nor keyboard, unless something in it asks for them.
    void offerLayer(int order, const QUrl &view) { m_layers.insert(order, view); }
    QList<QUrl> layers() const { return m_layers.values(); }
    Q_INVOKABLE int layerOrder(const QUrl &view) const { return m_layers.key(view); }

Q_SIGNALS:
    void changed();

private:
    struct Door {
        DoorEntry entry;
        Open open;
    };

    int m_changes = 0;
    QHash<QString, Door> m_doors;
    QHash<QString, QUrl> m_rows;
    QMap<int, QUrl> m_layers;
};
