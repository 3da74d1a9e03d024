#include "RoleTexts.h"

QString roleLabel(const Translations &texts, int role)
{
    static const QHash<int, QString> names{
        {1, "member"},           {2, "admin"}, {3, "admin_f"}, {4, "supervisor_blue"},
        {5, "supervisor_green"}, {9, "root"},  {10, "master"}};
    return texts.text("error.role_" + names.value(role, "visitor"));
}

QColor staffRoleColor(int role)
{
    static const QHash<int, QRgb> colors{{1, 0x000000}, {2, 0xF44336}, {3, 0xFF00FB}, {4, 0x2196F3},
                                         {5, 0x4CAF50}, {9, 0xFF9800}, {10, 0xF44336}};
    return QColor::fromRgb(colors.value(role, 0x757575));
}
