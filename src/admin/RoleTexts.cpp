/*
 * Turns a role's number into its translated name by way of a text key.
 */
#include "RoleTexts.h"

#include "base/Roles.h"

QString roleLabel(const Translations &texts, int role)
{
    static const QHash<int, QString> names{{roles::member, "member"},
                                           {roles::admin, "admin"},
                                           {roles::femaleAdmin, "admin_f"},
                                           {roles::blueSupervisor, "supervisor_blue"},
                                           {roles::greenSupervisor, "supervisor_green"},
                                           {roles::root, "root"},
                                           {roles::master, "master"}};
    // For roles::femaleAdmin the key is "error.role_admin_f". A number that isn't in the table is
    // called a visitor instead of failing.
    return texts.text("error.role_" + names.value(role, "visitor"));
}
