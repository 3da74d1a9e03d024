import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Ui

// One of the user's saved texts. It can be chosen or edited.
Item {
    id: slot

    required property int index
    required property bool isEditing
    required property color accent
    readonly property string text: SavedMessages.texts[index] ?? ""
    readonly property string written: (content.item as T.TextArea)?.text ?? text
    readonly property bool isChanged: written !== text

    signal chosen

    width: parent?.width ?? 0
    height: content.height

    Rectangle {
        id: badge

        anchors.left: parent.left
        anchors.leftMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        width: 24
        height: 24
        radius: 12
        color: slot.text !== "" || slot.isEditing ? slot.accent : Theme.secondaryGrey

        AppText {
            anchors.centerIn: parent
            text: slot.index + 1
            font.pixelSize: 12
            font.weight: Font.Bold
            color: Theme.textOn(badge.color)
        }
    }
    Loader {
        id: content

        width: parent.width
        sourceComponent: slot.isEditing ? field : choice
    }
    Component {
        id: choice

        Pressable {
            id: entry

            enabled: slot.text !== ""
            text: slot.text
            leftPadding: 44
            rightPadding: 44
            verticalPadding: 10
            ringGap: -2
            shrink: 0.99
            onClicked: slot.chosen()

            contentItem: AppText {
                text: slot.text || Tr.t("chat.saved_messages.empty_message")
                color: slot.text === "" ? Theme.adaptiveGreyTextColor : Theme.themeTextColor
                maximumLineCount: 2
            }
            background: Rectangle {
                radius: Theme.radius
                color: Theme.tint(slot.accent, slot.text === "" ? 0.03 : entry.hovered ? 0.14 : 0.07)

                AppIcon {
                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    visible: slot.text !== ""
                    icon: "arrow-forward-ios"
                    size: 14
                    color: Theme.adaptiveGreyTextColor
                }
            }
        }
    }
    Component {
        id: field

        T.TextArea {
            id: area

            Component.onCompleted: text = slot.text
            implicitHeight: Math.max(40, contentHeight + topPadding + bottomPadding)
            leftPadding: 44
            rightPadding: 44
            topPadding: 10
            bottomPadding: 10
            font.family: Theme.fontFamily
            font.pixelSize: 14
            color: Theme.themeTextColor
            selectionColor: Theme.tint(Theme.primaryColor, 0.35)
            selectedTextColor: color
            selectByMouse: true
            textFormat: TextEdit.PlainText
            wrapMode: TextEdit.Wrap
            // Agreed: these texts are written from the right in every language.
            horizontalAlignment: TextEdit.AlignRight
            LayoutMirroring.enabled: false
            Accessible.name: hint.text
            Keys.onTabPressed: nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
            Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)
            background: Rectangle {
                radius: Theme.radius
                color: Theme.tint(slot.accent, 0.05)
                border.width: area.activeFocus ? 1 : 0
                border.color: slot.accent
            }

            TextFieldMenu { field: area }
            AppText {
                id: hint

                anchors.fill: parent
                anchors.leftMargin: 44
                anchors.rightMargin: 44
                visible: area.length === 0 && area.preeditText === ""
                text: Tr.t("chat.saved_messages.input_hint")
                color: Theme.adaptiveGreyTextColor
                horizontalAlignment: Text.AlignRight
                verticalAlignment: Text.AlignVCenter
                maximumLineCount: 1
                LayoutMirroring.enabled: false
            }
            IconButton {
                x: Tr.rightToLeft ? 4 : parent.width - width - 4
                anchors.verticalCenter: parent.verticalCenter
                visible: area.length > 0
                icon.name: "clear"
                iconSize: 18
                color: Theme.adaptiveGreyTextColor
                text: Tr.t("chat.saved_messages.clear")
                onClicked: area.clear()
            }
        }
    }
}
