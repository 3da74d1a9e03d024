/*
 * Keeps which tab of the control panel is open and owns the object behind it. The constructor
 * subscribes to the dashboard records, the user's rights and the room's theme, then asks for the
 * records. The list of tabs isn't stored but worked out from the user's present rights whenever it
 * is needed. open() swaps the tab and its object, both when a tab is chosen and when
 * followRights() moves the user off one he may no longer open.
 */
#include "AdminPanel.h"

AdminPanel::AdminPanel(const Ui &ui, ServiceApi &api, RoomController &room, const Stay<PanelActions> &actions,
                       const Stay<RoomChanges> &changes, const Stay<RoomSongs> &songs,
                       const Stay<RoomAssistant> &assistant, const UnsavedForms &unsaved)
    : m_dashboard(ui, actions), m_needs{ui, api, room, actions, changes, songs, assistant, m_dashboard, unsaved}
{
    connect(&m_dashboard, &AdminDashboardStore::changed, this, &AdminPanel::loadingChanged);
    connect(room.localUser(), &LocalUser::changed, this, &AdminPanel::followRights);
    connect(room.chatTemplate(), &ChatTemplate::changed, this, &AdminPanel::accentChanged);
    // Comes after the connections, so that a signal sent while the request starts isn't missed.
    reload();
}

QVariantList AdminPanel::tabs() const
{
    QVariantList shown;
    const auto tabs = visibleAdminTabs(*m_needs.room.localUser());
    for (const AdminPanelTab &tab : tabs) {
        shown << QVariantMap{
            {"id", tab.id}, {"text", m_needs.ui.text("admin.tab_" + tab.id)}, {"icon", tab.icon}, {"color", tab.color}};
    }
    return shown;
}

QString AdminPanel::adminTabTitle() const
{
    return m_needs.ui.text(m_open.id.isEmpty() ? "admin.control_panel" : "admin.tab_" + m_open.id);
}

QString AdminPanel::roomLine() const
{
    // A number below 1 isn't shown: the line stays empty.
    const qint64 number = m_needs.room.roomNumber();
    return number < 1 ? QString() : m_needs.ui.text("admin.room_number", {{"number", number}});
}

void AdminPanel::open(const QString &id)
{
    // The id is looked up only among the tabs that the user may open. An empty id, an unknown one
    // and one that he has no right to all end the same way: m_open is blank, there is no object,
    // and the list of tabs shows. Opening the tab that is already open makes a new object for it.
    const auto tabs = visibleAdminTabs(*m_needs.room.localUser());
    const auto tab = std::find_if(tabs.begin(), tabs.end(), [&](const AdminPanelTab &each) { return each.id == id; });
    m_open = tab == tabs.end() ? AdminPanelTab() : *tab;
    // The old tab's view still uses its object until `changed` has replaced the view.
    const auto before = std::exchange(m_content, m_open.make ? m_open.make(m_needs) : nullptr).release();
    Q_EMIT changed();
    if (before)
        before->deleteLater();
}

// When the user loses the right to see the open tab, the first of his other tabs opens.
void AdminPanel::followRights()
{
    const auto tabs = visibleAdminTabs(*m_needs.room.localUser());
    const bool isOpen =
        std::any_of(tabs.begin(), tabs.end(), [this](const AdminPanelTab &tab) { return tab.id == m_open.id; });
    // `changed` is sent even when the open tab stays, since other tabs may have come or gone. If
    // "bans" is lost and "info" is the first one left, "info" opens; with none left, the empty id
    // leads back to the list.
    if (m_open.id.isEmpty() || isOpen)
        Q_EMIT changed();
    else
        open(tabs.isEmpty() ? QString() : tabs.first().id);
}
