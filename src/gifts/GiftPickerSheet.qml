import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Gifts
import Tavu.Ui

// Where the user chooses a gift for somebody. It is dark in every theme.
AppPopup {
    id: sheet

    readonly property bool hasChosen: GiftPicker.selectedId > 0

    width: parent ? (parent.width > 560 ? 480 : parent.width * 0.94) : 480
    height: parent ? Math.round(parent.height * 0.92) : 600
    margins: 0
    padding: 16
    topPadding: 10

    GiftSortSheet {
        id: sorting

        parent: sheet.parent
        onAnswered: mode => {
            GiftPicker.sortMode = mode
            close()
        }
    }

    T.Overlay.modal: Rectangle {
        color: "#B8000000"
        Behavior on opacity { NumberAnimation { duration: 260 } }
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 260; easing.type: Easing.OutCubic }
        NumberAnimation { property: "scale"; from: 0.94; to: 1; duration: 260; easing.type: Easing.OutCubic }
    }
    background: Rectangle {
        radius: 24
        gradient: Gradient {
            GradientStop { position: 0; color: "#24222C" }
            GradientStop { position: 1; color: "#131318" }
        }
        border.color: Theme.tint(GiftColors.gold, 0.25)

        SoftShadow { anchors.fill: parent; radius: 24; blur: 32; drop: 10; color: "#80000000" }
    }

    contentItem: ColumnLayout {
        spacing: 8
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        RowLayout {
            Layout.fillWidth: true
            Layout.preferredHeight: 40
            spacing: 4

            Rectangle {
                implicitWidth: balance.implicitWidth + 24
                implicitHeight: 30
                visible: GiftPicker.balance !== ""
                radius: 15
                color: Theme.tint(GiftColors.gold, 0.15)
                border.color: Theme.tint(GiftColors.gold, 0.5)

                GiftPrice { id: balance; anchors.centerIn: parent; amount: GiftPicker.balance }
            }
            FramedAvatar {
                Layout.leftMargin: 8
                visible: sheet.hasChosen
                source: GiftPicker.receiverAvatar
                name: GiftPicker.receiverName
                accountType: GiftPicker.receiverAccountType
                size: 32
            }
            AppText {
                Layout.fillWidth: true
                Layout.leftMargin: 4
                text: sheet.hasChosen ? GiftPicker.receiverName : ""
                look: Theme.titleMedium
                color: GiftColors.gold
                maximumLineCount: 1
            }
            IconButton {
                icon.name: "sort"
                text: Tr.t("gifts.picker.sort_label")
                color: "#FFFFFF"
                onClicked: sorting.open()
            }
            IconButton {
                icon.name: "close"
                text: Tr.t("common.cancel")
                color: "#FFFFFF"
                onClicked: sheet.close()
            }
        }
        // The chosen gift takes the receiver's place, and he goes into the first line: so no gift moves under the pointer,
        // and "Send" stands where none was.
        Item {
            Layout.fillWidth: true
            Layout.preferredHeight: chosen.implicitHeight

            Column {
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width
                visible: !sheet.hasChosen
                spacing: 8

                FramedAvatar {
                    anchors.horizontalCenter: parent.horizontalCenter
                    source: GiftPicker.receiverAvatar
                    name: GiftPicker.receiverName
                    accountType: GiftPicker.receiverAccountType
                    size: 52

                    Rectangle {
                        anchors.fill: parent
                        visible: parent.ring.colors.length === 0
                        radius: parent.radius
                        color: "transparent"
                        border.color: GiftColors.gold
                    }
                }
                AppText {
                    width: parent.width
                    text: GiftPicker.receiverName
                    font.pixelSize: 20
                    font.weight: Font.Bold
                    color: GiftColors.gold
                    horizontalAlignment: Text.AlignHCenter
                    maximumLineCount: 1
                }
            }
            SelectedGift {
                id: chosen

                anchors.fill: parent
                visible: sheet.hasChosen
            }
        }
        RowLayout {
            Layout.fillWidth: true
            spacing: 0

            GiftFilterTab { Layout.fillWidth: true; Layout.preferredWidth: 1; filter: GiftPicker.All; text: Tr.t("gifts.picker.filter_all") }
            GiftFilterTab {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                filter: GiftPicker.Recent
                enabled: GiftPicker.hasRecent
                icon.name: "history"
                text: Tr.t("gifts.picker.filter_recent")
            }
            GiftFilterTab { Layout.fillWidth: true; Layout.preferredWidth: 1; filter: GiftPicker.Small; text: Tr.t("gifts.picker.filter_small") }
            GiftFilterTab { Layout.fillWidth: true; Layout.preferredWidth: 1; filter: GiftPicker.Large; text: Tr.t("gifts.picker.filter_large") }
        }
        GiftPromptCard {
            Layout.fillWidth: true
            visible: GiftPicker.asksToSignIn
            accent: "#9C6BFF"
            icon.name: "person"
            text: Tr.t("gifts.picker.guest_sign_in_message")
            actionText: Tr.t("gifts.picker.guest_sign_in_cta")
            onClicked: GiftPicker.signIn()
        }
        Item {
            id: place

            Layout.fillWidth: true
            Layout.fillHeight: true

            BusyIndicator {
                anchors.centerIn: parent
                visible: GiftPicker.isLoading
                color: GiftColors.gold
            }
            AppText {
                anchors.centerIn: parent
                width: parent.width - 32
                visible: text !== ""
                text: GiftPicker.notice
                color: GiftPicker.hasFailed ? "#FF8A80" : "#B3FFFFFF"
                horizontalAlignment: Text.AlignHCenter
            }
            GridView {
                id: grid

                anchors.fill: parent
                anchors.margins: -4 // takes back half of the cells' gaps at the edges
                cellWidth: Math.floor(width / 3)
                cellHeight: Math.round((cellWidth - 8) / 0.78) + 8
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                model: GiftPicker.gifts
                delegate: Item {
                    id: space

                    required property var modelData

                    width: grid.cellWidth
                    height: grid.cellHeight

                    GiftCell {
                        anchors.fill: parent
                        // It grows by whole pixels, as a scaled one is drawn with a gap in its frame.
                        anchors.margins: isSelected ? 2 : 4
                        Behavior on anchors.margins { NumberAnimation { duration: 100 } }
                        gift: space.modelData
                    }
                }
                T.ScrollBar.vertical: AppScrollBar {
                    parent: place
                    x: Tr.rightToLeft ? 3 - width : place.width - 3 // beside the gifts, not over them
                    height: place.height
                    ink: "#FFFFFF"
                }
            }
        }
        GiftPromptCard {
            Layout.fillWidth: true
            visible: GiftPicker.rechargeText !== ""
            glows: GiftPicker.isRechargeUrgent
            shines: true
            icon.name: "account-balance-wallet"
            text: GiftPicker.rechargeText
            actionText: Tr.t("gifts.picker.recharge_cta")
            onClicked: GiftPicker.openGiftRecharge()
        }
    }
}
