import QtQuick
import Tavu.Ui

// The title is in the middle. A way back, if `back` is wanted, is where the line begins, and `actions` are where it
// ends.
Rectangle {
    id: bar

    property string title
    property bool back: false
    property alias actions: actionRow.data
    readonly property real side: Math.max(backButton.visible ? backButton.width : 0, actionRow.width) + 16

    signal backClicked

    implicitWidth: 320
    implicitHeight: 56
    color: Theme.themeSchemeColor

    AppText {
        anchors.centerIn: parent
        width: parent.width - 2 * bar.side
        text: bar.title
        look: Theme.titleLarge
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: 1
    }
    IconButton {
        id: backButton

        anchors.left: parent.left
        anchors.leftMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        visible: bar.back
        icon.name: "arrow-back"
        text: Tr.t("common.back")
        onClicked: bar.backClicked()
    }
    Row {
        id: actionRow

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
    }
    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: Theme.isDarkTheme ? "#2D2D2D" : "#EEEEEE"
    }
}
