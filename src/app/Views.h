// Brings the views of all folders into the program that includes it, once.
#pragma once

#include <QtQml/qqmlextensionplugin.h>

Q_IMPORT_QML_PLUGIN(Tavu_ServicesPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_UiPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_RoomPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_ChatPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_RoomScreenPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_RoomsPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_AppPlugin)
