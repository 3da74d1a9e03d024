// The rights that a member of the staff is choosing for somebody. The editor only returns them; the caller sends them.
#pragma once

#include "admin/PermissionCatalog.h"
#include "ui/DialogState.h"

class PermissionEditor : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made for each opening")
    // The person whose rights these are; empty for a new member whose name hasn't been typed yet.
    Q_PROPERTY(QString name READ name CONSTANT)
    // Each {text, icon, color, entries}; an entry is {bit, text, icon}
    Q_PROPERTY(QVariantList groups READ groups CONSTANT)
    Q_PROPERTY(int mask READ mask NOTIFY changed)
    Q_PROPERTY(bool hasAll READ hasAll NOTIFY changed)

public:
    PermissionEditor(const Ui &ui, const QString &name, int role, Permissions mask)
        : m_ui(ui), m_name(name), m_role(role), m_mask(normalizePermissionMask(role, mask))
    {}

    // Returns nothing when the user cancels.
    static Task<std::optional<Permissions>> openPermissionEditor(const Ui &ui, QString name, int role,
                                                                 Permissions mask);

    const QString &name() const { return m_name; }
    QVariantList groups() const;
    int mask() const { return m_mask.toInt(); }
    bool hasAll() const { return (m_mask & maxPermissionMaskForRole(m_role)) == maxPermissionMaskForRole(m_role); }

    Q_INVOKABLE void set(int bit, bool isOn);
    Q_INVOKABLE void toggleAll();

Q_SIGNALS:
    void changed();

private:
    void take(Permissions mask);

    const Ui &m_ui;
    const QString m_name;
    const int m_role;
    Permissions m_mask;
};
