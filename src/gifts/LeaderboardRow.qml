import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Somebody on the leaderboard. The row stands the same way round in every language.
Pressable {
    id: row

    required property rankedGiver person
    required property int index
    property bool isLate: false // appears without animation, as somebody scrolls to it
    readonly property bool isLarge: person.isOnPodium
    readonly property rankColors colors: person.colors
    readonly property real side: isLarge ? 48 : 40
    property real entered: isLate ? 1 : 0 // how far its entrance animation is, from 0 to 1

    implicitHeight: content.height + (isLarge ? 14 : 12) + 10
    radius: isLarge ? 18 : 16
    ringGap: -2
    opacity: Math.min(1, Math.max(0, entered * 2))
    text: person.name
    Accessible.description: person.rank + ", " + person.credits
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true
    onClicked: {
        menu.entries = Leaderboard.menuOf(person)
        if (menu.entries.length > 0)
            menu.toggle(row, width - menu.width - 8, 8)
    }
    transform: [
        Translate { id: rise; y: row.isLate ? 0 : 36 },
        Scale { id: growth; origin.x: row.width / 2; origin.y: row.height / 2; xScale: row.isLate ? 1 : 0.88; yScale: xScale }
    ]

    component Spring: NumberAnimation {
        duration: 680
        easing.type: Easing.OutElastic
        easing.period: 0.4
    }
    SequentialAnimation {
        running: !row.isLate

        PauseAnimation { duration: 60 * row.index }
        ParallelAnimation {
            NumberAnimation { target: row; property: "entered"; to: 1; duration: 680 }
            Spring { target: rise; property: "y"; to: 0 }
            Spring { target: growth; property: "xScale"; to: 1 }
            NumberAnimation {
                target: badge
                property: "rotation"
                from: -10
                to: 0
                duration: 680
                easing.type: Easing.BezierSpline
                easing.bezierCurve: [0.175, 0.885, 0.32, 1.275, 1, 1]
            }
        }
    }

    EntryMenu {
        id: menu

        width: 220
        surfaceColor: "#2A2345"
        ink: "#FFFFFF"
        onChosen: door => Leaderboard.open(door, row.person)
    }
    Pulse { id: pulse; anchors.fill: parent }

    background: Item {
        SoftShadow {
            anchors.fill: parent
            anchors.topMargin: 6
            radius: row.radius
            blur: 20
            drop: 8
            color: Theme.tint(row.colors.glow, 0.22)
        }
        GradientBox {
            anchors.fill: parent
            radius: row.radius
            colors: [Theme.tint("#FFFFFF", row.colors.glass + 0.04), Theme.tint("#FFFFFF", row.colors.glass - 0.03)]
            borderWidth: 1.2
            borderColor: Theme.tint(row.colors.accent, row.hovered ? 0.85 : 0.55)
        }
    }

    Column {
        id: content

        x: 14
        y: row.isLarge ? 14 : 12
        width: parent.width - 28
        spacing: 10

        Item {
            width: parent.width
            height: Math.max(row.side, texts.height)

            Loader {
                id: face

                anchors.verticalCenter: parent.verticalCenter
                width: row.side
                height: row.side
                sourceComponent: Avatars.isPicture(row.person.picture) ? picture : letter
            }
            Column {
                id: texts

                anchors.left: face.right
                anchors.leftMargin: 12
                anchors.right: parent.right
                anchors.rightMargin: 52
                anchors.verticalCenter: parent.verticalCenter
                spacing: 4

                AppText {
                    width: parent.width
                    text: row.person.name
                    font.pixelSize: row.isLarge ? 17 : 15
                    font.weight: Font.ExtraBold
                    color: "#FFFFFF"
                    maximumLineCount: 2
                }
                Row {
                    id: facts

                    readonly property real fontSize: row.isLarge ? 12 : 11

                    spacing: 8

                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        width: Math.min(Math.ceil(implicitWidth), texts.width - amount.width - 8 - (own.visible ? own.width + 8 : 0))
                        text: row.person.level
                        font.pixelSize: facts.fontSize
                        color: "#99FFFFFF"
                        maximumLineCount: 2
                    }
                    Row {
                        id: amount

                        anchors.verticalCenter: parent.verticalCenter
                        spacing: 2

                        AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "toll"; size: facts.fontSize + 2; color: "#FBBF24" }
                        AppText {
                            anchors.verticalCenter: parent.verticalCenter
                            text: row.person.credits
                            font.pixelSize: facts.fontSize
                            font.weight: Font.Bold
                            color: "#E6FFFFFF"
                        }
                    }
                    Rectangle {
                        id: own

                        anchors.verticalCenter: parent.verticalCenter
                        width: you.implicitWidth + 14
                        height: 18
                        visible: row.person.isOwn
                        radius: 9
                        color: "#33FFFFFF"

                        AppText {
                            id: you

                            anchors.centerIn: parent
                            text: Tr.t("gifts.leaderboard.you")
                            font.pixelSize: 10
                            font.weight: Font.Bold
                            color: "#FFFFFF"
                        }
                    }
                }
            }
        }
        LeaderboardShareBar {
            width: parent.width
            share: row.person.share
            colors: row.colors
            strength: pulse.strength
        }
    }
    LeaderboardRankBadge {
        id: badge

        anchors.right: parent.right
        anchors.rightMargin: 10
        y: row.isLarge ? 6 : 10
        person: row.person
    }

    Component { id: picture; AvatarImage { source: row.person.picture; size: row.side; radius: size / 2; plainPlaceholder: true } }
    Component {
        id: letter

        GradientBox {
            radius: width / 2
            colors: ["#7C3AED", "#EC4899"]
            direction: GradientBox.Horizontal
            borderWidth: 2
            borderColor: "#4DFFFFFF"

            AppText {
                anchors.centerIn: parent
                text: Avatars.nameInitial(row.person.name)
                font.pixelSize: row.side * 0.38
                font.weight: Font.Black
                color: "#FFFFFF"
            }
        }
    }
}
