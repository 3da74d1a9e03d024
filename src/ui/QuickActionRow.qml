import QtQuick
import Tavu.Ui

// Actions side by side, which share the width equally. Each is {id, icon, label, color}.
Row {
    id: row

    required property var actions
    readonly property real tallest: {
        let height = 0
        for (let i = 0; i < tiles.count; ++i)
            height = Math.max(height, tiles.itemAt(i)?.implicitHeight ?? 0)
        return height
    }

    signal triggered(string id)

    spacing: 8
    visible: tiles.count > 0

    Repeater {
        id: tiles

        model: row.actions

        QuickActionTile {
            required property var modelData

            width: (row.width - (tiles.count - 1) * row.spacing) / tiles.count
            height: row.tallest
            accent: modelData.color
            icon.name: modelData.icon
            text: modelData.label
            onClicked: row.triggered(modelData.id)
        }
    }
}
