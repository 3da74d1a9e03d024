import QtQuick
import Tavu.Activities
import Tavu.Ui

// One hint. It slides into its place and glows there until it disappears.
Loader {
    id: place

    required property EntryHint hint
    required property int look // a Tavu.EntryHintTheme (base/Enumerations.h)
    property bool isSecond: false // appears a moment after the hint above it

    width: parent.width
    active: hint.isShown
    visible: active

    sourceComponent: GradientBox {
        id: card

        readonly property bool isDark: Theme.isDarkTheme
        readonly property bool isWheel: place.look === Tavu.EntryHintTheme.LuckyWheel
        readonly property color accent: isWheel ? "#FFB300" : "#5B8DEF"
        readonly property color titleColor: isWheel ? (isDark ? "#FFE082" : "#8A6508") : (isDark ? "#90CAF9" : "#1565C0")
        readonly property color ink: isWheel ? (isDark ? "#FFECB3" : "#6D4C41") : (isDark ? "#BBDEFB" : "#37474F")
        readonly property real glow: 0.35 + 0.35 * pulse.strength

        implicitHeight: Math.max(48, words.height) + 24
        radius: 20
        colors: isWheel ? (isDark ? ["#4A3728", "#2D1F14"] : ["#FFF8E7", "#FFE8B0"])
                        : (isDark ? ["#1A2744", "#121A2E"] : ["#EEF4FF", "#D6E4FF"])
        opacity: 0
        transform: Translate { id: shift }

        SequentialAnimation {
            running: true

            PauseAnimation { duration: place.isSecond ? 140 : 0 }
            ParallelAnimation {
                NumberAnimation { target: card; property: "opacity"; to: 1; duration: 520; easing.type: Easing.OutSine }
                NumberAnimation { target: shift; property: "y"; from: -0.55 * card.height; to: 0; duration: 520; easing.type: Easing.OutCubic }
                NumberAnimation {
                    target: card
                    property: "scale"
                    from: 0.88
                    to: 1
                    duration: 520
                    easing.type: Easing.OutElastic
                    easing.period: 0.4
                }
            }
        }
        Eye { id: eye; anchors.fill: parent }
        Binding { target: place.hint; property: "isSeen"; value: eye.seen && !Dialogs.isOpen }
        MouseArea { anchors.fill: parent } // keeps clicks from reaching what lies below
        Pulse { id: pulse; anchors.fill: parent; visible: !Dialogs.isOpen } // its time stands still behind a dialog
        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: card.radius
            blur: 20
            drop: 6
            color: Theme.tint(card.isWheel ? "#FFB300" : "#448AFF", 0.35 * card.glow)
        }
        Rectangle {
            anchors.fill: parent
            radius: card.radius
            color: "transparent"
            border.width: 1.2
            border.color: Theme.tint(card.accent, 0.5 * card.glow + 0.2)
        }
        GradientBox {
            id: tile

            anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter }
            width: 48
            height: 48
            radius: 14
            colors: card.isWheel ? ["#FFD54F", "#FFB300"] : ["#82B1FF", "#5B8DEF"]
            scale: 1 + 0.06 * pulse.strength

            AppIcon {
                anchors.centerIn: parent
                icon: card.isWheel ? "casino" : "mic"
                color: "#FFFFFF"
                rotation: card.isWheel ? 180 * pulse.strength : 0
            }
        }
        Column {
            id: words

            anchors { left: tile.right; right: close.left; leftMargin: 12; rightMargin: 6; verticalCenter: parent.verticalCenter }
            spacing: 6

            Rectangle {
                anchors.left: parent.left // where the text begins
                width: Math.min(parent.width, Math.ceil(title.implicitWidth) + 16)
                height: title.height + 6
                radius: 8
                color: Theme.tint(card.accent, 0.15)

                AppText {
                    id: title

                    x: 8
                    width: parent.width - 16
                    text: place.hint.title
                    look: Theme.labelMedium
                    font.weight: Font.Bold
                    color: card.titleColor
                    maximumLineCount: 1
                }
            }
            AppText {
                width: parent.width
                text: place.hint.text
                font.weight: Font.Medium
                color: card.ink
                maximumLineCount: 6
            }
        }
        IconButton {
            id: close

            anchors { right: parent.right; top: parent.top; margins: 6 }
            icon.name: "close"
            iconSize: 18
            text: Tr.t("lucky_wheel.entry_hint_close")
            color: Theme.tint(card.ink, 0.6)
            onClicked: place.hint.dismissEntryHint()
        }
    }
}
