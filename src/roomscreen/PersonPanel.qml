import QtQuick
import Tavu.RoomScreen
import Tavu.Ui

// The panel with what the user can do with somebody. Its result is the id of the chosen entry.
FloatingPanel {
    id: panel

    expectedHeight: PeopleMenus.isStaffToCome ? 280 : 0

    Repeater {
        // Only the number of sections, because with the list as model each change would create all entries anew, and
        // the keyboard would lose its place.
        model: PeopleMenus.sections.length

        Column {
            id: section

            required property int index
            readonly property var modelData: PeopleMenus.sections[index] ?? {id: "", title: "", icon: "", color: "transparent", isList: true, actions: []}
            readonly property bool folds: modelData.icon !== ""
            readonly property bool isOpen: !folds || PeopleMenus.unfolded === modelData.id

            width: parent?.width ?? 0
            spacing: 8

            AppText {
                width: parent.width
                visible: !section.folds && text !== ""
                text: section.modelData.title
                look: Theme.labelSmall
                font.weight: Font.DemiBold
            }
            FoldingHeader {
                width: parent.width
                visible: section.folds
                accent: section.modelData.color
                icon.name: section.modelData.icon
                text: section.modelData.title
                isOpen: section.isOpen
                onClicked: {
                    const opens = !section.isOpen
                    PeopleMenus.unfolded = opens ? section.modelData.id : ""
                    panel.unfoldedItem = opens ? section : null
                }
            }
            Loader {
                width: parent.width
                visible: section.isOpen
                sourceComponent: !section.isOpen ? null : section.modelData.isList ? list : tiles
            }
            Component {
                id: list

                Rectangle {
                    implicitHeight: rows.height + 16
                    radius: 16
                    color: Theme.blend(Theme.isDarkTheme ? "#1A1F28" : "#F3F6FA", "#667EEA", 0.07)

                    Column {
                        id: rows

                        x: 8
                        y: 8
                        width: parent.width - 16
                        spacing: 6

                        Repeater {
                            model: section.modelData.actions.length

                            QuickActionListRow {
                                required property int index
                                readonly property var modelData: section.modelData.actions[index]

                                width: rows.width
                                accent: modelData.color
                                icon.name: modelData.icon
                                text: modelData.label
                                enabled: modelData.isReady
                                onClicked: panel.answered(modelData.id)
                            }
                        }
                    }
                }
            }
            Component {
                id: tiles

                // More than three entries, and those of a section that unfolds, stand two in a row.
                Column {
                    id: grid

                    readonly property var actions: section.modelData.actions
                    readonly property int inRow: section.folds || actions.length > 3 ? 2 : actions.length

                    spacing: 8

                    Repeater {
                        model: Math.ceil(grid.actions.length / grid.inRow)

                        QuickActionRow {
                            required property int index

                            width: grid.width
                            actions: grid.actions.slice(index * grid.inRow, (index + 1) * grid.inRow)
                            columns: section.folds ? grid.inRow : actions.length
                            onTriggered: id => panel.answered(id)
                        }
                    }
                }
            }
        }
    }
}
