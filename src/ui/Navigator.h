// The pages of the window, one above the other. The root view shows them; whoever needs another page says so
// here, by the name of its route.
#pragma once

#include "base/AppWide.h"

#include <QHash>
#include <QUrl>
#include <QVariantMap>

class Navigator : public QObject, public AppWide<Navigator>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    // The home screen's route. It has this name because users sign in there; who has signed in sees the same screen.
    static inline const QString home = "/login";

    explicit Navigator(QObject *parent) : QObject(parent) {}

    // To be called at the program's start. A name that is not in the table opens the home screen.
    void addRoute(const QString &route, const QUrl &page) { m_pages.insert(route, page); }
    QUrl page(const QString &route) const { return m_pages.value(route, m_pages.value(home)); }

    QString route() const { return m_routes.isEmpty() ? QString() : m_routes.last(); }
    int depth() const { return int(m_routes.size()); }
    bool holds(const QString &route) const { return m_routes.contains(route); }

    // The values are the page's properties.
    void push(const QString &route, const QVariantMap &values = {});
    Q_INVOKABLE void pop(); // the last page stays
    // Closes that page and all above it. Where it was the first, the home screen opens.
    void close(const QString &route);
    // Opens the page in place of the top one, or of all.
    void replace(const QString &route, const QVariantMap &values = {});
    Q_INVOKABLE void restart(const QString &route, const QVariantMap &values = {});

Q_SIGNALS:
    void routeChanged();
    void pushed(const QUrl &page, const QVariantMap &values);
    void popped();
    void replaced(const QUrl &page, const QVariantMap &values);
    void restarted(const QUrl &page, const QVariantMap &values);

private:
    QHash<QString, QUrl> m_pages;
    QStringList m_routes;
};
