import QtQuick
import QtQuick.Layouts
import Tavu.Gifts
import Tavu.Ui

// Asks how much of his earnings the user wants to redeem, and shows what he gets for it now: fees can have changed since
// the showcase was opened, and another of his devices can have redeemed something.
AppDialog {
    id: dialog

    required property ShowcaseEarnings earnings
    property string type
    readonly property var options: earnings.options
    readonly property var option: options.find(each => each.type === type)
    readonly property var sum: earnings.sumOf(option?.type ?? "", amount.text)

    function ask(wanted: string) {
        type = wanted
        earnings.redemption.readWallet()
        amount.clear()
        open()
        amount.forceActiveFocus()
    }

    function confirm() {
        if (!sum.isValid || !opened)
            return
        earnings.redeem(option.type, amount.text)
        close()
    }

    component Line: RowLayout {
        id: line

        required property string text
        required property string value
        property color color: Theme.themeTextColor
        property bool isLarge: false

        Layout.fillWidth: true

        AppText { Layout.fillWidth: true; text: line.text }
        // The mark at its start keeps the amount's sign on the left in Arabic, too.
        AppText { text: "\u200E" + line.value; look: line.isLarge ? Theme.titleMedium : Theme.bodyMedium; font.weight: Font.Bold; color: line.color }
    }

    title: option?.title ?? ""
    icon: option?.icon ?? ""
    iconColor: Theme.distinct(option?.color ?? "#7C3AED")
    hasCloseButton: true

    buttons: [
        AppButton { kind: AppButton.Plain; text: Tr.t("common.cancel"); onClicked: dialog.close() },
        AppButton {
            enabled: dialog.sum.isValid
            text: Tr.t("gifts.showcase.redemption_confirm")
            onClicked: dialog.confirm()
        }
    ]

    AppText { Layout.fillWidth: true; text: Tr.t("gifts.showcase.redemption_enter_amount"); color: Theme.secondaryTextColor }
    RowLayout {
        Layout.fillWidth: true

        Line { text: Tr.t("gifts.showcase.available_earnings"); value: dialog.earnings.available; color: Theme.distinct("#16A34A"); isLarge: true }
        AppButton {
            kind: AppButton.Outlined
            text: Tr.t("gifts.showcase.redemption_use_max")
            onClicked: amount.text = dialog.earnings.largestAmount()
        }
    }
    AppTextField {
        id: amount

        Layout.fillWidth: true
        placeholderText: "0"
        inputMethodHints: Qt.ImhDigitsOnly
        horizontalAlignment: TextInput.AlignHCenter
        font.pixelSize: 20
        font.weight: Font.Bold
        Accessible.name: Tr.t("gifts.showcase.redemption_amount")
        onAccepted: dialog.confirm()
    }
    ColumnLayout {
        Layout.fillWidth: true
        visible: dialog.sum.fee !== ""
        spacing: 6

        AppText { text: Tr.t("gifts.showcase.redemption_summary_title"); look: Theme.titleSmall }
        Line { text: Tr.t("gifts.showcase.redemption_summary_fee"); value: "- " + dialog.sum.fee; color: Theme.distinct("#EF4444") }
        Line { text: Tr.t("gifts.showcase.redemption_summary_net"); value: dialog.sum.net ?? ""; color: Theme.distinct("#16A34A"); isLarge: true }
        Line { visible: value !== ""; text: Tr.t("gifts.showcase.redemption_summary_points"); value: dialog.sum.points ?? ""; color: dialog.iconColor }
    }
    Repeater {
        model: dialog.sum.notices

        AppText { required property string modelData; Layout.fillWidth: true; text: modelData; color: Theme.dangerTextColor }
    }
}
