import QtQuick
import QtQuick.Templates as T
import Tavu.Admin
import Tavu.Ui

TabFrame {
    id: view

    required property AssistantSettings tab
    readonly property var styles: tab.styles // {id, text, hint, icon}

    isKnown: tab.isKnown
    isLoading: tab.isLoading
    errorText: tab.errorText
    onRetry: tab.reload()

    StatePanel {
        anchors.fill: parent
        visible: !view.tab.isEnabled
        icon: "smart-toy"
        text: Tr.t("admin.tavu_ai.not_enabled")
    }
    Flickable {
        id: list

        anchors.fill: parent
        anchors.bottomMargin: bar.visible ? bar.height : 0
        visible: view.tab.isEnabled
        contentHeight: column.height
        clip: true
        boundsBehavior: Flickable.DragOverBounds
        T.ScrollBar.vertical: AppScrollBar {}

        Column {
            id: column

            x: 20
            width: parent.width - 40
            topPadding: 4
            bottomPadding: bar.visible ? 12 : 28
            spacing: 20

            AssistantStatusCard { width: parent.width; tab: view.tab }
            PanelSection {
                icon: "smart-toy"
                title: Tr.t("admin.tavu_ai.bot_name_label")

                AppTextField {
                    width: parent.width
                    placeholderText: Tr.t("admin.tavu_ai.bot_name_hint")
                    longest: view.tab.longestName
                    text: view.tab.botName
                    onTextEdited: view.tab.botName = text
                }
            }
            PanelSection {
                icon: "psychology"
                title: Tr.t("admin.tavu_ai.talk_style")

                Row {
                    id: styleRow

                    width: parent.width
                    spacing: 6

                    Repeater {
                        model: view.styles

                        Pressable {
                            id: style

                            required property var modelData
                            readonly property bool selected: view.tab.style === modelData.id

                            width: (styleRow.width - 18) / 4
                            height: 76
                            ringGap: -2
                            text: modelData.text
                            Accessible.role: Accessible.RadioButton
                            Accessible.checked: selected
                            onClicked: if (!view.tab.isBusy) view.tab.style = modelData.id

                            background: Rectangle {
                                radius: style.radius
                                color: style.selected ? Theme.tint("#673AB7", 0.1) : Theme.themedSurfaceColor
                                border.width: style.selected ? 1.6 : 1
                                border.color: style.selected ? Theme.distinct("#673AB7") : Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)
                            }
                            contentItem: Item {
                                Column {
                                    anchors.verticalCenter: parent.verticalCenter
                                    width: parent.width
                                    spacing: 4

                                    AppIcon {
                                        anchors.horizontalCenter: parent.horizontalCenter
                                        icon: style.modelData.icon
                                        size: 20
                                        color: style.selected ? Theme.distinct("#673AB7") : Theme.adaptiveGreyTextColor
                                    }
                                    AppText {
                                        width: parent.width
                                        text: style.text
                                        font.pixelSize: 11
                                        font.weight: style.selected ? Font.Bold : Font.Normal
                                        horizontalAlignment: Text.AlignHCenter
                                        maximumLineCount: 2
                                    }
                                }
                            }
                        }
                    }
                }
                AppText {
                    readonly property var chosen: view.styles.find(each => each.id === view.tab.style)

                    width: parent.width
                    visible: text !== ""
                    text: chosen?.hint ?? ""
                    font.pixelSize: 12
                    color: Theme.adaptiveGreyTextColor
                }
            }
            PanelSection {
                icon: "graphic-eq"
                title: Tr.t("admin.tavu_ai.voice_section")

                AppText {
                    width: parent.width
                    visible: view.tab.voices.length === 0
                    text: Tr.t("admin.tavu_ai.no_voices")
                    font.pixelSize: 13
                    color: Theme.adaptiveGreyTextColor
                }
                Grid {
                    id: voices

                    width: parent.width
                    columns: 3
                    spacing: 10

                    Repeater {
                        model: view.tab.voices

                        AssistantVoiceCard {
                            required property var modelData

                            width: (voices.width - 20) / 3
                            voice: modelData
                            selected: view.tab.voiceId === modelData.voiceId
                            onClicked: if (!view.tab.isBusy) view.tab.voiceId = modelData.voiceId
                        }
                    }
                }
            }
        }
    }
    PullToRefresh { flickable: list; onRefresh: view.tab.reload() }
    Rectangle {
        id: bar

        anchors.bottom: parent.bottom
        width: parent.width
        height: 68
        visible: view.tab.isEnabled && view.tab.isEdited
        color: Theme.themeForegroundColor

        AppButton {
            id: discard

            anchors.left: parent.left
            anchors.leftMargin: 20
            anchors.verticalCenter: parent.verticalCenter
            kind: AppButton.Plain
            enabled: !view.tab.isBusy
            text: Tr.t("admin.tavu_ai.discard")
            onClicked: view.tab.discardAssistantChanges()
        }
        AppButton {
            anchors.left: discard.right
            anchors.leftMargin: 8
            anchors.right: parent.right
            anchors.rightMargin: 20
            anchors.verticalCenter: parent.verticalCenter
            busy: view.tab.isBusy
            icon.name: "save"
            text: Tr.t("admin.tavu_ai.save_changes")
            onClicked: view.tab.save()
        }
    }
}
