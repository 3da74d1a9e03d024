import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Sends the chosen gift. While the user isn't signed in or lacks coins, it leads to the sign-in or to the shop instead.
Pressable {
    id: button

    required property color sizeColor
    readonly property int next: GiftPicker.sendAction
    readonly property color color: next === GiftPicker.Recharge ? GiftColors.gold : next === GiftPicker.SignIn ? GiftColors.small : sizeColor

    implicitWidth: 56
    implicitHeight: 56
    radius: 28
    enabled: next !== GiftPicker.Wait
    text: {
        switch (next) {
        case GiftPicker.Recharge: return Tr.t("gifts.picker.recharge_cta")
        case GiftPicker.SignIn: return Tr.t("gifts.picker.guest_sign_in_cta")
        default: return Tr.t("gifts.picker.send_once")
        }
    }
    onClicked: GiftPicker.act()

    contentItem: Item {
        BusyIndicator {
            anchors.centerIn: parent
            width: 24
            height: 24
            visible: button.next === GiftPicker.Wait
            color: "#FFFFFF"
        }
        AppText {
            anchors.centerIn: parent
            visible: button.next === GiftPicker.Send
            text: button.text
            font.pixelSize: 12
            font.weight: Font.ExtraBold
            color: "#FFFFFF"
        }
        AppIcon {
            anchors.centerIn: parent
            visible: button.next === GiftPicker.Recharge || button.next === GiftPicker.SignIn
            icon: button.next === GiftPicker.SignIn ? "login" : "account-balance-wallet"
            color: "#FFFFFF"
        }
    }
    background: Rectangle {
        radius: 28
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.blend(button.color, "#FFFFFF", button.hovered ? 0.3 : 0.18) }
            GradientStop { position: 1; color: Theme.blend(button.color, "#000000", 0.12) }
        }

        SoftShadow { anchors.fill: parent; radius: 28; blur: 14; drop: 4; color: Theme.tint(button.color, 0.45) }
    }

    AppToolTip { control: button; text: button.next === GiftPicker.Send ? "" : button.text }
}
