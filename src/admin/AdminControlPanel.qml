import QtQuick
import Tavu.Admin
import Tavu.Ui

// The room's control panel. It shows the list of its tabs, or the open tab.
AppPopup {
    id: dialog

    required property AdminPanel panel
    readonly property bool isList: panel.openTab === ""
    readonly property real largestHeight: parent ? Math.round(0.92 * parent.height) : 0

    hasChanges: panel.content?.["hasChanged"] ?? false // only the tabs with a form have this property
    maximumWidth: 720
    width: Math.min(maximumWidth, parent ? parent.width - (parent.width < 520 ? 32 : 56) : maximumWidth)
    height: Math.min(largestHeight, isList ? header.height + tabs.height + 20 : largestHeight)
    onAboutToShow: panel.setOwner(dialog)

    background: Rectangle {
        radius: 20
        color: Theme.blend(Theme.themeSchemeColor, dialog.panel.accent, 0.06)

        SoftShadow { anchors.fill: parent; radius: 20; blur: 28; drop: 10; color: "#2E000000" }
    }

    contentItem: Item {
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        Item {
            id: header

            width: parent.width
            height: 60

            IconButton {
                id: back

                anchors.left: parent.left
                anchors.leftMargin: 8
                anchors.verticalCenter: parent.verticalCenter
                visible: !dialog.isList
                icon.name: "arrow-back"
                text: Tr.t("admin.control_panel")
                onClicked: dialog.askToLeave(() => dialog.panel.open(""))
            }
            Column {
                anchors.left: back.visible ? back.right : parent.left
                anchors.leftMargin: back.visible ? 4 : 20
                anchors.right: buttons.left
                anchors.verticalCenter: parent.verticalCenter

                AppText {
                    width: parent.width
                    text: dialog.panel.title
                    look: Theme.titleMedium
                    maximumLineCount: 2
                }
                AppText {
                    width: parent.width
                    visible: dialog.isList && text !== ""
                    text: dialog.panel.roomLine
                    look: Theme.bodySmall
                }
            }
            Row {
                id: buttons

                anchors.right: parent.right
                anchors.rightMargin: 8
                anchors.verticalCenter: parent.verticalCenter

                // Agreed: only the bans have this button. Lists are also loaded anew when they are pulled down.
                IconButton {
                    visible: dialog.panel.openTab === "bans"
                    enabled: !dialog.panel.isLoading
                    icon.name: dialog.panel.isLoading ? "" : "refresh"
                    text: Tr.t("admin.refresh_data")
                    onClicked: dialog.panel.reload()

                    BusyIndicator {
                        anchors.centerIn: parent
                        width: 18
                        height: 18
                        visible: dialog.panel.isLoading
                    }
                }
                IconButton {
                    icon.name: "close"
                    text: Tr.t("admin.cancel")
                    onClicked: dialog.askToLeave()
                }
            }
        }
        Flickable {
            anchors.fill: parent
            anchors.topMargin: header.height
            visible: dialog.isList
            contentHeight: tabs.height + 16
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height

            Grid {
                id: tabs

                x: 16
                width: parent.width - 32
                columns: width < 480 ? 1 : 2
                spacing: 6

                Repeater {
                    model: dialog.panel.tabs

                    PanelTabButton {
                        required property var modelData

                        width: (tabs.width - (tabs.columns - 1) * tabs.spacing) / tabs.columns
                        icon.name: modelData.icon
                        text: modelData.text
                        accent: modelData.color
                        onClicked: dialog.panel.open(modelData.id)
                    }
                }
                AppText {
                    width: tabs.width
                    height: visible ? 120 : 0
                    visible: dialog.panel.tabs.length === 0
                    text: Tr.t("admin.no_permissions")
                    color: Theme.secondaryTextColor
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                }
            }
        }
        Loader {
            id: content

            readonly property string view: dialog.panel.view

            anchors.fill: parent
            anchors.topMargin: header.height
            clip: true
            onViewChanged: view === "" ? source = "" : setSource(view + ".qml", {tab: dialog.panel.content})
        }
    }
}
