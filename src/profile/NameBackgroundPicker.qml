import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// Lets a premium member choose one of the hundred patterns behind his name.
AppPopup {
    id: picker

    required property ProfileEditor editor
    readonly property int chosen: Avatars.nameBackground(editor.form.nameBackground)

    width: parent ? Math.max(320, Math.min(520, 0.94 * parent.width)) : 520
    height: parent ? Math.min(parent.height - 32, Math.max(420, Math.min(680, 0.72 * parent.height))) : 420

    background: Rectangle {
        radius: 20
        color: Theme.isDarkTheme ? "#151A24" : "#F3F5F8"

        SoftShadow { anchors.fill: parent; radius: 20; blur: 28; drop: 10; color: "#4D000000" }
    }

    contentItem: Item {
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        ProfileBand {
            id: header

            width: parent.width
            height: 60
            accent: picker.editor.accent

            IconButton {
                id: close

                anchors.right: parent.right
                anchors.rightMargin: 12
                anchors.verticalCenter: parent.verticalCenter
                icon.name: "close"
                text: Tr.t("profile.header.close_tooltip")
                color: "#FFFFFF"
                onClicked: picker.close()
            }
            AppText {
                anchors.left: parent.left
                anchors.leftMargin: 16
                anchors.right: close.left
                anchors.rightMargin: 8
                anchors.verticalCenter: parent.verticalCenter
                text: Tr.t("profile.name_bg.picker_title")
                look: Theme.titleMedium
                color: "#FFFFFF"
                maximumLineCount: 2
            }
        }
        GridView {
            id: grid

            readonly property int columns: picker.width >= 460 ? 3 : 2

            anchors.fill: parent
            anchors.topMargin: header.height
            leftMargin: 15
            rightMargin: 15
            topMargin: 12
            bottomMargin: 12
            cellWidth: Math.floor((width - 30) / columns)
            cellHeight: (cellWidth - 10) * 47 / 213 + 10
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            keyNavigationEnabled: false // the grid's own highlight would hide which pattern has the keyboard
            T.ScrollBar.vertical: AppScrollBar {}
            model: picker.visible ? 100 : 0
            onModelChanged: Qt.callLater(positionViewAtIndex, Math.max(0, picker.chosen - 1), GridView.Center)

            delegate: Pressable {
                id: tile

                required property int index
                readonly property bool isChosen: picker.chosen === index + 1

                width: grid.cellWidth
                height: grid.cellHeight
                padding: 5
                radius: 8
                ringGap: -5
                text: Tr.t("profile.name_bg.number", { n: index + 1 })
                Accessible.role: Accessible.RadioButton
                Accessible.checked: isChosen
                onActiveFocusChanged: {
                    if (activeFocus)
                        grid.positionViewAtIndex(index, GridView.Contain)
                }
                onClicked: {
                    picker.editor.form.nameBackground = `r${index + 1}.png`
                    picker.close()
                }

                contentItem: Item {
                    NameBackground { anchors.fill: parent; number: tile.index + 1; radius: 8 }
                    Rectangle {
                        anchors.fill: parent
                        radius: 8
                        color: Theme.tint(picker.editor.accent, tile.isChosen ? 0.45 : tile.hovered ? 0.12 : 0)
                        border.width: tile.isChosen ? 2 : 1
                        border.color: tile.isChosen ? picker.editor.accent : Theme.isDarkTheme ? "#1AFFFFFF" : "#E0E4EA"
                    }
                    AppIcon { anchors.centerIn: parent; visible: tile.isChosen; icon: "check"; size: 22; color: "#FFFFFF" }
                }
            }
        }
    }
}
