import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// One record of a list: who or what it is, what is known of it, and what can be done with it.
Pressable {
    id: view

    required property cardContent card

    signal chosen(entry: string)

    implicitHeight: Math.max(lead.height, texts.height) + 24
    text: card.name
    shrink: card.opens ? 0.99 : 1
    ringGap: -2
    focusPolicy: card.opens ? Qt.TabFocus : Qt.NoFocus
    Accessible.ignored: !card.opens
    onClicked: {
        if (card.opens)
            chosen("")
    }

    background: Rectangle {
        radius: Theme.radius
        color: Theme.blend(Theme.themeForegroundColor, Theme.themeTextColor, view.card.opens && view.hovered ? 0.03 : 0)
        border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)
    }

    Item {
        id: lead

        anchors.left: parent.left
        anchors.leftMargin: 12
        y: 12
        width: 44
        height: 44

        Loader {
            anchors.fill: parent
            sourceComponent: view.card.icon !== "" ? sign : person
        }
        Rectangle {
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: -3
            width: 14
            height: 14
            radius: 7
            visible: view.card.isOnline
            color: Theme.successColor
            border.width: 2
            border.color: Theme.themeForegroundColor
        }
    }
    Component {
        id: sign

        TintedIconTile { accent: view.card.accent; icon: view.card.icon; side: 44 }
    }
    Component {
        id: person

        FramedAvatar {
            size: 44
            radius: 10
            source: view.card.picture
            name: view.card.name
            accountType: ""
            fill: view.card.accent.valid ? view.card.accent : "#616161"
        }
    }

    Column {
        id: texts

        anchors.left: lead.right
        anchors.leftMargin: 12
        anchors.right: end.left
        anchors.rightMargin: 8
        y: 12
        spacing: 6

        Flow {
            width: parent.width
            spacing: 8

            AppText {
                width: Math.min(Math.ceil(implicitWidth), texts.width)
                height: 20
                text: view.card.name
                look: Theme.titleSmall
                color: view.card.nameColor.valid ? Theme.distinct(view.card.nameColor) : Theme.themeTextColor
                verticalAlignment: Text.AlignVCenter
                wrapMode: Text.NoWrap
            }
            Repeater {
                model: view.card.badges

                Chip {
                    required property var modelData

                    text: modelData.text
                    accent: modelData.color
                }
            }
        }
        Flow {
            id: facts

            width: parent.width
            visible: view.card.facts.length > 0
            spacing: 8

            Repeater {
                model: view.card.facts

                Row {
                    id: fact

                    required property var modelData

                    spacing: 6

                    Chip {
                        width: Math.min(implicitWidth, facts.width - (code.active ? code.width + fact.spacing : 0))
                        icon: fact.modelData.icon
                        text: fact.modelData.text
                        accent: fact.modelData.color.valid ? fact.modelData.color : Theme.adaptiveGreyTextColor
                        isTinted: fact.modelData.isTinted
                        isCode: fact.modelData.isCode
                    }
                    Loader {
                        id: code

                        active: fact.modelData.code !== undefined
                        visible: active
                        sourceComponent: Chip {
                            icon: fact.modelData.code.icon
                            text: fact.modelData.code.text
                            accent: fact.modelData.code.color
                            isCode: true
                        }
                    }
                }
            }
        }
        Loader {
            width: parent.width
            active: view.card.note !== ""
            visible: active
            sourceComponent: Rectangle {
                implicitHeight: note.implicitHeight + 12
                radius: 8
                color: Theme.themedSurfaceColor

                AppText {
                    id: note

                    anchors.centerIn: parent
                    width: parent.width - 16
                    text: view.card.note
                    look: Theme.bodySmall
                }
            }
        }
    }
    Loader {
        id: end

        readonly property var entries: view.card.entries

        anchors.right: parent.right
        anchors.rightMargin: active ? 6 : 4
        y: 14
        active: entries.length > 0 || view.card.opens
        sourceComponent: entries.length > 0 ? button : hint
    }
    Component {
        id: hint

        AppIcon { width: 32; height: 40; size: 20; icon: "chevron-right"; color: Theme.secondaryGrey }
    }
    Component {
        id: button

        IconButton {
            id: more

            readonly property var entry: end.entries.length === 1 ? end.entries[0] : null

            icon.name: entry ? entry.icon : "more-vert"
            iconSize: 22
            text: entry ? entry.text : Tr.t("common.more")
            color: entry ? Theme.distinct(entry.iconColor) : Theme.adaptiveGreyTextColor
            onClicked: entry ? view.chosen(entry.id) : menu.toggle(more, 0, more.height)

            EntryMenu {
                id: menu

                entries: end.entries.length > 1 ? end.entries : []
                onChosen: id => view.chosen(id)
            }
        }
    }
}
