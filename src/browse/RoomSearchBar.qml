import QtQuick
import QtQuick.Templates as T
import Tavu.Browse
import Tavu.Ui

Rectangle {
    id: bar

    readonly property RoomSearch search: RoomListTabs.search

    implicitHeight: 52
    radius: 16
    color: Theme.isDarkTheme ? "#12FFFFFF" : "#FDFEFF"
    border.color: Theme.tint(Theme.primaryColor, field.activeFocus ? 0.4 : 0.12)
    Behavior on color { ColorAnimation { duration: 200 } }

    Connections {
        target: bar.search
        function onTextGiven(text: string) { field.text = text }
        function onFocusWanted() { field.forceActiveFocus() }
    }
    IconButton {
        id: back

        anchors.left: parent.left
        anchors.leftMargin: 6
        anchors.verticalCenter: parent.verticalCenter
        icon.name: "arrow-back"
        iconSize: 22
        color: Theme.isDarkTheme ? Theme.secondaryTextColor : Theme.primaryColor
        text: Tr.t("rooms.search_back")
        onClicked: bar.search.closeRoomSearch()
    }
    AppIcon {
        id: icon

        anchors.left: back.right
        anchors.leftMargin: 4
        anchors.verticalCenter: parent.verticalCenter
        icon: "search"
        size: 22
        color: Theme.primaryColor
    }
    T.TextField {
        id: field

        anchors.left: icon.right
        anchors.right: cancel.left
        anchors.leftMargin: 8
        height: parent.height
        font.family: Theme.fontFamily
        font.pixelSize: 15
        color: Theme.themeTextColor
        placeholderTextColor: Theme.adaptiveGreyTextColor
        selectionColor: Theme.tint(Theme.primaryColor, 0.35)
        selectedTextColor: Theme.themeTextColor
        horizontalAlignment: TextInput.AlignLeft
        verticalAlignment: TextInput.AlignVCenter
        selectByMouse: true
        inputMethodHints: Qt.ImhNoPredictiveText
        Accessible.name: placeholderText
        placeholderText: Tr.t("rooms.search_hint")
        onTextEdited: bar.search.onSearchTextChanged(text)
        onAccepted: bar.search.searchRooms(text)
        Keys.onEscapePressed: bar.search.closeRoomSearch()
        Keys.onDownPressed: cancel.nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason) // the first room

        AppText {
            anchors.fill: parent
            visible: !field.length && !field.preeditText
            text: field.placeholderText
            font.pixelSize: 15
            color: field.placeholderTextColor
            verticalAlignment: Text.AlignVCenter
            maximumLineCount: 1
        }
    }
    IconButton {
        id: cancel

        anchors.right: parent.right
        anchors.rightMargin: 6
        anchors.verticalCenter: parent.verticalCenter
        visible: field.length > 0
        icon.name: "close"
        iconSize: 20
        color: Theme.secondaryTextColor
        text: Tr.t("common.cancel")
        onClicked: bar.search.closeRoomSearch()
    }
}
