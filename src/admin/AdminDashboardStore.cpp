/*
 * Loads the control panel's data in one reply and shares it among the sections. The store loads
 * again after changes to the records and emits replyChanged; each section then picks out its part
 * by name in take() and lets its own read() judge it. The changed signal is passed on as well, for
 * the state of loading and errors.
 */
#include "AdminDashboardStore.h"

#include "base/Json.h"

AdminDashboardStore::AdminDashboardStore(const Ui &ui, const Stay<PanelActions> &actions)
    : m_ui(ui), m_actions(actions), m_matter(actions->calls().matter("records"))
{
    connect(actions.get(), &PanelActions::changed, this, &AdminDashboardStore::fetchAdminDashboard);
    connect(&ui.changes, &AccountChanges::changed, this, [this](const QString &matter) {
        if (matter.startsWith(m_matter) && !m_ui.changes.isUnderWay(m_matter))
            fetchAdminDashboard();
    });
    connect(actions.get(), &PanelActions::userBanned, this, &AdminDashboardStore::removeOnlineUser);
}

void AdminDashboardStore::fetchAdminDashboard()
{
    m_isLoading = true;
    m_errorText.clear();
    m_loading.restart(load());
    Q_EMIT changed();
}

// What the user has ordered is shown when it is done, also when he has opened the panel anew since.
Task<> AdminDashboardStore::load()
{
    co_await m_ui.changes.settled(m_matter);
    const ApiReply reply = co_await m_actions->calls().postGetAdminDashboard();
    m_isLoading = false;
    if (reply.isSuccess()) {
        m_reply = reply.json;
        Q_EMIT replyChanged();
    } else {
        // The former reply is kept, so the sections go on showing what they had.
        m_errorText = m_ui.text("admin.load_failed");
    }
    Q_EMIT changed();
}

void AdminDashboardStore::removeOnlineUser(const OnlineUser &user)
{
    if (!m_reply || !(*m_reply)["online_users"].isArray())
        return;
    QJsonArray users = (*m_reply)["online_users"].toArray();
    // Runs backwards, so that removing an entry doesn't shift those still to be checked.
    for (qsizetype i = users.size(); i-- > 0;) {
        const OnlineUser each = readOnlineUser(m_ui.texts, users[i].toObject());
        // An id of 0 is not compared, or people without an id would match each other.
        const bool isHisAccount = user.userId > 0 && each.userId == user.userId;
        if (isHisAccount || (isRealCode(user.googleId) && each.googleId == user.googleId))
            users.removeAt(i);
    }
    m_reply->insert("online_users", users);
    m_loading.end(); // an answer from before the ban would bring him back
    m_isLoading = false;
    Q_EMIT replyChanged();
    Q_EMIT changed();
}

DashboardSection::DashboardSection(AdminDashboardStore &store, QString name, QString unreadable)
    : m_store(store), m_name(std::move(name)), m_unreadable(std::move(unreadable))
{}

// For the end of a subclass's constructor, since take() calls its read(). A section created after
// the reply has arrived is filled at once.
void DashboardSection::follow()
{
    connect(&m_store, &AdminDashboardStore::replyChanged, this, &DashboardSection::take);
    connect(&m_store, &AdminDashboardStore::changed, this, &DashboardSection::changed);
    if (m_store.reply())
        take();
}

void DashboardSection::take()
{
    const bool isReadable = read(m_store.reply()->value(m_name));
    // Once known, a section stays known; a later unreadable reply only sets the error text.
    m_isKnown |= isReadable;
    m_errorText = isReadable ? QString() : m_unreadable;
    Q_EMIT changed();
}
