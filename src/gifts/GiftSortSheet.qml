import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Lets the user choose how the gifts are sorted. Its result is one of `modes`.
BottomSheet {
    id: sheet

    // The order of GiftPicker.SortMode
    readonly property var modes: ["price_asc", "price_desc", "name", "size_small", "size_large"]

    surfaceColor: "#1E1E24"

    AppText {
        width: parent.width
        text: Tr.t("gifts.picker.sort_label")
        look: Theme.titleMedium
        color: "#FFFFFF"
    }
    Repeater {
        model: sheet.modes

        Pressable {
            id: row

            required property int index
            required property string modelData
            readonly property bool isChosen: GiftPicker.sortMode === index

            width: parent?.width ?? 0
            implicitHeight: 44
            ringGap: -2
            focus: isChosen
            text: Tr.t("gifts.picker.sort_" + modelData)
            Accessible.role: Accessible.RadioButton
            Accessible.checked: isChosen
            onClicked: sheet.answered(index)

            contentItem: Item {
                AppIcon {
                    id: mark

                    anchors.left: parent.left
                    anchors.leftMargin: 4
                    anchors.verticalCenter: parent.verticalCenter
                    icon: row.isChosen ? "radio-button-checked" : "radio-button-unchecked"
                    size: 22
                    color: row.isChosen ? GiftColors.gold : "#8AFFFFFF"
                }
                AppText {
                    anchors.left: mark.right
                    anchors.leftMargin: 12
                    anchors.verticalCenter: parent.verticalCenter
                    text: row.text
                    font.weight: row.isChosen ? Font.Bold : Font.Normal
                    color: row.isChosen ? "#FFFFFF" : "#B3FFFFFF"
                }
            }
            background: Rectangle { radius: row.radius; color: row.hovered ? "#14FFFFFF" : "transparent" }
        }
    }
}
