import QtQuick
import Tavu.Ui

// Shows the change from one treatment of sound to another. `progress` runs from 0 to 1 and back.
Row {
    id: indicator

    required property string sourceIcon
    required property string targetIcon
    required property real progress

    component TransitionIconBadge: Rectangle {
        id: badge

        required property string icon
        required property color ink

        width: 46
        height: 46
        radius: 23
        color: Theme.tint(ink, 0.14)
        border.width: 1.2
        border.color: Theme.tint(ink, 0.45)

        SoftShadow {
            anchors.fill: parent
            radius: 23
            blur: 12
            drop: 0
            color: Theme.tint(badge.ink, 0.2)
        }
        AppIcon {
            anchors.centerIn: parent
            icon: badge.icon
            color: badge.ink
        }
    }
    component Arrow: AppIcon {
        anchors.verticalCenter: parent.verticalCenter
        icon: "arrow-forward"
    }

    spacing: 14

    TransitionIconBadge { icon: indicator.sourceIcon; ink: "#26A69A" }
    Item {
        width: 92 // the arrows don't reach the waves between them
        height: 36
        anchors.verticalCenter: parent.verticalCenter

        AppIcon {
            anchors.centerIn: parent
            icon: "graphic-eq"
            size: 20
            color: "#59FFFFFF"
            opacity: (1 - Math.abs(indicator.progress)) * 0.75 + 0.25
        }
        // The first arrow shows the direction, in which both move. Agreed: the second one points the other way.
        Row {
            anchors.centerIn: parent
            anchors.horizontalCenterOffset: 10 * indicator.progress
            spacing: 46

            Arrow { size: 22; color: "#64B5F6" }
            Arrow { size: 18; color: "#8C42A5F5"; rotation: 180 }
        }
    }
    TransitionIconBadge { icon: indicator.targetIcon; ink: "#42A5F5" }
}
