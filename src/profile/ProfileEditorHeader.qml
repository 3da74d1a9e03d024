import QtQuick
import Tavu.Profile
import Tavu.Ui

// The coloured band at the top of the editor, with the buttons to close and to save, and the two tabs.
ProfileBand {
    id: header

    required property ProfileEditor editor
    required property int current // the open tab

    signal chosen(tab: int)
    signal closeClicked

    implicitHeight: 116
    accent: editor.accent

    Item {
        anchors.left: parent.left
        anchors.right: parent.right
        anchors.margins: 12
        height: 64

        IconButton {
            id: close

            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "close"
            text: Tr.t("profile.header.close_tooltip")
            color: "#FFFFFF"
            onClicked: header.closeClicked()
        }
        Rectangle {
            id: tile

            anchors.left: parent.left
            anchors.leftMargin: 4
            anchors.verticalCenter: parent.verticalCenter
            width: 40
            height: 40
            radius: 12
            color: "#33FFFFFF"

            AppIcon { anchors.centerIn: parent; icon: "manage-accounts"; size: 22; color: "#FFFFFF" }
        }
        AppText {
            anchors.left: tile.right
            anchors.leftMargin: 12
            anchors.right: end.left
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            text: Tr.t("profile.header.title")
            look: Theme.titleMedium
            font.pixelSize: 17
            font.weight: Font.ExtraBold
            color: "#FFFFFF"
            maximumLineCount: 1
        }
        Item {
            id: end

            anchors.right: close.left
            anchors.verticalCenter: parent.verticalCenter
            width: 40
            height: 40

            IconButton {
                visible: header.editor.isKnown && !header.editor.isSaving
                icon.name: "save"
                text: Tr.t("profile.header.save_tooltip")
                color: "#FFFFFF"
                onClicked: header.editor.saveProfile()
            }
            BusyIndicator {
                anchors.centerIn: parent
                width: 22
                height: 22
                visible: header.editor.isSaving
                color: "#FFFFFF"
            }
        }
    }
    Row {
        id: tabs

        x: 12
        y: 64
        width: parent.width - 24
        height: 40

        Repeater {
            model: [
                { icon: "person", text: Tr.t("profile.tabs.profile") },
                { icon: "photo-library", text: Tr.t("profile.tabs.photos") }
            ]

            Pressable {
                id: tab

                required property int index
                required property var modelData
                readonly property bool isOpen: header.current === index

                width: tabs.width / 2
                height: tabs.height
                text: modelData.text
                ringGap: -2
                Accessible.role: Accessible.PageTab
                Accessible.checked: isOpen
                onClicked: header.chosen(index)

                background: Rectangle {
                    radius: Theme.radius
                    color: Theme.tint("#FFFFFF", tab.isOpen ? 0.22 : tab.hovered ? 0.08 : 0)
                }
                contentItem: Item {
                    Row {
                        anchors.centerIn: parent
                        spacing: 8
                        opacity: tab.isOpen ? 1 : 0.8

                        AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: tab.modelData.icon; size: 20; color: "#FFFFFF" }
                        AppText {
                            anchors.verticalCenter: parent.verticalCenter
                            text: tab.text
                            font.pixelSize: 13
                            font.weight: tab.isOpen ? Font.ExtraBold : Font.DemiBold
                            color: "#FFFFFF"
                        }
                    }
                }
            }
        }
    }
}
