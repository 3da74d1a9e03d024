import QtQuick
import Tavu.Admin
import Tavu.Ui

// Adds somebody to the room's list of members. Its result is his name, once the service has added him.
BottomSheet {
    id: sheet

    required property NewMember member
    readonly property Connections closing: Connections {
        target: sheet.member.sending
        function onDone(name: var) { sheet.answered(name) }
    }

    hasChanges: name.text !== "" || userId.text !== ""
    onAboutToShow: member.setOwner(sheet)

    AppText {
        width: parent.width
        text: Tr.t("admin.add_member_title")
        look: Theme.titleMedium
    }
    AppTextField {
        id: name

        width: parent.width
        focus: true
        placeholderText: Tr.t("admin.member_name_hint")
        Accessible.name: Tr.t("admin.member_name_label")
        onAccepted: userId.forceActiveFocus()
    }
    AppTextField {
        id: userId

        width: parent.width
        placeholderText: Tr.t("admin.member_user_id_hint")
        Accessible.name: Tr.t("admin.member_user_id_label")
        inputMethodHints: Qt.ImhDigitsOnly
        onAccepted: sheet.member.submitAddMember(name.text, text)
    }
    AppText {
        width: parent.width
        text: Tr.t("admin.membership_type")
        look: Theme.titleSmall
    }
    Grid {
        id: roles

        width: parent.width
        columns: Math.min(3, sheet.member.roles.length)
        spacing: 8

        Repeater {
            model: sheet.member.roles

            Pressable {
                id: option

                required property var modelData
                readonly property bool isChosen: sheet.member.role === modelData.role
                readonly property color accent: Theme.distinct(modelData.color)

                width: (roles.width - (roles.columns - 1) * roles.spacing) / roles.columns
                height: 48
                text: modelData.text
                ringGap: -2
                Accessible.role: Accessible.RadioButton
                Accessible.checked: isChosen
                onClicked: sheet.member.role = modelData.role

                contentItem: AppText {
                    text: option.text
                    look: Theme.labelMedium
                    font.weight: option.isChosen ? Font.Bold : Font.Medium
                    color: !option.isChosen ? Theme.themeTextColor
                                            : Theme.isDarkTheme ? option.accent : Theme.blend(option.accent, "#000000", 0.2)
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                    maximumLineCount: 2
                }
                background: Rectangle {
                    radius: Theme.radius
                    color: Theme.tint(option.accent, option.isChosen ? 0.12 : option.hovered ? 0.05 : 0)
                    border.width: option.isChosen ? 2 : 1
                    border.color: option.isChosen ? option.accent : Theme.themedBorderColor
                }
            }
        }
    }
    Item {
        width: parent.width
        height: visible ? rights.height : 0
        visible: sheet.member.isStaff

        SheetEntry {
            id: rights

            width: parent.width - (reset.visible ? reset.width : 0)
            icon.name: "tune"
            text: Tr.t("admin.customize_permissions")
            hint: Tr.t(sheet.member.isCustom ? "admin.custom_permissions" : "admin.use_default")
            color: sheet.member.isCustom ? Theme.distinct("#EA580C") : Theme.themeTextColor
            onClicked: sheet.member.customizeNewMemberPermissions(name.text)
        }
        IconButton {
            id: reset

            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            visible: sheet.member.isCustom
            icon.name: "restart-alt"
            text: Tr.t("admin.use_default")
            onClicked: sheet.member.useDefault()
        }
    }
    AppText {
        width: parent.width
        visible: text !== ""
        text: sheet.member.sending.errorText
        color: Theme.dangerTextColor
    }
    AppButton {
        width: parent.width
        icon.name: "person-add"
        text: Tr.t("admin.add_button")
        color: "#2563EB"
        busy: sheet.member.sending.isRunning
        onClicked: sheet.member.submitAddMember(name.text, userId.text)
    }
}
