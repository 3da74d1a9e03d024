import QtQuick
import Tavu.Gifts
import Tavu.Ui

// The owner of the showcase, how many people follow and like it, and its totals.
GradientBox {
    id: header

    required property GiftShowcase showcase
    property real hidden: 0 // how much of the part below the buttons has scrolled away
    readonly property real leastHeight: 48 // the buttons' height, which never scrolls away
    readonly property real fullHeight: isNarrow ? 228 : 164
    readonly property bool isNarrow: width < 336 + tiles.count * 100 // the totals then stand below the name
    readonly property ShowcasePeople people: showcase.people
    readonly property var level: showcase.level
    readonly property bool hasLevel: level.text !== undefined

    signal closeClicked
    signal tileClicked(id: string)
    signal peopleClicked(areLikers: bool)

    implicitHeight: fullHeight - hidden
    clip: true
    radius: 20
    flatBottom: true
    colors: Theme.isDarkTheme ? ["#2A1650", "#4C1D95"] : ["#5B21B6", "#7C3AED"]

    Item {
        width: header.width
        height: header.leastHeight

        IconButton {
            x: Tr.rightToLeft ? 8 : header.width - width - 8
            y: 4
            icon.name: "close"
            text: Tr.t("common.close")
            color: "#FFFFFF"
            onClicked: header.closeClicked()
        }
        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 12
            text: Tr.t("gifts.showcase.title")
            look: Theme.titleMedium
            font.weight: Font.Bold
            color: "#FFFFFF"
        }
        Row {
            x: Tr.rightToLeft ? header.width - width - 8 : 8
            y: 4

            IconButton {
                enabled: !header.showcase.isLoading
                icon.name: header.showcase.isLoading ? "" : "refresh"
                text: Tr.t("rooms.refresh")
                color: "#FFFFFF"
                onClicked: header.showcase.reload()

                BusyIndicator { anchors.centerIn: parent; width: 18; height: 18; visible: header.showcase.isLoading; color: "#FFFFFF" }
            }
            FollowButton { visible: !header.showcase.isOwner; people: header.people; likes: false }
            FollowButton { visible: !header.showcase.isOwner; people: header.people; likes: true }
        }
    }
    Item {
        y: header.leastHeight
        width: header.width
        height: header.height - y
        clip: true

        Item {
            id: face

            anchors.left: parent.left
            anchors.leftMargin: 20
            y: -header.hidden
            width: 100
            height: 100

            Arc {
                anchors.fill: parent
                visible: header.hasLevel
                share: 1
                stroke: 4
                color: "#26FFFFFF"
            }
            Arc {
                anchors.fill: parent
                visible: header.hasLevel
                share: header.level.progress ?? 0
                stroke: 4
                color: header.level.color ?? "transparent"
            }
            Rectangle {
                anchors.centerIn: parent
                width: 84
                height: 84
                radius: 42
                color: ({P: "#FFD700", R: "#42A5F5"})[header.showcase.accountType] ?? "#E6FFFFFF" // premium, registered

                Loader {
                    anchors.centerIn: parent
                    width: 78
                    height: 78
                    sourceComponent: Avatars.isPicture(header.showcase.picture) ? picture : person
                }
            }
            Component { id: picture; AvatarImage { source: header.showcase.picture; size: 78; radius: 39 } }
            Component {
                id: person

                Rectangle {
                    radius: 39
                    color: "#6D3FC9"

                    AppIcon { anchors.centerIn: parent; icon: "person"; size: 44; color: "#B3FFFFFF" }
                }
            }
            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                y: parent.height - height + 4
                visible: header.hasLevel
                width: rank.width + 16
                height: 20
                radius: 10
                color: "#1A1128"
                border.color: header.level.color ?? "transparent"

                AppText { id: rank; anchors.centerIn: parent; text: header.level.text ?? ""; font.pixelSize: 11; font.weight: Font.Bold; color: "#FFFFFF" }
            }
        }
        Column {
            anchors.left: face.right
            anchors.leftMargin: 16
            anchors.right: header.isNarrow ? parent.right : sums.left
            anchors.rightMargin: header.isNarrow ? 20 : 12
            anchors.verticalCenter: face.verticalCenter
            spacing: 2

            AppText {
                width: parent.width
                visible: text !== ""
                text: header.showcase.name
                look: Theme.titleLarge
                font.weight: Font.Bold
                color: "#FFFFFF"
                maximumLineCount: 2
            }
            Row {
                anchors.left: parent.left
                spacing: 14

                SocialCount { people: header.people; areLikers: false; onClicked: header.peopleClicked(false) }
                SocialCount { people: header.people; areLikers: true; onClicked: header.peopleClicked(true) }
                Row {
                    height: 28
                    visible: header.hasLevel
                    spacing: 5

                    AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: header.level.icon ?? ""; size: 14; color: header.level.color ?? "transparent" }
                    AppText { anchors.verticalCenter: parent.verticalCenter; text: header.level.name ?? ""; font.pixelSize: 13; font.weight: Font.DemiBold; color: "#FFFFFF" }
                }
            }
        }
        Row {
            id: sums

            anchors.right: parent.right
            anchors.rightMargin: 20
            y: face.y + (header.isNarrow ? 112 : 8)
            spacing: 8

            Repeater {
                id: tiles

                model: header.showcase.tiles

                Pressable {
                    id: tile

                    required property var modelData

                    width: header.isNarrow ? (header.width - 32) / tiles.count - 8 : 92
                    height: header.isNarrow ? 52 : 84
                    enabled: modelData.id !== "earned"
                    text: modelData.text + " " + modelData.value
                    onClicked: header.tileClicked(modelData.id)
                    background: Rectangle { radius: tile.radius; color: tile.hovered ? "#33FFFFFF" : "#1FFFFFFF"; border.color: "#26FFFFFF" }

                    Column {
                        anchors.centerIn: parent
                        width: parent.width - 8

                        AppIcon { anchors.horizontalCenter: parent.horizontalCenter; visible: !header.isNarrow; icon: tile.modelData.icon; size: 18; color: "#E1BEE7" }
                        AppText { width: parent.width; text: tile.modelData.value; look: Theme.titleMedium; font.weight: Font.Bold; color: "#FFFFFF"; horizontalAlignment: Text.AlignHCenter; maximumLineCount: 1 }
                        AppText { width: parent.width; text: tile.modelData.text; look: Theme.labelSmall; color: "#D9FFFFFF"; horizontalAlignment: Text.AlignHCenter; maximumLineCount: 2 }
                    }
                }
            }
        }
    }
}
