import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Explains to somebody who has earned nothing yet how one earns something, and what for.
AppPopup {
    id: prompt

    property real sway: 0

    component Use: Rectangle {
        id: use

        required property string icon
        required property string text
        required property color accent

        width: (parent.width - 8) / 2
        height: 36
        radius: 10
        color: Theme.tint(accent, 0.12)

        Row {
            anchors.centerIn: parent
            spacing: 6

            AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: use.icon; size: 18; color: Theme.distinct(use.accent) }
            AppText { anchors.verticalCenter: parent.verticalCenter; text: use.text; font.pixelSize: 12; font.weight: Font.Bold; color: Theme.distinct(use.accent) }
        }
    }

    maximumWidth: 380
    x: parent ? Math.round((parent.width - width) / 2) + sway : 0
    padding: 20
    closePolicy: T.Popup.CloseOnEscape
    onOpened: shake.start()

    SequentialAnimation {
        id: shake

        NumberAnimation { target: prompt; property: "sway"; to: -10; duration: 52; easing.type: Easing.InOutQuad }
        NumberAnimation { target: prompt; property: "sway"; to: 10; duration: 104; easing.type: Easing.InOutQuad }
        NumberAnimation { target: prompt; property: "sway"; to: -7; duration: 104; easing.type: Easing.InOutQuad }
        NumberAnimation { target: prompt; property: "sway"; to: 6; duration: 104; easing.type: Easing.InOutQuad }
        NumberAnimation { target: prompt; property: "sway"; to: -3; duration: 104; easing.type: Easing.InOutQuad }
        NumberAnimation { target: prompt; property: "sway"; to: 0; duration: 52; easing.type: Easing.InOutQuad }
    }

    T.Overlay.modal: Rectangle {
        color: "#85000000"
        Behavior on opacity { NumberAnimation { duration: 350 } }
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 500; easing.type: Easing.OutQuad }
        NumberAnimation { property: "scale"; from: 0.72; to: 1; duration: 780; easing.type: Easing.OutElastic; easing.period: 0.4 }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: 300 }
        NumberAnimation { property: "scale"; to: 0.72; duration: 300; easing.type: Easing.InCubic }
    }
    background: Rectangle {
        radius: 24
        color: Theme.isDarkTheme ? "#1A1228" : "#FFFFFF"

        SoftShadow { anchors.fill: parent; radius: 24; blur: 32; drop: 8; color: "#597C3AED" }
    }

    contentItem: Column {
        spacing: 10
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        Item {
            width: parent.width
            height: 120

            Picture {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 120
                height: 120
                asset: "lottie/zero_earnings_gift.json"
                moves: true
            }
            IconButton {
                anchors.right: parent.right
                anchors.rightMargin: -8
                y: -8
                icon.name: "close"
                text: Tr.t("gifts.showcase.zero_earnings_close")
                color: Theme.secondaryTextColor
                onClicked: prompt.close()
            }
        }
        AppText {
            width: parent.width
            text: Tr.t("gifts.showcase.zero_earnings_title")
            look: Theme.titleLarge
            font.weight: Font.Black
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            width: parent.width
            text: Tr.t("gifts.showcase.zero_earnings_subtitle")
            color: Theme.isDarkTheme ? "#B8FFFFFF" : "#5B5675"
            horizontalAlignment: Text.AlignHCenter
        }
        Row {
            width: parent.width
            spacing: 8

            Use { icon: "card-giftcard"; text: Tr.t("gifts.showcase.zero_earnings_chip_gift"); accent: "#EC4899" }
            Use { icon: "stars"; text: Tr.t("gifts.showcase.zero_earnings_chip_points"); accent: "#7C3AED" }
        }
        AppButton {
            width: parent.width
            color: "#7C3AED"
            text: Tr.t("gifts.showcase.zero_earnings_start")
            onClicked: prompt.close()
        }
    }
}
