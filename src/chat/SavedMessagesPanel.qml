import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Ui

// The user's saved texts. Its result is the one that he has chosen. He can also edit all of
// them and save them together.
AppPopup {
    id: panel

    property bool isEditing: false
    readonly property color teal: Theme.isDarkTheme ? "#4DB6AC" : "#00796B"
    readonly property bool isReady: SavedMessages.state === SavedMessages.Ready

    function save() {
        const texts = []
        for (let i = 0; i < slots.count; ++i)
            texts.push((slots.itemAt(i) as SavedMessageSlot).written)
        SavedMessages.saveSavedMessages(texts)
    }

    hasChanges: Array.from({length: slots.count}).some((_, i) => (slots.itemAt(i) as SavedMessageSlot)?.isChanged)
    maximumWidth: 400
    height: Math.min(implicitHeight, 550, parent ? parent.height - 32 : 550)
    surfaceColor: Theme.isDarkTheme ? "#2D2D2D" : Theme.themeSchemeColor

    Connections {
        target: SavedMessages
        function onSaved() { panel.isEditing = false }
    }

    background: Rectangle {
        radius: 16
        color: panel.surfaceColor

        SoftShadow { anchors.fill: parent; radius: 16; blur: 32; drop: 10; color: "#4D000000" }
        GradientBox {
            width: parent.width
            height: header.height
            radius: 16
            flatBottom: true
            colors: [Theme.tint(panel.teal, 0.12)]
        }
    }

    contentItem: ColumnLayout {
        spacing: 0
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        RowLayout {
            id: header

            Layout.fillWidth: true
            Layout.preferredHeight: 56
            spacing: 8

            AppIcon { Layout.leftMargin: 16; icon: "sticky-note-2"; color: panel.teal }
            AppText {
                Layout.fillWidth: true
                text: Tr.t("chat.saved_messages.title")
                look: Theme.titleLarge
                color: panel.teal
            }
            IconButton {
                Layout.rightMargin: 8
                visible: panel.isReady
                icon.name: panel.isEditing ? "save" : "edit"
                color: panel.isEditing ? Theme.successColor : panel.teal
                text: Tr.t(panel.isEditing ? "chat.saved_messages.save" : "chat.saved_messages.edit_tooltip")
                onClicked: panel.isEditing ? panel.save() : panel.isEditing = true
            }
        }
        StatePanel {
            Layout.fillWidth: true
            visible: !panel.isReady
            loading: SavedMessages.state === SavedMessages.Loading
            icon: "cloud-off"
            title: loading ? "" : Tr.t("chat.saved_messages.unreachable")
            hasAction: true
            onAction: SavedMessages.reload()
        }
        Flickable {
            Layout.fillWidth: true
            Layout.fillHeight: true
            implicitHeight: contentHeight
            visible: panel.isReady
            contentHeight: column.height
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            T.ScrollBar.vertical: AppScrollBar { isSlim: true } // beside the texts

            Column {
                id: column

                width: parent.width
                padding: 8
                spacing: 4

                Repeater {
                    id: slots

                    model: SavedMessages.texts.length
                    delegate: SavedMessageSlot {
                        id: slot

                        width: column.width - 16
                        isEditing: panel.isEditing
                        accent: panel.teal
                        onChosen: panel.answered(slot.text)
                    }
                }
            }
        }
        AppButton {
            Layout.fillWidth: true
            Layout.margins: 8
            kind: AppButton.Plain
            color: panel.teal
            costsNothing: !panel.isEditing
            text: Tr.t(panel.isEditing ? "chat.saved_messages.cancel" : "chat.saved_messages.close")
            onClicked: panel.isEditing ? panel.isEditing = false : panel.close()
        }
    }
}
