import QtQuick
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Ui

// The user's own songs with their buttons, how much of his storage they take, and the button that adds one.
Item {
    id: panel

    readonly property color purple: "#673AB7"

    signal closeWanted

    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Item {
        id: header

        width: parent.width
        height: 64

        TintedIconTile {
            id: mark

            anchors.left: parent.left
            anchors.leftMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            accent: panel.purple
            icon: "library-music"
        }
        AppText {
            anchors.left: mark.right
            anchors.leftMargin: 12
            anchors.right: cross.left
            anchors.verticalCenter: parent.verticalCenter
            text: Tr.t("user_songs.title")
            look: Theme.titleMedium
            font.pixelSize: 17
            font.weight: Font.Bold
            maximumLineCount: 1
        }
        IconButton {
            id: cross

            anchors.right: parent.right
            anchors.rightMargin: 10
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "close"
            text: Tr.t("common.close")
            color: Theme.secondaryTextColor
            onClicked: panel.closeWanted()
        }
    }
    TabFrame {
        anchors.top: header.bottom
        anchors.bottom: adding.top
        anchors.bottomMargin: 12
        width: parent.width
        isKnown: SoundLibrary.isKnown
        errorText: SoundLibrary.errorText
        onRetry: SoundLibrary.reload()

        ListView {
            id: list

            anchors.fill: parent
            model: SoundLibrary.rows
            clip: true
            spacing: 8
            boundsBehavior: Flickable.StopAtBounds
            keyNavigationEnabled: false // the list's own highlight would hide which song has the keyboard
            T.ScrollBar.vertical: AppScrollBar {}

            header: Item {
                width: list.width
                height: facts.height + 14

                Rectangle {
                    id: facts

                    x: 16
                    width: parent.width - 32
                    height: lines.height + 24
                    radius: Theme.radius
                    color: Theme.tint(panel.purple, Theme.isDarkTheme ? 0.18 : 0.07)

                    Column {
                        id: lines

                        x: 14
                        y: 12
                        width: parent.width - 28
                        spacing: 6

                        Fact { icon: "storage"; label: Tr.t("user_songs.info_storage"); value: SoundLibrary.storage }
                        Fact { icon: "mic"; label: Tr.t("user_songs.play_solo_only"); ink: Theme.isDarkTheme ? "#FFB74D" : "#BF360C" }
                        Fact { icon: "queue-music"; label: Tr.t("user_songs.info_files"); value: SoundLibrary.files }
                    }
                }
            }
            delegate: UserSongRow {
                required property int index

                anchors.horizontalCenter: parent?.horizontalCenter
                width: list.width - 32
                isPlaying: SoundLibrary.playingRow === index
                onChosen: entry => SoundLibrary.rows.choose(index, entry)
            }
        }
        StatePanel {
            anchors.fill: parent
            anchors.topMargin: list.headerItem?.height ?? 0
            visible: SoundLibrary.rows.count === 0
            icon: "library-music"
            title: Tr.t("user_songs.empty")
            text: Tr.t("user_songs.empty_hint")
        }
    }
    AppButton {
        id: adding

        anchors.bottom: parent.bottom
        anchors.bottomMargin: 16
        x: 16
        width: parent.width - 32
        busy: SoundLibrary.isUploading
        enabled: !busy && SoundLibrary.isKnown && !SoundLibrary.isFull
        icon.name: "add"
        text: Tr.t(busy ? "user_songs.uploading" : "user_songs.add_file")
        onClicked: SoundLibrary.addSong()
    }

    component Fact: Item {
        id: fact

        required property string icon
        required property string label
        property string value
        property color ink: Theme.themeTextColor

        width: lines.width
        height: Math.max(18, words.height)

        AppIcon { id: sign; anchors.left: parent.left; y: 1; icon: fact.icon; size: 16; color: fact.ink }
        AppText {
            id: words

            anchors.left: sign.right
            anchors.leftMargin: 8
            anchors.right: parent.right
            // The marks keep the value together and from left to right.
            text: fact.value === "" ? fact.label : Tr.t("common.labelled", {
                label: fact.label, value: String.fromCharCode(0x2066) + fact.value + String.fromCharCode(0x2069)})
            look: Theme.bodySmall
            color: fact.ink
        }
    }
}
