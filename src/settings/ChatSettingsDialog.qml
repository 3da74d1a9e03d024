import QtQuick
import QtQuick.Layouts
import Tavu.Services
import Tavu.Settings
import Tavu.Ui

// The user's own preferences. Each choice holds at once; the answer is a language that was chosen.
AppPopup {
    id: dialog

    maximumWidth: 520
    margins: 12

    background: Rectangle {
        radius: 12
        color: Theme.themePageBackgroundColor

        SoftShadow { anchors.fill: parent; blur: 32; drop: 10; color: "#4D000000" }
    }

    component Line: Rectangle { Layout.fillWidth: true; implicitHeight: 1; color: Theme.themedBorderColor }

    contentItem: ColumnLayout {
        spacing: 0
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        RowLayout {
            Layout.margins: 8
            Layout.leftMargin: 16
            spacing: 10

            AppIcon { icon: "settings"; color: Theme.primaryColor }
            AppText { Layout.fillWidth: true; text: Tr.t("settings.title"); look: Theme.titleMedium }
            IconButton { icon.name: "close"; text: Tr.t("settings.close"); onClicked: dialog.close() }
        }
        Line {}
        Flickable {
            id: flickable

            Layout.fillWidth: true
            Layout.fillHeight: true
            implicitHeight: column.implicitHeight + 20
            contentHeight: implicitHeight
            boundsBehavior: Flickable.StopAtBounds
            clip: true

            ColumnLayout {
                id: column

                x: 14
                y: 10
                width: flickable.width - 28
                spacing: 14

                SettingsCard {
                    Layout.fillWidth: true
                    icon: UserSettings.darkMode ? "dark-mode" : "light-mode"
                    title: Tr.t("settings.dark_mode")

                    SettingsSwitch {
                        text: Tr.t(isOn ? "settings.dark_mode_on" : "settings.dark_mode_off")
                        isOn: UserSettings.darkMode
                        onToggledTo: on => UserSettings.darkMode = on
                    }
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "font-download"
                    title: Tr.t("settings.font_type")

                    RowLayout {
                        spacing: 8

                        SettingsTile {
                            text: Tr.t("settings.font_app")
                            hint: Tr.t("settings.font_default")
                            isChosen: UserSettings.useAppFont
                            onClicked: UserSettings.useAppFont = true
                        }
                        SettingsTile {
                            text: Tr.t("settings.font_device")
                            isChosen: !UserSettings.useAppFont
                            onClicked: UserSettings.useAppFont = false
                        }
                    }
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "format-size"
                    title: Tr.t("settings.font_size")
                    value: UserSettings.fontSize.toFixed(0)

                    RowLayout {
                        spacing: 4

                        IconButton {
                            icon.name: "remove"
                            text: Tr.t("settings.font_decrease")
                            enabled: UserSettings.fontSize > slider.from
                            onClicked: UserSettings.decreaseChatFontSize()
                        }
                        AppSlider {
                            id: slider

                            Layout.fillWidth: true
                            from: 16
                            to: 30
                            stepSize: 1
                            snapMode: AppSlider.SnapAlways
                            value: UserSettings.fontSize
                            Accessible.name: Tr.t("settings.font_size")
                            onMoved: UserSettings.fontSize = value
                        }
                        IconButton {
                            icon.name: "add"
                            text: Tr.t("settings.font_increase")
                            enabled: UserSettings.fontSize < slider.to
                            onClicked: UserSettings.increaseChatFontSize()
                        }
                    }
                    AppButton {
                        Layout.alignment: Qt.AlignHCenter
                        kind: AppButton.Plain
                        icon.name: "restart-alt"
                        text: Tr.t("settings.font_reset")
                        enabled: UserSettings.fontSize !== 24
                        onClicked: UserSettings.resetChatFontSize()
                    }
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "text-fields"
                    title: Tr.t("settings.text_color")

                    SettingsSwitch {
                        text: Tr.t("settings.bold_text")
                        isOn: UserSettings.boldText
                        onToggledTo: on => UserSettings.boldText = on
                    }
                    Pressable {
                        Layout.fillWidth: true
                        text: Tr.t("settings.text_color")
                        shrink: 0.99
                        onClicked: SettingsDialogs.pickChatTextColor()

                        contentItem: RowLayout {
                            AppText { Layout.fillWidth: true; text: Tr.t("settings.text_color"); look: Theme.labelLarge }
                            Rectangle {
                                implicitWidth: 36
                                implicitHeight: 36
                                radius: 18
                                color: UserSettings.textColor
                                border.width: 3
                                border.color: Theme.secondaryGrey
                            }
                        }
                    }
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "chat-bubble-outline"
                    title: Tr.t("settings.bubble_alignment")

                    // The sides are the same in every language.
                    RowLayout {
                        spacing: 8
                        LayoutMirroring.enabled: false

                        SettingsTile {
                            icon.name: "swap-horiz"
                            text: Tr.t("settings.bubble_align_default")
                            isChosen: UserSettings.bubbleAlignment === Tavu.BubbleAlignmentMode.Standard
                            onClicked: UserSettings.bubbleAlignment = Tavu.BubbleAlignmentMode.Standard
                        }
                        SettingsTile {
                            icon.name: "format-align-right"
                            text: Tr.t("settings.bubble_align_all_right")
                            isChosen: UserSettings.bubbleAlignment === Tavu.BubbleAlignmentMode.AllRight
                            onClicked: UserSettings.bubbleAlignment = Tavu.BubbleAlignmentMode.AllRight
                        }
                        SettingsTile {
                            icon.name: "format-align-left"
                            text: Tr.t("settings.bubble_align_all_left")
                            isChosen: UserSettings.bubbleAlignment === Tavu.BubbleAlignmentMode.AllLeft
                            onClicked: UserSettings.bubbleAlignment = Tavu.BubbleAlignmentMode.AllLeft
                        }
                    }
                }
                DeviceChoiceSection {
                    Layout.fillWidth: true
                    icon: "mic"
                    title: Tr.t("settings.audio_input_title")
                    devices: SettingsDialogs.microphones
                    emptyText: Tr.t("settings.no_audio_input")
                    onChosen: id => SettingsDialogs.chooseMicrophone(id)
                }
                DeviceChoiceSection {
                    Layout.fillWidth: true
                    icon: "volume-up"
                    title: Tr.t("settings.audio_output_title")
                    devices: SettingsDialogs.speakers
                    emptyText: Tr.t("settings.no_audio_output")
                    onChosen: id => SettingsDialogs.chooseSpeaker(id)
                }
                DeviceChoiceSection {
                    Layout.fillWidth: true
                    icon: "videocam"
                    title: Tr.t("settings.camera_input_title")
                    devices: SettingsDialogs.cameras
                    emptyText: Tr.t("settings.no_camera_input")
                    onChosen: id => SettingsDialogs.chooseCamera(id)
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "tune"
                    title: Tr.t("settings.behavior_title")

                    SettingsSwitch {
                        icon.name: "notifications-off"
                        text: Tr.t("settings.mute_all_sounds")
                        hint: Tr.t("settings.mute_all_sounds_desc")
                        isOn: UserSettings.muteAllSoundNotifications
                        onToggledTo: on => UserSettings.muteAllSoundNotifications = on
                    }
                    Line {}
                    SettingsSwitch {
                        icon.name: "do-not-disturb-on"
                        text: Tr.t("settings.silent_background_private")
                        hint: Tr.t("settings.silent_background_private_desc")
                        isOn: UserSettings.silentPrivateAlerts
                        onToggledTo: on => SettingsDialogs.setSilentPrivateAlerts(on)
                    }
                    Line {}
                    SettingsSwitch {
                        icon.name: "record-voice-over"
                        text: Tr.t("settings.mute_while_talking")
                        isOn: UserSettings.muteSoundsWhileTalking
                        onToggledTo: on => UserSettings.muteSoundsWhileTalking = on
                    }
                    Line {}
                    SettingsSwitch {
                        icon.name: "chat"
                        text: Tr.t("settings.join_leave_messages")
                        hint: Tr.t("settings.join_leave_messages_desc")
                        isOn: UserSettings.showJoinLeaveMessages
                        onToggledTo: on => UserSettings.showJoinLeaveMessages = on
                    }
                    Line {}
                    SettingsSwitch {
                        icon.name: "notifications"
                        text: Tr.t("settings.join_leave_notifications")
                        hint: Tr.t("settings.join_leave_notifications_desc")
                        isOn: UserSettings.showJoinLeaveNotifications
                        onToggledTo: on => UserSettings.showJoinLeaveNotifications = on
                    }
                    Line {}
                    SettingsSwitch {
                        icon.name: "link"
                        text: Tr.t("settings.clickable_chat_links")
                        hint: Tr.t("settings.clickable_chat_links_desc")
                        isOn: UserSettings.clickableLinks
                        onToggledTo: on => UserSettings.clickableLinks = on
                    }
                }
                SettingsCard {
                    id: shortcuts

                    readonly property bool hasSupporters: Openers.offers("gift_leaderboard")
                    readonly property bool hasAssistant: Openers.offers("assistant")
                    readonly property bool hasGames: Openers.offers("games")

                    Layout.fillWidth: true
                    visible: hasSupporters || hasAssistant || hasGames
                    icon: "menu-open"
                    title: Tr.t("settings.drawer_shortcuts_title")

                    SettingsSwitch {
                        visible: shortcuts.hasSupporters
                        icon.name: "leaderboard"
                        text: Tr.t("settings.show_supporters")
                        isOn: UserSettings.showSupportersInDrawer
                        onToggledTo: on => UserSettings.showSupportersInDrawer = on
                    }
                    SettingsSwitch {
                        visible: shortcuts.hasAssistant
                        icon.name: "smart-toy"
                        text: Tr.t("settings.show_ai_friend")
                        isOn: UserSettings.showAiFriendInDrawer
                        onToggledTo: on => UserSettings.showAiFriendInDrawer = on
                    }
                    SettingsSwitch {
                        visible: shortcuts.hasGames
                        icon.name: "sports-esports"
                        text: Tr.t("settings.show_games")
                        isOn: UserSettings.showGamesInDrawer
                        onToggledTo: on => UserSettings.showGamesInDrawer = on
                    }
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "language"
                    title: Tr.t("lang.select_language")

                    RowLayout {
                        spacing: 8

                        Repeater {
                            model: [["ar", "العربية", "SA"], ["en", "English", "US"], ["fr", "Français", "FR"]]

                            SettingsTile {
                                required property var modelData

                                text: modelData[1]
                                country: modelData[2]
                                isChosen: Tr.locale === modelData[0]
                                onClicked: if (!isChosen) dialog.answered(modelData[0])
                            }
                        }
                    }
                }
            }
        }
        Line {}
        RowLayout {
            Layout.margins: 10

            AppButton {
                kind: AppButton.Plain
                color: Theme.isDarkTheme ? "#FFB74D" : "#E65100"
                icon.name: "restart-alt"
                text: Tr.t("settings.reset_all")
                onClicked: SettingsDialogs.confirmResetChatSettings()
            }
            Item { Layout.fillWidth: true }
            AppButton { focus: true; icon.name: "check"; text: Tr.t("settings.save"); onClicked: dialog.close() }
        }
    }
}
