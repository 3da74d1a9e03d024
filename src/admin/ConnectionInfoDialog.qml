import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Admin
import Tavu.Ui

// How somebody is connected.
AppPopup {
    id: dialog

    required property string name
    required property var rows // each {icon, label, value, isCode}
    required property string copied // the text for the clipboard

    readonly property color accent: "#009688"
    readonly property color cardColor: Theme.isDarkTheme ? "#1E2430" : "#FFFFFF"
    readonly property color lineColor: Theme.isDarkTheme ? "#14FFFFFF" : "#59B8BCC6"
    readonly property color strong: Theme.isDarkTheme ? "#FFFFFF" : "#1C2430"
    readonly property color muted: Theme.isDarkTheme ? "#99FFFFFF" : "#6B7280"

    maximumWidth: 400
    surfaceColor: Theme.isDarkTheme ? "#151A24" : "#F3F5F8"
    background: Rectangle {
        radius: 22
        color: dialog.surfaceColor
        border.color: dialog.lineColor

        SoftShadow {
            anchors.fill: parent
            radius: 22
            blur: 28
            drop: 12
            color: Theme.isDarkTheme ? "#80000000" : "#24000000"
        }
    }

    component Label: AppText {
        font.pixelSize: 11
        font.weight: Font.DemiBold
        color: dialog.muted
    }

    contentItem: ColumnLayout {
        spacing: 0
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        GradientBox {
            Layout.fillWidth: true
            implicitHeight: 64
            radius: 22
            flatBottom: true
            direction: GradientBox.Horizontal
            colors: {
                const strengths = Theme.isDarkTheme ? [0.28, 0.12] : [0.14, 0.05]
                const tints = strengths.map(strength => Theme.tint(dialog.accent, strength))
                return Tr.rightToLeft ? tints.reverse() : tints
            }

            RowLayout {
                anchors { fill: parent; leftMargin: 16; rightMargin: 8 }
                spacing: 12

                TintedIconTile {
                    accent: dialog.accent
                    icon: "info"
                    radius: 12
                    highlighted: Theme.isDarkTheme
                }
                AppText {
                    Layout.fillWidth: true
                    text: Tr.t("participants.user_info.title")
                    font.pixelSize: 17
                    font.weight: Font.Bold
                    color: dialog.strong
                }
                IconButton {
                    icon.name: "close"
                    text: Tr.t("common.cancel")
                    color: dialog.muted
                    onClicked: dialog.close()
                }
            }
            Rectangle {
                anchors.bottom: parent.bottom
                width: parent.width
                height: 1
                color: Theme.isDarkTheme ? "#0FFFFFFF" : Theme.tint(dialog.accent, 0.15)
            }
        }
        Flickable {
            id: flickable

            Layout.fillWidth: true
            Layout.fillHeight: true
            implicitHeight: column.height
            contentHeight: column.height
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            T.ScrollBar.vertical: EdgeScrollBar { popup: dialog; list: flickable }

            Column {
                id: column

                x: 16
                width: flickable.width - 32
                topPadding: 16
                bottomPadding: 16
                spacing: 10

                Rectangle {
                    width: parent.width
                    height: Math.max(76, who.height + 24)
                    radius: 16
                    color: dialog.cardColor
                    border.color: dialog.lineColor

                    GradientBox {
                        id: picture

                        anchors.left: parent.left
                        anchors.leftMargin: 12
                        anchors.verticalCenter: parent.verticalCenter
                        width: 52
                        height: 52
                        radius: 26
                        colors: [Theme.tint(dialog.accent, 0.9), Theme.tint(dialog.accent, 0.65)]

                        AppText {
                            anchors.centerIn: parent
                            text: [...dialog.name.trim()][0]?.toUpperCase() ?? "?"
                            font.pixelSize: 22
                            font.weight: Font.ExtraBold
                            color: "#FFFFFF"
                        }
                    }
                    Column {
                        id: who

                        anchors.left: picture.right
                        anchors.right: parent.right
                        anchors.margins: 12
                        anchors.verticalCenter: parent.verticalCenter
                        spacing: 2

                        Label {
                            width: parent.width
                            text: Tr.t("participants.user_info.username")
                        }
                        AppText {
                            width: parent.width
                            text: dialog.name
                            font.pixelSize: 17
                            font.weight: Font.ExtraBold
                            color: dialog.strong
                            maximumLineCount: 2
                        }
                    }
                }
                Repeater {
                    model: dialog.rows

                    Rectangle {
                        id: row

                        required property var modelData

                        width: column.width
                        height: Math.max(58, texts.height + 20)
                        radius: 14
                        color: dialog.cardColor
                        border.color: dialog.lineColor

                        TintedIconTile {
                            id: mark

                            anchors.left: parent.left
                            anchors.leftMargin: 10
                            anchors.verticalCenter: parent.verticalCenter
                            accent: dialog.accent
                            icon: row.modelData.icon
                            side: 38
                            highlighted: Theme.isDarkTheme
                        }
                        Column {
                            id: texts

                            anchors.left: mark.right
                            anchors.right: parent.right
                            anchors.margins: 12
                            anchors.verticalCenter: parent.verticalCenter

                            Label {
                                width: parent.width
                                text: row.modelData.label
                            }
                            AppText {
                                width: parent.width
                                text: row.modelData.value
                                font.family: row.modelData.isCode ? "monospace" : Theme.fontFamily
                                font.pixelSize: 14
                                font.weight: Font.Bold
                                color: dialog.strong
                            }
                        }
                    }
                }
                AppButton {
                    width: parent.width
                    focus: true
                    radius: 14
                    icon.name: "content-copy"
                    text: Tr.t("participants.user_info.copy_button")
                    color: dialog.accent
                    onClicked: Clipboard.copy(dialog.copied, "participants.user_info.copy_all_success")
                }
            }
        }
    }
}
