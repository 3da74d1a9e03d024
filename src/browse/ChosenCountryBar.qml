import QtQuick
import Tavu.Browse
import Tavu.Ui

// The bar above a country's rooms, with the country and a button that leads back to the picker. Agreed: it is laid
// out from right to left in every language.
Item {
    id: bar

    required property string code
    readonly property color color: Theme.isDarkTheme ? "#FFFFFF" : Theme.primaryColor

    implicitHeight: 52

    Pressable {
        id: button

        anchors.centerIn: parent
        width: parent.width - 2 * RoomsGrid.side(parent.width)
        height: 40
        radius: 14
        shrink: 0.99
        text: CountryNames.of(bar.code)
        onClicked: RoomListTabs.clearSelectedCountry()
        background: Rectangle {
            radius: 14
            color: Theme.tint(Theme.primaryColor, (Theme.isDarkTheme ? 0.14 : 0.08) + (button.hovered ? 0.05 : 0))
        }

        Row {
            anchors.fill: parent
            anchors.leftMargin: 14
            anchors.rightMargin: 14
            LayoutMirroring.enabled: true
            spacing: 8

            AppIcon {
                anchors.verticalCenter: parent.verticalCenter
                icon: "arrow-forward"
                size: 16
                color: Theme.isDarkTheme ? Theme.secondaryTextColor : Theme.primaryColor
                LayoutMirroring.enabled: false
            }
            CountryFlag {
                anchors.verticalCenter: parent.verticalCenter
                visible: bar.code !== RoomListTabs.allCountries
                width: 22
                height: 16
                code: bar.code
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                text: CountryNames.of(bar.code)
                look: Theme.titleSmall
                font.pixelSize: 13
                color: bar.color
            }
        }
    }
}
