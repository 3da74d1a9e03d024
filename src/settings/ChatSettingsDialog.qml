import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Services
import Tavu.Settings
import Tavu.Ui

// The user's preferences. Each choice takes effect at once. Agreed: there is a button "Save" all the same, which only
// closes the dialog. Only a new language is given back as the dialog's answer, as it rebuilds all views, this one too.
AppPopup {
    id: dialog

    maximumWidth: 520
    margins: 12

    background: Rectangle {
        radius: 12
        color: Theme.themePageBackgroundColor
        border.width: Theme.isDarkTheme ? 1 : 0
        border.color: "#29FFFFFF"

        SoftShadow { anchors.fill: parent; blur: 32; drop: 10; color: "#4D000000" }
    }

    component Line: Rectangle { Layout.fillWidth: true; implicitHeight: 1; color: Theme.themedBorderColor }

    // A switch of UserSettings, by its name there
    component Choice: SettingsSwitch {
        property string name
        property string key // the key of its text, and of the explanation below
        property bool isExplained

        text: Tr.t(key)
        hint: isExplained ? Tr.t(key + "_desc") : ""
        isOn: UserSettings[name]
        onToggledTo: on => UserSettings[name] = on
    }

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
            T.ScrollBar.vertical: AppScrollBar {}

            ColumnLayout {
                id: column

                x: 14
                y: 10
                width: flickable.width - 28
                spacing: 14

                SettingsCard {
                    Layout.fillWidth: true

                    SettingsSwitch {
                        icon.name: isOn ? "dark-mode" : "light-mode"
                        text: Tr.t("settings.dark_mode")
                        hint: Tr.t(isOn ? "settings.dark_mode_on" : "settings.dark_mode_off")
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
                            autoRepeat: true
                            enabled: UserSettings.fontSize > slider.from
                            onClicked: UserSettings.fontSize -= 1
                        }
                        AppSlider {
                            id: slider

                            Layout.fillWidth: true
                            from: UserSettings.smallestFontSize
                            to: UserSettings.largestFontSize
                            stepSize: 1
                            snapMode: AppSlider.SnapAlways
                            value: UserSettings.fontSize
                            Accessible.name: Tr.t("settings.font_size")
                            onMoved: UserSettings.fontSize = value
                        }
                        IconButton {
                            icon.name: "add"
                            text: Tr.t("settings.font_increase")
                            autoRepeat: true
                            enabled: UserSettings.fontSize < slider.to
                            onClicked: UserSettings.fontSize += 1
                        }
                    }
                    AppText {
                        Layout.fillWidth: true
                        // As high as the largest letters, so that the slider doesn't move while it is dragged.
                        Layout.preferredHeight: 44
                        text: Tr.rightToLeft ? "أ ب ج" : "Aa Bb Cc"
                        font.pixelSize: UserSettings.fontSize
                        font.weight: UserSettings.boldText ? Font.Bold : Font.Normal
                        horizontalAlignment: Text.AlignHCenter
                        verticalAlignment: Text.AlignVCenter
                        maximumLineCount: 1
                    }
                    AppButton {
                        Layout.alignment: Qt.AlignHCenter
                        kind: AppButton.Plain
                        icon.name: "restart-alt"
                        text: Tr.t("settings.font_reset")
                        enabled: UserSettings.fontSize !== UserSettings.standardFontSize
                        onClicked: UserSettings.fontSize = UserSettings.standardFontSize
                    }
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "text-fields"
                    title: Tr.t("settings.text_color")

                    Choice { name: "boldText"; key: "settings.bold_text" }
                    Pressable {
                        Layout.fillWidth: true
                        text: Tr.t("settings.text_color")
                        shrink: 0.99
                        onClicked: SettingsDialogs.pickTextColor()

                        contentItem: RowLayout {
                            AppText {
                                Layout.fillWidth: true
                                // In the dark theme, texts have the colour of their writer's role.
                                text: Tr.t(Theme.isDarkTheme ? "settings.text_color" : "settings.text_color_preview")
                                look: Theme.labelLarge
                                font.weight: UserSettings.boldText ? Font.Bold : Font.Normal
                                color: Theme.isDarkTheme ? "#FFFFFF" : UserSettings.textColor
                            }
                            GradientBox {
                                implicitWidth: 36
                                implicitHeight: 36
                                radius: 18
                                direction: GradientBox.Around
                                colors: ["#FF0000", "#FF00FF", "#0000FF", "#00FFFF", "#00FF00", "#FFFF00", "#FF0000"]

                                Rectangle {
                                    anchors.centerIn: parent
                                    width: 28
                                    height: 28
                                    radius: 14
                                    color: UserSettings.textColor
                                    border.width: 2
                                    border.color: "#FFFFFF"
                                }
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

                    Choice { name: "muteAllSoundNotifications"; key: "settings.mute_all_sounds"; icon.name: "notifications-off"; isExplained: true }
                    Line {}
                    SettingsSwitch {
                        icon.name: "do-not-disturb-on"
                        text: Tr.t("settings.silent_background_private")
                        hint: Tr.t("settings.silent_background_private_desc")
                        isOn: UserSettings.silentPrivateAlerts
                        onToggledTo: on => SettingsDialogs.setSilentPrivateAlerts(on)
                    }
                    Line {}
                    Choice { name: "muteSoundsWhileTalking"; key: "settings.mute_while_talking"; icon.name: "record-voice-over" }
                    Line {}
                    Choice { name: "showJoinLeaveMessages"; key: "settings.join_leave_messages"; icon.name: "chat"; isExplained: true }
                    Line {}
                    Choice { name: "showJoinLeaveNotifications"; key: "settings.join_leave_notifications"; icon.name: "notifications"; isExplained: true }
                    Line {}
                    Choice { name: "clickableLinks"; key: "settings.clickable_chat_links"; icon.name: "link"; isExplained: true }
                }
                SettingsCard {
                    id: shortcuts

                    readonly property bool hasSupporters: Doors.isOpen("gift_leaderboard")
                    readonly property bool hasAssistant: Doors.isOpen("assistant")
                    readonly property bool hasGames: Doors.isOpen("games")

                    Layout.fillWidth: true
                    visible: hasSupporters || hasAssistant || hasGames
                    icon: "menu-open"
                    title: Tr.t("settings.drawer_shortcuts_title")

                    Choice { visible: shortcuts.hasSupporters; name: "showSupportersInDrawer"; key: "settings.show_supporters"; icon.name: "leaderboard" }
                    Choice { visible: shortcuts.hasAssistant; name: "showAiFriendInDrawer"; key: "settings.show_ai_friend"; icon.name: "smart-toy" }
                    Choice { visible: shortcuts.hasGames; name: "showGamesInDrawer"; key: "settings.show_games"; icon.name: "sports-esports" }
                }
                SettingsCard {
                    Layout.fillWidth: true
                    icon: "language"
                    title: Tr.t("lang.select_language")

                    RowLayout {
                        spacing: 8

                        Repeater {
                            model: Tr.languages

                            SettingsTile {
                                required property var modelData

                                text: modelData.name
                                country: modelData.country
                                isChosen: Tr.locale === modelData.code
                                onClicked: if (!isChosen) dialog.answered(modelData.code)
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
