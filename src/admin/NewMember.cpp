#include "NewMember.h"

#include "admin/PermissionEditor.h"
#include "admin/RoleTexts.h"
#include "base/Json.h"
#include "base/Numbers.h"
#include "ui/Theme.h"

namespace {

struct Option {
    int role;
    bool AdminPermissions::*needs;
};
const QList<Option> options{
    {roles::member, &AdminPermissions::canAddAsMember},
    {roles::admin, &AdminPermissions::canAddAsAdmin},
    {roles::femaleAdmin, &AdminPermissions::canAddAsFemaleAdmin},
    {roles::blueSupervisor, &AdminPermissions::canAddAsBlueAdmin},
    {roles::greenSupervisor, &AdminPermissions::canAddAsSuperAdmin},
};

} // namespace

NewMember::NewMember(const Ui &ui, const ModerationCalls &calls, const QString &actor, const AdminPermissions &may)
    : m_ui(ui), m_orders(ui, calls), m_matter(calls.matter("records/add")), m_hasSession(calls.hasSession()),
      m_actor(actor), m_may(may), m_role(roles().value(0).toMap()["role"].toInt())
{}

QVariantList NewMember::roles() const
{
    QVariantList offered;
    for (const Option &option : options) {
        if (m_may.*option.needs)
            offered << QVariantMap{{"role", option.role},
                                   {"text", roleLabel(m_ui.texts, option.role)},
                                   {"color", Theme::roleColor(option.role)}};
    }
    return offered;
}

void NewMember::selectNewMemberRole(int role)
{
    m_role = role;
    m_custom.reset();
    m_sending.forgetError();
    Q_EMIT changed();
}

void NewMember::customizeNewMemberPermissions(const QString &name)
{
    m_flows.run([this, name]() -> Task<> {
        const auto mask = co_await PermissionEditor::openPermissionEditor(m_ui, name, m_role, newMemberPermissions());
        if (!mask)
            co_return;
        m_custom = mask;
        Q_EMIT changed();
    });
}

void NewMember::submitAddMember(const QString &name, const QString &userId)
{
    const qint64 id = readWholeNumber(userId.trimmed()).value_or(0);
    if (m_sending.isRunning())
        return;
    if (name.trimmed().isEmpty())
        m_sending.fail(m_ui.text("admin.enter_member_name"));
    else if (id < 1)
        m_sending.fail(m_ui.text("admin.member_user_id_required"));
    else if (!m_hasSession)
        m_sending.fail(m_ui.text("error.no_session"));
    else
        m_flows.run(submit(name.trimmed(), id));
}

// He reads in the sheet why it failed, and in a notice when he has closed it.
Task<> NewMember::submit(QString name, qint64 userId)
{
    m_sending.begin();
    QJsonObject more{{"target_user_id", QString::number(userId)}, {"tp", m_role}};
    if (!m_actor.isEmpty())
        more.insert("actor_display_name", encodeB64Text(m_actor));
    if (isStaff())
        more.insert("permissions", newMemberPermissions().toInt());
    const auto add = [orders = m_orders, name, more] { return orders.add(name, more); };
    const auto tell = [ui = m_ui, sheet = QPointer(this)](const Outcome &outcome) {
        if (!sheet || outcome.isDone())
            outcome.tell(ui);
    };
    const Outcome outcome = co_await m_ui.changes.run<Outcome>(m_matter, add, tell);
    if (outcome.isDone())
        m_sending.succeed(name);
    else
        m_sending.fail(outcome.text);
}
