import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Ui

// Shows an announcement of the staff.
AppPopup {
    id: dialog

    required property string senderName
    required property string text
    required property string imageUrl
    required property color accent
    readonly property color ink: Theme.textOn(accent)
    required property string copyText

    maximumWidth: 380

    background: Rectangle {
        color: Theme.themeForegroundColor
        radius: 24

        SoftShadow { anchors.fill: parent; radius: 24; blur: 30; drop: 10; color: Theme.tint(dialog.accent, 0.3) }
    }

    contentItem: ColumnLayout {
        spacing: 0
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        GradientBox {
            Layout.fillWidth: true
            implicitHeight: 56
            radius: 24
            flatBottom: true
            direction: GradientBox.Horizontal
            colors: [dialog.accent, Qt.lighter(dialog.accent, 1.15)]

            RowLayout {
                anchors { fill: parent; leftMargin: 20; rightMargin: 12 }
                spacing: 8

                AppIcon {
                    icon: "campaign"
                    size: 20
                    color: dialog.ink
                }
                AppText {
                    Layout.fillWidth: true
                    text: Tr.t("public_msg.title")
                    look: Theme.titleMedium
                    color: dialog.ink
                    maximumLineCount: 1
                }
                IconButton {
                    icon.name: "content-copy"
                    iconSize: 18
                    color: dialog.ink
                    text: Tr.t("public_msg.copy")
                    onClicked: MessageActions.copyText(dialog.copyText)
                }
                IconButton {
                    icon.name: "close"
                    iconSize: 20
                    color: dialog.ink
                    focus: true
                    text: Tr.t("common.close")
                    onClicked: dialog.answered(true)
                }
            }
        }
        Flickable {
            id: flickable

            Layout.fillWidth: true
            Layout.fillHeight: true
            implicitHeight: column.implicitHeight + 32
            contentHeight: column.implicitHeight + 32
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            T.ScrollBar.vertical: AppScrollBar { bottomPadding: 20 } // above the round corner

            ColumnLayout {
                id: column

                x: 20
                y: 16
                width: flickable.width - 40
                spacing: 10

                AppText {
                    Layout.fillWidth: true
                    visible: text !== ""
                    text: dialog.senderName
                    look: Theme.titleSmall
                    color: Theme.distinct(dialog.accent)
                }
                Picture {
                    id: picture

                    Layout.fillWidth: true
                    Layout.preferredHeight: status === Picture.Ready ? 240 : 120
                    visible: dialog.imageUrl !== ""
                    address: dialog.imageUrl
                    cover: false
                    radius: 16

                    BusyIndicator {
                        anchors.centerIn: parent
                        visible: picture.status === Picture.Loading
                    }
                    AppText {
                        anchors.centerIn: parent
                        visible: picture.status === Picture.Failed
                        text: Tr.t("public_msg.image_load_failed")
                        color: Theme.secondaryTextColor
                    }
                }
                Rectangle {
                    Layout.fillWidth: true
                    implicitHeight: words.implicitHeight + 32
                    visible: dialog.text !== ""
                    radius: 16
                    color: Theme.tint(dialog.accent, 0.06)
                    border.color: Theme.tint(dialog.accent, 0.15)

                    AppText {
                        id: words

                        anchors { fill: parent; margins: 16 }
                        text: RowTexts.linesApart(dialog.text)
                        look: Theme.bodyLarge
                        lineHeight: Math.round(font.pixelSize * 1.7)
                        horizontalAlignment: Text.AlignHCenter
                    }
                }
            }
        }
    }
}
