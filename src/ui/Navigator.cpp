/*
 * Keeps the stack of route names and tells the view by signals what to show. The list changes
 * before a signal goes out, so listeners already find the new route.
 */
#include "Navigator.h"

void Navigator::push(const QString &route, const QVariantMap &values)
{
    m_routes << route;
    Q_EMIT pushed(page(route), values);
    Q_EMIT routeChanged();
}

void Navigator::pop()
{
    if (m_routes.size() < 2)
        return;
    m_routes.removeLast();
    Q_EMIT popped();
    Q_EMIT routeChanged();
}

void Navigator::close(const QString &route)
{
    // From A, B, C, closing B leaves A. Closing A pops down to A, which can't be popped, so home
    // replaces it.
    while (holds(route) && depth() > 1)
        pop();
    if (holds(route))
        restart(home);
}

void Navigator::replace(const QString &route, const QVariantMap &values)
{
    if (!m_routes.isEmpty())
        m_routes.removeLast();
    m_routes << route;
    Q_EMIT replaced(page(route), values);
    Q_EMIT routeChanged();
}

void Navigator::restart(const QString &route, const QVariantMap &values)
{
    m_routes = {route};
    Q_EMIT restarted(page(route), values);
    Q_EMIT routeChanged();
}
