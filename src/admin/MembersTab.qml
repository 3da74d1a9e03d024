import QtQuick
import Tavu.Admin
import Tavu.Ui

DashboardFrame {
    id: view

    required property RoomMembers tab

    section: view.tab

    Item {
        id: top

        x: 20
        width: parent.width - 40
        height: 48

        AppTextField {
            id: field

            anchors.left: parent.left
            anchors.right: addButton.visible ? addButton.left : parent.right
            anchors.rightMargin: addButton.visible ? 12 : 0
            placeholderText: Tr.t("admin.search_member")
            text: view.tab.query
            onTextEdited: view.tab.query = text

            IconButton {
                anchors.right: parent.right
                anchors.rightMargin: 4
                anchors.verticalCenter: parent.verticalCenter
                visible: field.length > 0
                icon.name: "close"
                iconSize: 20
                text: Tr.t("common.close")
                color: Theme.secondaryTextColor
                onClicked: {
                    field.clear()
                    view.tab.query = ""
                }
            }
        }
        AppButton {
            id: addButton

            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            visible: view.tab.mayAdd
            icon.name: "person-add"
            text: Tr.t("admin.add_button")
            color: "#16A34A"
            onClicked: view.tab.addMember()
        }
    }
    Flow {
        id: filters

        anchors.top: top.bottom
        anchors.topMargin: 8
        x: 20
        width: parent.width - 40
        spacing: 8

        Repeater {
            model: view.tab.filters.length // a number, so the buttons are kept when their texts change

            Pressable {
                id: chip

                required property int index
                readonly property var shown: view.tab.filters[index]
                readonly property bool isChosen: view.tab.filter === shown.filter
                readonly property color accent: Theme.distinct(shown.color)

                height: 32
                text: `${shown.text} ${shown.count}`
                horizontalPadding: 12
                radius: 16
                ringGap: -2
                Accessible.role: Accessible.RadioButton
                Accessible.checked: isChosen
                onClicked: view.tab.filter = shown.filter

                contentItem: AppText {
                    text: chip.text
                    look: Theme.labelMedium
                    font.weight: Font.DemiBold
                    color: chip.isChosen ? Theme.textOn(chip.accent) : chip.accent
                    verticalAlignment: Text.AlignVCenter
                }
                background: Rectangle {
                    radius: 16
                    color: chip.isChosen ? chip.accent : Theme.blend(Theme.themeForegroundColor, chip.accent, chip.hovered ? 0.12 : 0)
                    border.color: Theme.tint(chip.accent, 0.4)
                }
            }
        }
    }
    // Lets a master move the login of the service's own staff to another account.
    Rectangle {
        id: master

        anchors.top: filters.bottom
        anchors.topMargin: 12
        x: 20
        width: parent.width - 40
        height: visible ? 60 : 0
        visible: view.tab.maySwitchOwnLogin
        radius: Theme.radius
        color: Theme.themeForegroundColor
        border.color: "#D4A017"

        AppText {
            anchors.left: parent.left
            anchors.leftMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            text: "MASTER"
            look: Theme.titleMedium
            color: Theme.distinct("#D4A017")
        }
        AppButton {
            anchors.right: parent.right
            anchors.rightMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            implicitHeight: 36
            kind: AppButton.Outlined
            color: Theme.distinct("#D4A017")
            text: Tr.t("admin.switch_login_button")
            onClicked: view.tab.switchOwnLogin()
        }
    }
    CardListView {
        anchors.top: master.bottom
        anchors.topMargin: 4
        anchors.bottom: parent.bottom
        width: parent.width
        rows: view.tab.rows
        emptyIcon: "groups"
        emptyText: view.tab.emptyText
        onRefresh: view.tab.reload()
    }
}
