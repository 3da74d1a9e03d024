import QtQuick
import Tavu.Ui

// Tabs beside each other; the open one is raised.
Rectangle {
    id: tabs

    required property var model // of {text, icon}
    property int current: 0

    implicitHeight: 44
    radius: Theme.radius
    color: Theme.mutedSurfaceColor

    Row {
        id: row

        anchors.fill: parent
        anchors.margins: 4

        Repeater {
            model: tabs.model

            Pressable {
                id: tab

                required property int index
                required property var modelData
                readonly property bool isOpen: tabs.current === index

                width: row.width / tabs.model.length
                height: row.height
                text: modelData.text
                radius: 9
                ringGap: -2
                Accessible.role: Accessible.PageTab
                Accessible.checked: isOpen
                onClicked: tabs.current = index

                background: Rectangle {
                    radius: 9
                    color: tab.isOpen ? Theme.themeForegroundColor : Theme.tint(Theme.themeTextColor, tab.hovered ? 0.05 : 0)
                    border.width: tab.isOpen && Theme.isDarkTheme ? 1 : 0
                    border.color: "#1FFFFFFF"

                    SoftShadow { anchors.fill: parent; visible: tab.isOpen; radius: 9; blur: 6; drop: 1; color: Theme.overlayShadeColor }
                }

                AppIcon {
                    id: mark

                    anchors.right: label.left
                    anchors.rightMargin: 6
                    anchors.verticalCenter: parent.verticalCenter
                    visible: icon !== ""
                    icon: tab.modelData.icon ?? ""
                    size: 18
                    color: label.color
                }
                AppText {
                    id: label

                    anchors.centerIn: parent
                    anchors.horizontalCenterOffset: mark.visible ? 12 : 0 // away from the icon, also in Arabic
                    width: Math.min(Math.ceil(implicitWidth), parent.width - (mark.visible ? 40 : 8))
                    text: tab.text
                    font.pixelSize: 12
                    font.weight: Font.Bold
                    color: tab.isOpen ? Theme.themeTextColor : Theme.secondaryTextColor
                    horizontalAlignment: Text.AlignHCenter
                    wrapMode: text.includes(" ") ? Text.WordWrap : Text.NoWrap
                    fontSizeMode: Text.HorizontalFit // rather than a broken word
                    minimumPixelSize: 9
                    maximumLineCount: 2
                }
            }
        }
    }
}
