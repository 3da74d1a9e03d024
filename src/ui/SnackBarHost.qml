import QtQuick
import Tavu.Ui

// Where notices appear, above all pages and dialogs. It is no larger than a notice: whatever lies above a dialog keeps
// the mouse's wheel from it.
Item {
    id: host

    property real pageMargin: 0 // what the page wants to be left free at the lower edge
    readonly property real wantedWidth: Math.min((parent?.width ?? 0) - 32, 560)
    readonly property rect space: parent ? NoticePlace.findSpace(parent, wantedWidth, pageMargin) : Qt.rect(0, 0, 0, 0)

    x: space.x + (space.width - width) / 2
    anchors.bottom: parent?.bottom // it may be made before it has a window
    anchors.bottomMargin: NoticePlace.popupEdge < 0 ? space.y
                                                    : Math.min(NoticePlace.popupEdge, (parent?.height ?? 0) - height - 16)
    width: Math.min(wantedWidth, space.width - 32)
    height: bar.height + 20
    z: 2e6 // dialogs lie at one million
    opacity: Notices.visible ? 1 : 0
    visible: opacity > 0
    Behavior on opacity { NumberAnimation { duration: 150 } }
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Binding { target: Notices; property: "height"; value: Notices.visible ? host.height : 0 }
    Rectangle {
        id: bar

        readonly property color shownColor: {
            switch (Notices.kind) {
            case Notices.Success:
                return Theme.successColor
            case Notices.Warning:
                return Theme.warningColor
            case Notices.Failure:
                return Theme.dangerColor
            default:
                return Theme.isDarkTheme ? "#424242" : "#323232"
            }
        }

        width: parent.width
        height: label.implicitHeight + 28
        radius: Theme.radius
        color: shownColor
        border.width: Theme.isDarkTheme && Notices.kind === Notices.Plain ? 1 : 0 // it is about as dark as all below
        border.color: Theme.themedBorderColor
        Accessible.role: Accessible.AlertMessage
        Accessible.name: Notices.text

        SoftShadow { anchors.fill: parent; blur: 16; drop: 4; color: "#40000000" }
        BusyIndicator {
            id: progress

            anchors.left: parent.left
            anchors.leftMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            width: Notices.isBusy ? 20 : 0
            height: 20
            visible: Notices.isBusy
            color: label.color
        }
        AppText {
            id: label

            anchors.left: progress.right
            anchors.leftMargin: Notices.isBusy ? 12 : 0
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            text: Notices.text
            color: Theme.textOn(bar.shownColor)
            font.weight: Font.Medium
        }
        // Not while it fades out: by then a click is meant for what is below.
        MouseArea { anchors.fill: parent; visible: Notices.visible; onClicked: Notices.hide() }
        transform: Translate { id: shift }
    }

    NumberAnimation {
        id: moveIn

        target: shift
        property: "y"
        from: 48
        to: 0
        duration: 220
        easing.type: Easing.OutCubic
    }
    Connections {
        target: Notices
        function onShown() { moveIn.restart() }
    }
}
