import QtQuick
import Tavu.Profile
import Tavu.Ui

// Shows the user's name on its present pattern; a click opens the list of patterns. The name stands at the left in
// every language, as in the list of people.
Pressable {
    id: card

    required property ProfileEditor editor
    readonly property string chosen: editor.form.nameBackground
    readonly property int number: Avatars.nameBackground(chosen)

    implicitHeight: 64
    text: Tr.t("profile.name_bg.picker_title")
    onClicked: picker.open()

    NameBackgroundPicker { id: picker; parent: card.Window.contentItem; editor: card.editor }

    background: Rectangle {
        radius: Theme.radius
        color: Theme.mutedSurfaceColor

        SoftShadow { anchors.fill: parent; visible: card.chosen !== ""; radius: Theme.radius; blur: 8; drop: 2; color: Theme.tint(card.editor.accent, 0.25) }
        Loader {
            anchors.fill: parent
            active: card.number > 0
            sourceComponent: NameBackground { number: card.number; radius: Theme.radius }
        }
        AppIcon {
            anchors.right: parent.right
            anchors.rightMargin: 14
            anchors.verticalCenter: parent.verticalCenter
            visible: card.chosen !== "" && card.number === 0 // a pattern that this version of the program doesn't know
            icon: "broken-image"
            size: 24
            color: Theme.secondaryTextColor
        }
        Rectangle {
            anchors.fill: parent
            radius: Theme.radius
            color: "transparent"
            border.width: card.chosen !== "" ? 2 : 1
            border.color: card.chosen !== "" ? card.editor.accent : Theme.secondaryGrey
        }
    }
    contentItem: Item {
        LayoutMirroring.enabled: false
        LayoutMirroring.childrenInherit: true

        Row {
            anchors.verticalCenter: parent.verticalCenter
            x: 12
            spacing: 10

            IconButton {
                id: clear

                anchors.verticalCenter: parent.verticalCenter
                visible: card.chosen !== ""
                width: visible ? 30 : 0
                height: 30
                iconSize: 16
                icon.name: "close"
                text: Tr.t("profile.name_bg.clear")
                color: "#FFFFFF"
                background: Rectangle { radius: 15; color: "#E53935" }
                onClicked: card.editor.form.nameBackground = ""
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                width: Math.min(Math.ceil(implicitWidth), card.width - 24 - clear.width - (hint.visible ? hint.width + 20 : 10))
                text: '"' + (card.editor.displayName || Tr.t("profile.name_bg.display_name")) + '"'
                look: Theme.titleMedium
                color: card.chosen !== "" ? Theme.themeTextColor : Theme.secondaryTextColor
                wrapMode: Text.NoWrap
            }
            Row {
                id: hint

                anchors.verticalCenter: parent.verticalCenter
                visible: card.chosen === ""
                spacing: 6

                AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "touch-app"; size: 18; color: Theme.secondaryTextColor }
                AppText { text: Tr.t("profile.name_bg.tap_to_select"); look: Theme.bodySmall }
            }
        }
    }
}
