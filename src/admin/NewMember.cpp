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

NewMember::NewMember(const Ui &ui, PanelActions &actions, const QString &actor, const AdminPermissions &may)
    : m_ui(ui), m_actions(&actions), m_calls(actions.calls()), m_records(ui.texts, m_calls), m_actor(actor), m_may(may),
      m_role(roles().value(0).toMap()["role"].toInt())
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
    else if (!m_calls.hasSession())
        m_sending.fail(m_ui.text("error.no_session"));
    else
        m_flows.run(submit(name.trimmed(), id));
}

// The request is sent only once: the service would refuse a repeated one, and the user would believe that nobody was
// added. After a lost answer the list of members shows whether somebody was. As it may already have had another member
// of that name, the accounts are compared.
Task<> NewMember::submit(QString name, qint64 userId)
{
    m_sending.begin();
    QJsonObject more{{"target_user_id", QString::number(userId)}, {"tp", m_role}};
    if (!m_actor.isEmpty())
        more.insert("actor_display_name", encodeB64Text(m_actor));
    if (isStaff())
        more.insert("permissions", newMemberPermissions().toInt());
    const auto before = co_await accountsNamed(name);
    Change change;
    change.send = [this, name, more] { return m_calls.postMemberChange("add_by_name", name, more); };
    change.holds = [this, name, before]() -> Task<std::optional<bool>> {
        const auto now = co_await accountsNamed(name);
        if (!before || !now)
            co_return std::nullopt;
        co_return std::any_of(now->begin(), now->end(), [&](const QString &each) { return !before->contains(each); });
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    const Outcome outcome = Outcome::of(m_ui, result, m_ui.text("admin.member_added_success", {{"name", name}}),
                                        m_ui.text("error.update_failed"));
    if (isClosed()) {
        outcome.tell(m_ui);
        if (m_actions)
            m_actions->markChanged();
    }
    if (outcome.isDone())
        m_sending.succeed(name);
    else
        m_sending.fail(outcome.text);
}

Task<std::optional<QStringList>> NewMember::accountsNamed(QString name) const
{
    const auto members = co_await m_records.members();
    if (!members)
        co_return std::nullopt;
    QStringList accounts;
    for (const RoomMember &member : *members) {
        if (member.displayName == name)
            accounts << member.googleId;
    }
    co_return accounts;
}
