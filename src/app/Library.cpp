// The library's one exported function, and the views that it brings.
#include "SystemApplication.h"
#include "engine/ViewController.h"

#include <QtQml/qqmlextensionplugin.h>

Q_IMPORT_QML_PLUGIN(Tavu_ServicesPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_UiPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_RoomPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_ChatPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_RoomsPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_AppPlugin)

extern "C" Q_DECL_EXPORT const TavuHostTable *tavu_host_table(uint32_t version)
{
    return ViewController::hostTable(version, SystemApplication::type);
}
