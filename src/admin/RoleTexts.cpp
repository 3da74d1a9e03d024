#include "RoleTexts.h"

QString roleLabel(const Translations &texts, int role)
{
    static const QHash<int, QString> names{
        {1, "member"},           {2, "admin"}, {3, "admin_f"}, {4, "supervisor_blue"},
        {5, "supervisor_green"}, {9, "root"},  {10, "master"}};
    return texts.text("error.role_" + names.value(role, "visitor"));
}
