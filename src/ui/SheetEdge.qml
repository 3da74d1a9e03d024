pragma Singleton
import QtQuick

// How much of the window's lower edge an open sheet takes. Notices lie above it, not on what it offers.
QtObject { property real height: 0 }
