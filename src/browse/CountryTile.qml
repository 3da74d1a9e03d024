import QtQuick
import Tavu.Browse
import Tavu.Ui

// A country in a narrow window. The tiles appear one after the other.
Pressable {
    id: tile

    required property int index
    required property bool isLate // appears without animation, as the user scrolls to it
    required property string code // empty for all countries
    required property int roomCount
    required property int onlineCount
    readonly property bool isAll: code === ""
    readonly property color accent: isAll ? Theme.primaryColor : Theme.isDarkTheme ? "#94A3B8" : "#64748B"

    radius: 16
    text: CountryNames.of(code)
    opacity: 0
    transform: Translate { id: shift; y: tile.height * 0.08 }

    background: Rectangle {
        radius: tile.radius
        color: Theme.isDarkTheme ? "#1E2530" : tile.isAll ? "#F0F7FF" : "#FFFFFF"
        border.width: tile.isAll ? 2 : 1
        border.color: tile.isAll ? Theme.primaryColor : Theme.isDarkTheme ? "#374151" : "#E2E8F0"

        SoftShadow {
            anchors.fill: parent
            radius: tile.radius
            color: tile.isAll ? Theme.tint(Theme.primaryColor, 0.2) : Theme.isDarkTheme ? "#38000000" : "#0D000000"
            blur: tile.isAll ? 14 : 8
            drop: tile.isAll ? 4 : 2
        }
    }

    CountryLiveBadge {
        id: live

        anchors.right: parent.right
        visible: count > 0
        count: tile.onlineCount
    }
    Column {
        x: 8
        y: live.visible ? 26 : 10
        width: parent.width - 16
        spacing: 6

        FramedCountryFlag {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 58
            height: 40
            inset: 5
            iconSize: 22
            code: tile.code
            accent: tile.accent
        }
        AppText {
            width: parent.width
            text: tile.text
            look: Theme.labelSmall
            font.pixelSize: 11
            font.weight: Font.ExtraBold
            lineHeight: 12
            color: Theme.themeTextColor
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 2
        }
        CountryRoomsBadge {
            width: parent.width
            count: tile.roomCount
        }
    }

    Component.onCompleted: if (isLate) entrance.complete()

    SequentialAnimation {
        id: entrance

        running: true

        PauseAnimation { duration: tile.index % 12 * 28 }
        ParallelAnimation {
            NumberAnimation { target: tile; property: "opacity"; to: 1; duration: 420; easing.type: Easing.OutQuad }
            NumberAnimation { target: shift; property: "y"; to: 0; duration: 420; easing.type: Easing.OutCubic }
        }
    }
}
