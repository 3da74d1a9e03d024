import QtQuick
import Tavu.Gifts
import Tavu.Ui

// The gifts that the user gave and received, the newest first.
PagedRowsView {
    id: list

    required property GiftShowcase showcase

    rows: showcase.giftLog
    emptyIcon: "receipt-long"
    emptyText: Tr.t("gifts.showcase.empty_ledger")

    header: Column {
        width: list.width
        bottomPadding: 10

        ShowcaseTitle {
            width: parent.width
            title: Tr.t("gifts.showcase.gift_log_title")
            hint: Tr.t("gifts.showcase.gift_log_hint")
            count: list.rows.total
            shown: list.rows.count
        }
        Row {
            x: 20
            width: parent.width - 40
            spacing: 6

            Repeater {
                model: [
                    {filter: GiftShowcase.All, text: Tr.t("gifts.showcase.gift_log_filter_all"), icon: "swap-vert", color: "#7C3AED"},
                    {filter: GiftShowcase.Sent, text: Tr.t("gifts.showcase.gift_log_filter_sent"), icon: "call-made", color: "#F97316"},
                    {filter: GiftShowcase.Received, text: Tr.t("gifts.showcase.gift_log_filter_received"), icon: "call-received", color: "#22C55E"}
                ]

                Pressable {
                    id: filter

                    required property var modelData
                    readonly property bool isChosen: list.showcase.giftLogFilter === modelData.filter
                    readonly property color ink: isChosen ? Theme.distinct(modelData.color) : Theme.secondaryTextColor

                    width: (parent.width - 12) / 3
                    implicitHeight: 34
                    radius: 17
                    ringGap: -2
                    text: modelData.text
                    Accessible.role: Accessible.RadioButton
                    Accessible.checked: isChosen
                    onClicked: list.showcase.giftLogFilter = modelData.filter

                    background: Rectangle {
                        radius: 17
                        color: filter.isChosen ? Theme.tint(filter.modelData.color, Theme.isDarkTheme ? 0.28 : 0.14) : Theme.themeForegroundColor
                        border.color: filter.isChosen ? Theme.tint(filter.modelData.color, 0.65) : Theme.themedBorderColor
                        Behavior on color { ColorAnimation { duration: 180 } }
                    }
                    Row {
                        anchors.centerIn: parent
                        spacing: 6

                        AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: filter.modelData.icon; size: 14; color: filter.ink }
                        AppText { anchors.verticalCenter: parent.verticalCenter; text: filter.text; font.pixelSize: 12; font.weight: filter.isChosen ? Font.Bold : Font.Medium; color: filter.ink }
                    }
                }
            }
        }
    }
    delegate: LedgerRow { anchors.horizontalCenter: parent?.horizontalCenter; width: list.width - 40 }
}
