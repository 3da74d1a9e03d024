import QtQuick
import Tavu.Ui

// The number by which others find the user's account, with a button for the account's page.
Item {
    id: card

    required property string accountNumber // "—" when there is none

    signal enter
    signal copy

    implicitWidth: 240
    implicitHeight: column.height + 32

    Rectangle {
        anchors.fill: parent
        anchors.margins: 6
        anchors.leftMargin: 10
        anchors.rightMargin: 10
        radius: 12
        color: Theme.tint(Theme.primaryColor, Theme.isDarkTheme ? 0.18 : 0.12)
        border.color: Theme.tint(Theme.primaryColor, Theme.isDarkTheme ? 0.35 : 0.28)

        Column {
            id: column

            x: 10
            y: 10
            width: parent.width - 20

            AppText {
                width: parent.width
                text: Tr.t("room.menu.my_account_number_label")
                font.weight: Font.Bold
                color: Theme.primaryColor
                horizontalAlignment: Text.AlignHCenter
            }
            Item { width: 1; height: 6 }
            AppText {
                width: parent.width
                text: card.accountNumber
                font.pixelSize: 24
                font.weight: Font.ExtraBold
                font.letterSpacing: 0.5
                lineHeight: Math.round(font.pixelSize * 1.2)
                horizontalAlignment: Text.AlignHCenter
            }
            Item { width: 1; height: 10 }
            AppButton {
                width: parent.width
                height: 36
                icon.name: "login"
                text: Tr.t("room.menu.enter_my_account")
                onClicked: card.enter()
            }
        }
        IconButton {
            anchors.right: parent.right
            anchors.rightMargin: 2
            y: 2
            visible: card.accountNumber !== "—"
            icon.name: "content-copy"
            iconSize: 18
            text: Tr.t("room.menu.copy_account_number")
            onClicked: card.copy()
        }
    }
}
