/*
 * Holds the fixed table of role changes, and decides by fits() which of them can be offered for
 * somebody's present role.
 */
#include "RoleChanges.h"

bool RoleChange::fits(int present) const
{
    // Staff means the range from admin to root, both included. An admin can be offered every
    // change for staff except the one to admin, and a role above root fits no entry.
    const bool isStaff = present >= roles::admin && present <= roles::root;
    // A member can be added as a member again, which renews his entry on the list.
    return isForStaff ? isStaff && present != role : present <= roles::member;
}

const QList<RoleChange> &roleChanges()
{
    using Can = AdminPermissions;
    // Built at the first call and shared afterwards, so references to it stay valid. A null
    // inPanel means that the entry has no id for the panel.
    static const QList<RoleChange> changes{
        {roles::member, false, &Can::canAddAsMember, "add_member", nullptr},
        {roles::admin, false, &Can::canAddAsAdmin, "add_admin", "promote_to_admin"},
        {roles::femaleAdmin, false, &Can::canAddAsFemaleAdmin, "add_female_admin", "promote_to_female_admin"},
        {roles::blueSupervisor, false, &Can::canAddAsBlueAdmin, "add_blue_admin", "promote_to_supervisor_blue"},
        {roles::greenSupervisor, false, &Can::canAddAsSuperAdmin, "add_super_admin", "promote_to_supervisor_green"},
        {roles::member, true, &Can::canDemoteToMember, "demote_member", "demote_to_member"},
        {roles::admin, true, &Can::canChangeToAdmin, "change_admin", "change_to_admin"},
        {roles::femaleAdmin, true, &Can::canChangeToFemaleAdmin, "change_female_admin", "change_to_female_admin"},
        {roles::blueSupervisor, true, &Can::canChangeToBlueAdmin, "change_blue_admin", "change_to_supervisor_blue"},
        {roles::greenSupervisor, true, &Can::canChangeToSuperAdmin, "change_super_admin", "change_to_supervisor_green"},
    };
    return changes;
}
