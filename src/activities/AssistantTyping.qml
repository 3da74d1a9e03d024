import QtQuick
import Tavu.Ui

// Tells that the assistant is writing, until its answer begins.
Rectangle {
    id: bubble

    required property color ink

    implicitWidth: row.width + 24
    implicitHeight: 40
    radius: 14
    color: Theme.blend(Theme.isDarkTheme ? "#2A2A2A" : "#FFFFFF", ink, 0.12)

    Row {
        id: row

        anchors.centerIn: parent
        spacing: 8

        BusyIndicator { anchors.verticalCenter: parent.verticalCenter; width: 16; height: 16; color: bubble.ink }
        AppText { anchors.verticalCenter: parent.verticalCenter; text: Tr.t("ai.typing"); color: bubble.ink; wrapMode: Text.NoWrap }
    }
}
