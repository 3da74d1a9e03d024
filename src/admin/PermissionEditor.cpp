/*
 * Lets the user choose rights for one role in a dialog and returns them as a mask. Both ways to
 * change the mask end in take(), which normalizes it for the role before it emits changed(), so
 * QML never reads a raw one after that signal.
 */
#include "PermissionEditor.h"

Task<std::optional<Permissions>> PermissionEditor::openPermissionEditor(const Ui &ui, QString name, int role,
                                                                        Permissions mask)
{
    auto editor = std::make_unique<PermissionEditor>(ui, name, role, mask);
    const auto answer = co_await DialogState::show(ui, "PermissionEditorDialog", "editor", std::move(editor));
    // No answer means cancelled, while an answer of 0 means that all rights were taken away.
    co_return answer ? std::optional(normalizePermissionMask(role, Permissions::fromInt(answer->toInt())))
                     : std::nullopt;
}

QVariantList PermissionEditor::groups() const
{
    QVariantList groups;
    const auto catalog = permissionCatalogForRole(m_role);
    for (const PermissionGroup &group : catalog) {
        QVariantList entries;
        for (const PermissionEntry &entry : group.entries) {
            entries << QVariantMap{
                {"bit", int(entry.bit)}, {"icon", entry.icon}, {"text", m_ui.text("permissions." + entry.key)}};
        }
        groups << QVariantMap{{"text", m_ui.text("permissions.group_" + group.name)},
                              {"icon", group.icon},
                              {"color", group.color},
                              {"entries", entries}};
    }
    return groups;
}

void PermissionEditor::set(int bit, bool isOn)
{
    take(m_mask.setFlag(Permission(bit), isOn));
}

void PermissionEditor::toggleAll()
{
    const Permissions all = maxPermissionMaskForRole(m_role);
    // Only the rights on offer are switched. With 0110 on offer, a mask of 1010 becomes 1110, and
    // the next call makes it 1000, each before take() normalizes it.
    take(hasAll() ? m_mask & ~all : m_mask | all);
}

void PermissionEditor::take(Permissions mask)
{
    m_mask = normalizePermissionMask(m_role, mask);
    Q_EMIT changed();
}
