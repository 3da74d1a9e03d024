import QtQuick
import Tavu.Ui

// Somebody in a list: his picture, his name, and what can be done about him.
//
//     PersonRow { picture: user.picture; name: user.name; IconButton { icon.name: "person-remove"; ... } }
Rectangle {
    id: row

    required property string picture // as Avatars knows them; without one there is an icon
    required property string name
    property color accent: Theme.secondaryTextColor // the icon's colour
    default property alias actions: end.data

    implicitHeight: 60
    radius: 14
    color: Theme.themeForegroundColor
    border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)

    Loader {
        id: face

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        width: 40
        height: 40
        sourceComponent: Avatars.isPicture(row.picture) ? picture : icon
    }
    Component { id: picture; AvatarImage { source: row.picture; size: 40; radius: 20 } }
    Component {
        id: icon

        Rectangle {
            radius: 20
            color: Theme.tint(row.accent, Theme.isDarkTheme ? 0.22 : 0.12)

            AppIcon { anchors.centerIn: parent; icon: "person"; size: 20; color: row.accent }
        }
    }
    AppText {
        anchors.left: face.right
        anchors.leftMargin: 12
        anchors.right: end.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        text: row.name
        font.weight: Font.DemiBold
        color: Theme.themeTextColor
        maximumLineCount: 2
    }
    Row {
        id: end

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
    }
}
