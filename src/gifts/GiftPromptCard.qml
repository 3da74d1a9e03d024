import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Tells why the user can't send the gift yet, and leads to what he can do about it.
Pressable {
    id: card

    required property string actionText // what a click does
    property color accent: GiftColors.gold
    property bool glows: false
    property bool shines: false

    implicitHeight: Math.max(52, label.implicitHeight + 20)
    radius: 14
    ringGap: -2

    contentItem: Item {
        AppIcon {
            id: mark

            anchors.left: parent.left
            anchors.leftMargin: 14
            anchors.verticalCenter: parent.verticalCenter
            icon: card.icon.name
            size: 22
            color: "#FFFFFF"
        }
        AppText {
            id: label

            anchors.left: mark.right
            anchors.right: pill.left
            anchors.margins: 10
            anchors.verticalCenter: parent.verticalCenter
            text: card.text
            font.pixelSize: 13
            color: "#FFFFFF"
        }
        Rectangle {
            id: pill

            anchors.right: parent.right
            anchors.rightMargin: 10
            anchors.verticalCenter: parent.verticalCenter
            width: way.implicitWidth + 24
            height: 30
            radius: 15
            color: "#FFFFFF"

            AppText {
                id: way

                anchors.centerIn: parent
                text: card.actionText
                font.pixelSize: 12
                font.weight: Font.Bold
                color: Theme.blend(card.accent, "#000000", 0.55)
            }
        }
    }
    background: Rectangle {
        radius: card.radius
        gradient: Gradient {
            orientation: Gradient.Horizontal

            GradientStop { position: 0; color: Theme.blend(card.accent, "#000000", 0.5) }
            GradientStop { position: 1; color: Theme.blend(card.accent, "#000000", 0.3) }
        }
        border.width: card.glows ? 2 : 1
        border.color: card.glows ? "#FFD54F" : Theme.tint(card.accent, 0.8)

        SoftShadow {
            anchors.fill: parent
            visible: card.glows
            radius: card.radius
            blur: 18
            drop: 0
            color: "#99FFD54F"
        }
        Pulse { id: pulse; anchors.fill: parent; visible: card.shines }
        Rectangle {
            width: 60
            height: parent.height
            visible: card.shines
            gradient: Gradient {
                orientation: Gradient.Horizontal

                GradientStop { position: 0; color: "#00FFFFFF" }
                GradientStop { position: 0.5; color: "#40FFFFFF" }
                GradientStop { position: 1; color: "#00FFFFFF" }
            }

            // It stays off the round corners.
            x: card.radius + (card.width - 2 * card.radius - 60) * (pulse.time % 2200) / 2200
        }
    }
}
