import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Ui

// Answers with the path of the chosen file. For systems that have no such dialog of their own.
AppDialog {
    id: dialog

    required property var endings
    required property string folder

    maximumWidth: 520
    hasCloseButton: true

    FileRows {
        id: files

        endings: dialog.endings
        folder: dialog.folder
    }

    Flow {
        Layout.fillWidth: true
        spacing: 6

        Repeater {
            model: files.places()

            Pressable {
                id: place

                required property string modelData
                readonly property bool isHere: files.folder === modelData

                horizontalPadding: 12
                verticalPadding: 6
                text: modelData.slice(modelData.lastIndexOf("/") + 1)
                onClicked: files.folder = modelData

                contentItem: AppText {
                    text: place.text
                    look: Theme.labelLarge
                    color: place.isHere ? Theme.textOn(Theme.primaryColor) : Theme.themeTextColor
                }
                background: Rectangle {
                    radius: Theme.radius
                    color: place.isHere ? Theme.primaryColor : Theme.tint(Theme.themeTextColor, place.hovered ? 0.12 : 0.06)
                }
            }
        }
    }
    RowLayout {
        Layout.fillWidth: true

        IconButton {
            icon.name: "arrow-upward"
            text: Tr.t("files.up")
            enabled: files.parentFolder !== ""
            onClicked: files.folder = files.parentFolder
        }
        AppText {
            Layout.fillWidth: true
            text: files.folder
            color: Theme.secondaryTextColor
            wrapMode: Text.NoWrap
            elide: Text.ElideMiddle
        }
    }
    Item {
        Layout.fillWidth: true
        Layout.preferredHeight: Math.max(160, Math.min(380, (dialog.parent?.height ?? 0) - 300))

        ListView {
            id: list

            anchors.fill: parent
            clip: true
            model: files
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: AppScrollBar {}
            delegate: FileRow {
                width: ListView.view.width
                onClicked: isFolder ? files.folder = path : dialog.answered(path)
            }
        }
        StatePanel {
            anchors.fill: parent
            visible: files.isEmpty || files.isReading
            loading: files.isReading
            icon: "folder-open"
            title: loading ? "" : Tr.t("files.none")
        }
    }
}
