// The library's one exported function, through which the host starts the program.
#include "SystemApplication.h"
#include "engine/ViewController.h"

extern "C" Q_DECL_EXPORT const TavuHostTable *tavu_host_table(uint32_t version)
{
    return ViewController::hostTable(version, SystemApplication::type);
}
