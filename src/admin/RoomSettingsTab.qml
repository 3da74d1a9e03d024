import QtQuick
import QtQuick.Templates as T
import Tavu.Admin
import Tavu.Ui

TabFrame {
    id: view

    required property RoomSettingsForm tab

    isKnown: tab.isKnown
    errorText: tab.errorText
    onRetry: tab.reload()

    component Tip: AppText {
        width: parent?.width ?? 0
        font.pixelSize: 11
        color: Theme.secondaryTextColor
    }

    Flickable {
        id: list

        anchors.fill: parent
        anchors.bottomMargin: save.height + 24
        contentHeight: column.height
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: AppScrollBar {}

        Column {
            id: column

            x: 20
            width: parent.width - 40
            topPadding: 4
            bottomPadding: 12
            spacing: 20

            PanelSection {
                icon: "palette"
                title: Tr.t("admin.settings_room_color")

                Tip { text: Tr.t("admin.settings_choose_color"); font.pixelSize: 14 }
                LookPicker {
                    width: parent.width
                    looks: view.tab.looks
                    chosen: view.tab.settings.chatTemplate
                    onPicked: id => view.tab.settings.chatTemplate = id
                }
                Tip { text: Tr.t("admin.settings_selected_template", { name: view.tab.selectedTemplateName }); font.pixelSize: 12 }
            }
            PanelSection {
                icon: "videocam"
                title: Tr.t("admin.settings_camera_permission")

                PillTabs {
                    id: cameras

                    width: parent.width
                    model: [
                        { text: Tr.t("admin.settings_camera_all") },
                        { text: Tr.t("admin.settings_camera_members") },
                        { text: Tr.t("admin.settings_camera_admins") }
                    ]
                    current: view.tab.settings.cameraMode
                    onCurrentChanged: view.tab.settings.cameraMode = current

                    // A click on the control ends its binding to `cameraMode`. Without this, changes by
                    // others would not be shown.
                    Connections {
                        target: view.tab
                        function onChanged() { cameras.current = view.tab.settings.cameraMode }
                    }
                }
            }
            PanelSection {
                icon: "lock"
                title: Tr.t("admin.settings_access")

                SwitchCard {
                    width: parent.width
                    icon: "lock"
                    accent: "#FF9800"
                    title: Tr.t("admin.settings_lock_room")
                    hint: Tr.t("admin.settings_lock_desc")
                    isOn: view.tab.settings.roomLocked
                    onToggledTo: on => view.tab.settings.roomLocked = on
                }
                Tip { visible: lockMessage.visible; text: Tr.t("admin.settings_lock_message_label"); font.pixelSize: 12 }
                AppTextArea {
                    id: lockMessage

                    width: parent.width
                    visible: view.tab.settings.roomLocked
                    placeholderText: Tr.t("admin.settings_lock_message_hint")
                    lines: 2
                    longest: 200
                    value: view.tab.settings.lockMessage
                    onEdited: view.tab.settings.lockMessage = text
                }
                SwitchCard {
                    width: parent.width
                    icon: "forum"
                    accent: "#009688"
                    title: Tr.t("admin.settings_private_chat")
                    hint: Tr.t("admin.settings_private_chat_desc")
                    isOn: !view.tab.settings.privateChatMembersOnly
                    onToggledTo: on => view.tab.settings.privateChatMembersOnly = !on
                }
            }
            PanelSection {
                visible: view.tab.isMaster
                icon: "vpn-key"
                title: Tr.t("admin.settings_master_section")

                SwitchCard {
                    width: parent.width
                    icon: "swap-horiz"
                    accent: "#D4A017"
                    title: Tr.t("admin.settings_switch_login_enable")
                    hint: Tr.t("admin.settings_switch_login_enable_desc")
                    isOn: view.tab.settings.switchLoginEnabled
                    onToggledTo: on => view.tab.settings.switchLoginEnabled = on
                }
            }
            PanelSection {
                icon: "timer"
                title: Tr.t("admin.settings_talk_times")

                Repeater {
                    model: view.tab.talkTimes

                    IconCard {
                        id: row

                        required property int index
                        required property var modelData

                        width: column.width
                        icon: "timer"
                        accent: modelData.color

                        AppText { width: parent.width; text: row.modelData.text; look: Theme.titleSmall }

                        end: AppTextField {
                            id: seconds

                            // What others have saved follows while the user doesn't write here.
                            function follow() {
                                if (!activeFocus)
                                    text = view.tab.talkTime(row.index)
                                errorText = view.tab.talkTimeError(row.index)
                            }

                            width: 80
                            horizontalAlignment: TextInput.AlignHCenter
                            inputMethodHints: Qt.ImhDigitsOnly
                            leftPadding: 8
                            rightPadding: 8
                            Accessible.name: row.modelData.text
                            Component.onCompleted: follow()
                            onTextEdited: view.tab.enterTalkTime(row.index, text)

                            Connections {
                                target: view.tab
                                function onChanged() { seconds.follow() }
                            }
                        }
                    }
                }
            }
            PanelSection {
                icon: "waving-hand"
                title: Tr.t("admin.settings_welcome_message")

                AppTextArea {
                    id: welcome

                    width: parent.width
                    placeholderText: Tr.t("admin.settings_welcome_hint")
                    longest: 400
                    value: view.tab.settings.welcomeMessage
                    onEdited: view.tab.settings.welcomeMessage = text
                }
                Tip { text: Tr.t("admin.settings_welcome_tip") }
            }
            PanelSection {
                icon: "description"
                title: Tr.t("admin.settings_room_description")

                PremiumOnly {
                    anchors.left: parent?.left
                    visible: !view.tab.isPremium
                    width: Math.min(implicitWidth, parent.width)
                    text: Tr.t("admin.settings_description_premium_only")
                }
                AppTextArea {
                    id: description

                    width: parent.width
                    visible: view.tab.isPremium
                    placeholderText: Tr.t("admin.settings_description_hint")
                    longest: 200
                    value: view.tab.settings.description
                    onEdited: view.tab.settings.description = text
                }
                Tip { visible: view.tab.isPremium; text: Tr.t("admin.settings_description_tip") }
            }
            PanelSection {
                icon: "image"
                title: Tr.t("admin.settings_room_image")

                RoomImageCard { width: parent.width; tab: view.tab }
            }
        }
    }
    AppButton {
        id: save

        function isTooLong(text: var): bool { return text.visible && text.isTooLong }

        x: 20
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 16
        width: parent.width - 40
        busy: view.tab.isSaving
        enabled: !busy && !isTooLong(lockMessage) && !isTooLong(welcome) && !isTooLong(description)
        icon.name: "save"
        text: Tr.t(busy ? "admin.settings_saving" : "admin.settings_save")
        onClicked: view.tab.save()
    }
}
