/*
 * Runs a table's makers in order, turning a std::exception from one into a warning that names it.
 */
#include "Plugins.h"

#include <QtGlobal>

void Plugins::registerAll(std::span<const Registration> table)
{
    for (const Registration &plugin : table) {
        try {
            plugin.make(*this);
        } catch (const std::exception &failure) {
            qWarning("TAVU: no %s: %s", plugin.name, failure.what());
        }
    }
}
