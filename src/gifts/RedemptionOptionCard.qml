import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// One thing that earnings can be turned into. A click beside its title shows the details.
Rectangle {
    id: card

    required property string icon
    required property color accent
    required property string title
    required property string text
    required property string actionText
    property var facts: []
    property string notice
    property bool canAct: true
    property bool isBusy: false

    signal action

    implicitHeight: Math.max(72, words.height + 20)
    radius: 14
    color: Theme.themeForegroundColor
    border.color: Theme.tint(accent, 0.3)

    AppDialog {
        id: details

        parent: card.T.Overlay.overlay
        icon: card.icon
        iconColor: Theme.distinct(card.accent)
        title: card.title
        buttons: [AppButton { text: Tr.t("common.close"); onClicked: details.close() }]

        Repeater {
            model: card.facts

            AppText { required property string modelData; text: modelData }
        }
        AppText { width: 340; visible: text !== ""; text: card.notice; color: Theme.distinct("#F59E0B"); font.weight: Font.Bold }
    }
    TintedIconTile {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        icon: card.icon
        accent: card.accent
    }
    Column {
        id: words

        anchors.left: mark.right
        anchors.leftMargin: 12
        anchors.right: info.visible ? info.left : button.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        AppText { width: parent.width; text: card.title; look: Theme.titleSmall }
        AppText { width: parent.width; text: card.text; look: Theme.bodySmall }
    }
    IconButton {
        id: info

        anchors.right: button.left
        anchors.rightMargin: 4
        anchors.verticalCenter: parent.verticalCenter
        visible: card.facts.length > 0
        icon.name: "info-outline"
        text: Tr.t("common.more")
        color: Theme.secondaryTextColor
        onClicked: details.open()
    }
    AppButton {
        id: button

        anchors.right: parent.right
        anchors.rightMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        width: 148
        enabled: card.canAct
        busy: card.isBusy
        color: card.accent
        text: card.actionText
        onClicked: card.action()
    }
}
