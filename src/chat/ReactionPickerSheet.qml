import QtQuick
import Tavu.Ui

// Chooses an emoji as a reaction. Its result is the emoji.
BottomSheet {
    id: sheet

    required property var given // the reactions that the message already has

    AppText {
        width: parent.width
        text: Tr.t("msg.reaction.title")
        font.pixelSize: 12
        font.weight: Font.Bold
        color: Theme.adaptiveGreyTextColor
        horizontalAlignment: Text.AlignHCenter
    }
    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 10

        Repeater {
            model: ["👍", "❤️", "😂", "😮", "😢", "🙏"]

            Pressable {
                id: button

                required property int index
                required property string modelData
                readonly property bool isGiven: sheet.given.includes(modelData)

                implicitWidth: 48
                implicitHeight: 48
                radius: 14
                focus: index === 0
                text: modelData
                onClicked: sheet.answered(modelData)

                contentItem: AppText {
                    text: button.text
                    font.pixelSize: 22
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                }
                background: Rectangle {
                    radius: 14
                    color: button.isGiven ? Theme.tint(Theme.primaryColor, 0.15)
                                          : Theme.blend(Theme.isDarkTheme ? "#3D3D3D" : "#F5F5F5", Theme.themeTextColor,
                                                        button.hovered ? 0.08 : 0)
                    border.width: button.isGiven ? 2 : 0
                    border.color: Theme.primaryColor
                    Behavior on color { ColorAnimation { duration: 200 } }
                }
            }
        }
    }
}
