import QtQuick
import Tavu.Ui

// Actions side by side, which share the width equally. Each is {id, icon, label, color}, and may have `isReady` and
// `isActive`.
Row {
    id: row

    required property var actions
    property int columns: actions.length // a larger number leaves a gap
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

        model: row.actions.length // not the actions: when they change, a tile that is pressed stays

        QuickActionTile {
            required property int index
            readonly property var modelData: row.actions[index]

            width: (row.width - (row.columns - 1) * row.spacing) / row.columns
            height: row.tallest
            accent: modelData.color
            icon.name: modelData.icon
            enabled: modelData.isReady ?? true
            active: modelData.isActive ?? false
            text: modelData.label
            onClicked: row.triggered(modelData.id)
        }
    }
}
