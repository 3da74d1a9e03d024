import QtQuick
import Tavu.Activities
import Tavu.Services
import Tavu.Ui

// A question of the user, or an answer of the assistant. Dragging selects text; a click opens the sheet for copying.
Item {
    id: row

    required property bool isOwn
    required property string content
    required property double timestamp
    required property string userName
    required property int userRole

    readonly property bool atRight: isOwn ? UserSettings.ownAtRight : UserSettings.othersAtRight
    readonly property real maximumWidth: Math.floor(width * 0.9) - 32
    readonly property color ink: {
        if (!isOwn)
            return Theme.isDarkTheme ? "#B39DDB" : "#7E57C2"
        const chosen = UserSettings.textColor // black until the user chooses another one
        return Theme.isDarkTheme || Qt.colorEqual(chosen, "black") ? Theme.roleColor(userRole) : chosen
    }

    implicitHeight: bubble.height + 8
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    CalloutBubble {
        id: bubble

        x: row.atRight ? row.width - width - 4 : 4
        y: 4
        tailOnRight: row.atRight
        tailTop: 12
        fill: Theme.isDarkTheme ? "#2A2A2A" : "#FFFFFF"
        text: row.content
        onClicked: {
            if (row.content !== "")
                Assistant.showAssistantCopySheet(row.content)
        }

        contentItem: Column {
            spacing: 4

            Row {
                id: heading

                anchors.left: parent.left
                spacing: 6
                LayoutMirroring.enabled: row.atRight
                LayoutMirroring.childrenInherit: true

                AppText {
                    width: Math.min(Math.ceil(implicitWidth), row.maximumWidth - time.width - heading.spacing)
                    text: row.isOwn ? row.userName : Tr.t("ai.title")
                    font.pixelSize: UserSettings.fontSize * 0.88
                    font.weight: row.isOwn ? Font.Bold : Font.DemiBold
                    color: Theme.isDarkTheme ? "#E8E8E8" : "#DD000000"
                    wrapMode: Text.NoWrap
                }
                AppText {
                    id: time

                    anchors.verticalCenter: parent.verticalCenter
                    width: Math.ceil(implicitWidth)
                    text: Tr.time(row.timestamp)
                    font.pixelSize: UserSettings.fontSize * 0.72
                    color: "#9E9E9E"
                    wrapMode: Text.NoWrap
                }
            }
            Loader {
                anchors.right: row.atRight ? parent.right : undefined
                sourceComponent: row.isOwn ? question : answer
            }
        }
    }
    component Words: TextEdit {
        id: words

        readOnly: true
        selectByMouse: true
        wrapMode: TextEdit.Wrap
        font.family: Theme.fontFamily
        font.pixelSize: UserSettings.fontSize
        font.weight: UserSettings.boldText ? Font.Bold : Font.Normal
        color: row.ink
        selectionColor: Theme.tint(Theme.primaryColor, 0.35)
        selectedTextColor: row.ink
        onLinkActivated: link => ExternalLinks.launchExternalUrl(link)
        Keys.onPressed: event => {
            event.accepted = event.matches(StandardKey.Copy) && selectedText !== ""
            if (event.accepted)
                Assistant.copySelection(selectedText)
        }

        TapHandler {
            onTapped: point => {
                if (words.linkAt(point.position.x, point.position.y) === "")
                    bubble.clicked()
            }
        }
        HoverHandler { cursorShape: words.hoveredLink !== "" ? Qt.PointingHandCursor : Qt.IBeamCursor }
    }
    Component {
        id: question

        Words {
            width: Math.min(Math.ceil(implicitWidth), row.maximumWidth)
            textFormat: TextEdit.PlainText
            text: row.content
            horizontalAlignment: TextEdit.AlignRight // Agreed: in every language, as in the room's chat
        }
    }
    Component {
        id: answer

        Words {
            id: field

            width: markdown.neededWidth
            textFormat: TextEdit.RichText
            Component.onCompleted: markdown.begin()

            AnswerText {
                id: markdown

                anchors.fill: parent
                z: -1
                field: field
                text: row.content || "..."
                font: field.font
                color: row.ink
                isDark: Theme.isDarkTheme
                maximumWidth: row.maximumWidth
            }
        }
    }
}
