import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Gifts
import Tavu.Ui

// The user's balances, and what he can turn his earnings into.
Flickable {
    id: tab

    required property GiftShowcase showcase
    readonly property ShowcaseEarnings earnings: showcase.earnings
    readonly property Redemption redemption: earnings.redemption

    component Balance: Rectangle {
        id: balance

        required property string text
        required property string value
        required property color accent

        Layout.fillWidth: true
        Layout.preferredWidth: 1
        implicitHeight: 64
        radius: Theme.radius
        color: Theme.blend(Theme.themeForegroundColor, accent, 0.08)
        border.color: Theme.tint(accent, 0.3)

        Column {
            anchors.centerIn: parent
            width: parent.width - 16

            AppText { width: parent.width; text: balance.value; look: Theme.titleLarge; color: Theme.distinct(balance.accent); horizontalAlignment: Text.AlignHCenter }
            AppText { width: parent.width; text: balance.text; look: Theme.bodySmall; horizontalAlignment: Text.AlignHCenter; maximumLineCount: 1 }
        }
    }

    component LedgerSheet: PagedRowsSheet {
        id: sheet

        parent: tab.T.Overlay.overlay
        row: LedgerRow { anchors.horizontalCenter: parent?.horizontalCenter; width: sheet.availableWidth - 40 }
    }

    contentHeight: column.height
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {}

    LedgerSheet {
        id: pending

        rows: tab.earnings.pending
        title: Tr.t("gifts.showcase.redeem_pending_sheet_title")
        hint: Tr.t("gifts.showcase.redeem_pending_sheet_hint", {credits: tab.earnings.frozen})
        emptyIcon: "schedule"
        emptyText: Tr.t("gifts.showcase.redeem_pending_empty")
    }
    LedgerSheet {
        id: log

        rows: tab.earnings.redemptions
        title: Tr.t("gifts.showcase.redemption_log_title")
        hint: Tr.t("gifts.showcase.redemption_log_hint")
        emptyIcon: "history"
        emptyText: Tr.t("gifts.showcase.empty_redemption_log")
    }
    RedemptionAmountDialog {
        id: amount

        parent: tab.T.Overlay.overlay
        earnings: tab.earnings
    }

    ColumnLayout {
        id: column

        x: 20
        width: tab.width - 40
        spacing: 10

        RowLayout {
            Layout.fillWidth: true
            Layout.topMargin: 14
            visible: tab.earnings.isKnown
            spacing: 10

            Balance { text: Tr.t("gifts.showcase.send_balance"); value: tab.earnings.sendBalance; accent: "#EC4899" }
            Balance { text: Tr.t("gifts.showcase.earn_balance"); value: tab.earnings.balance; accent: "#7C3AED" }
            Balance { text: Tr.t("gifts.showcase.available_earnings"); value: tab.earnings.available; accent: "#16A34A" }
        }
        Flow {
            Layout.fillWidth: true
            visible: tab.earnings.isKnown
            spacing: 8

            AppButton {
                visible: tab.earnings.frozen !== ""
                kind: AppButton.Outlined
                icon.name: "schedule"
                text: Tr.t("gifts.showcase.redeem_pending_details_btn", {credits: tab.earnings.frozen})
                onClicked: pending.open()
            }
            AppButton {
                kind: AppButton.Outlined
                icon.name: "history"
                text: Tr.t("gifts.showcase.redeem_log_btn")
                onClicked: log.open()
            }
        }
        Rectangle {
            Layout.fillWidth: true
            visible: tab.redemption.isUnclear
            implicitHeight: Math.max(52, unclear.implicitHeight + 16)
            radius: Theme.radius
            color: Theme.tint("#F59E0B", 0.14)

            AppText {
                id: unclear

                anchors.left: parent.left
                anchors.leftMargin: 14
                anchors.right: again.left
                anchors.rightMargin: 8
                anchors.verticalCenter: parent.verticalCenter
                text: tab.redemption.notice
            }
            AppButton {
                id: again

                anchors.right: parent.right
                anchors.rightMargin: 6
                anchors.verticalCenter: parent.verticalCenter
                kind: AppButton.Plain
                busy: tab.redemption.isReading
                icon.name: "refresh"
                text: Tr.t("gifts.showcase.retry")
                onClicked: tab.redemption.tryAgain()
            }
        }
        AppText { Layout.topMargin: 4; text: Tr.t("gifts.showcase.redemption_title"); look: Theme.titleMedium }
        Repeater {
            model: tab.earnings.options

            RedemptionOptionCard {
                required property var modelData

                Layout.fillWidth: true
                icon: modelData.icon
                accent: modelData.color
                title: modelData.title
                text: modelData.text
                facts: modelData.facts
                notice: modelData.notice
                actionText: Tr.t(modelData.isOffered ? "gifts.showcase.redemption_action" : "gifts.showcase.redemption_unavailable")
                canAct: modelData.canRedeem
                isBusy: tab.redemption.isRunning
                onAction: amount.ask(modelData.type)
            }
        }
        RedemptionOptionCard {
            Layout.fillWidth: true
            icon: "confirmation-number"
            accent: "#F59E0B"
            title: Tr.t("gifts.showcase.redemption_vouchers_title")
            text: Tr.t("gifts.showcase.redemption_vouchers_desc")
            actionText: Tr.t("gifts.showcase.redemption_external_action")
            onAction: tab.earnings.openAccountPortal()
        }
        RedemptionOptionCard {
            Layout.fillWidth: true
            icon: "shopping-bag"
            accent: "#0EA5E9"
            title: Tr.t("gifts.showcase.redemption_products_title")
            text: Tr.t("gifts.showcase.redemption_products_desc")
            actionText: Tr.t("gifts.showcase.redemption_external_action")
            onAction: tab.earnings.openAccountPortal()
        }
    }
}
