import QtQuick
import Tavu.Browse
import Tavu.Ui

Pressable {
    id: tab

    required property color color
    required property string rooms
    required property string online
    required property bool selected

    function darkenColor(amount: real): color {
        return Qt.hsla(color.hslHue, color.hslSaturation, Math.max(0, color.hslLightness - amount), 1)
    }

    radius: 13
    shrink: 0.98
    Accessible.role: Accessible.PageTab
    background: Item {
        Rectangle {
            anchors.fill: parent
            anchors.margins: 3
            radius: 13
            color: Theme.tint(tab.color, tab.down ? 0.12 : tab.hovered ? 0.06 : 0)
        }
    }

    Column {
        anchors.centerIn: parent
        width: parent.width - 12
        spacing: 7

        AppText {
            width: parent.width
            text: tab.text
            look: Theme.titleSmall
            font.pixelSize: 13
            font.weight: Font.ExtraBold
            color: {
                if (tab.selected)
                    return Theme.isDarkTheme ? "#FFFFFF" : tab.darkenColor(0.22)
                return Theme.isDarkTheme ? "#BDBDBD" : "#334155"
            }
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 1
        }
        SegmentCounts {
            anchors.horizontalCenter: parent.horizontalCenter
            rooms: tab.rooms
            online: tab.online
            selected: tab.selected
            accent: tab.color
            textColor: !tab.selected ? Theme.isDarkTheme ? "#BDBDBD" : "#475569"
                                     : Theme.isDarkTheme ? "#FFFFFF" : tab.darkenColor(0.22)
        }
    }
}
