import QtQuick

// The keys by which people go back.
Shortcut { sequences: ["Back", "Alt+Left"] }
