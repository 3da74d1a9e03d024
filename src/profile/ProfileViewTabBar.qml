import QtQuick
import Tavu.Ui

// The tabs of a profile. The open one glows in the colour of the account. Agreed: they stand from left to right in
// every language.
Item {
    id: bar

    required property bool isPremium
    required property string current // the open tab: "photos", "info" or "profile"
    property bool isRaised: false // the page below it has been scrolled

    signal chosen(tab: string)

    implicitHeight: 52
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    SoftShadow { anchors.fill: parent; z: -1; visible: bar.isRaised; radius: 0; blur: 6; drop: 2 }
    Rectangle {
        anchors.fill: parent
        color: Theme.themeSchemeColor
        border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)
    }
    Row {
        id: tabs

        x: 6
        y: 6
        width: parent.width - 12
        height: parent.height - 12

        Repeater {
            model: ["photos", "info", "profile"]

            Pressable {
                id: tab

                required property string modelData
                readonly property bool isOpen: bar.current === modelData

                width: tabs.width / 3
                height: tabs.height
                text: Tr.t("profile.view.tab_" + modelData)
                ringGap: -2
                Accessible.role: Accessible.PageTab
                Accessible.checked: isOpen
                onClicked: bar.chosen(modelData)

                background: GradientBox {
                    visible: tab.isOpen
                    radius: tab.radius
                    colors: bar.isPremium ? ["#FF8F00", "#FFD54F"] : ["#1565C0", "#42A5F5"]

                    SoftShadow { anchors.fill: parent; z: -1; radius: tab.radius; blur: 8; drop: 3; color: bar.isPremium ? "#66FFA000" : "#661565C0" }
                }
                contentItem: AppText {
                    text: tab.text
                    font.weight: Font.Bold
                    color: tab.isOpen ? "#FFFFFF" : Theme.isDarkTheme ? Theme.adaptiveGreyTextColor : "#34495E"
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                    maximumLineCount: 1
                }
            }
        }
    }
}
