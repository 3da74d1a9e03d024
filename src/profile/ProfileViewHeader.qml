import QtQuick
import Tavu.Profile
import Tavu.Ui

// The member's name in front of his blurred picture, and how many people follow and like him. When it has scrolled
// away, a line with his name and the buttons stays.
Item {
    id: header

    required property OpenProfile profile
    // The lines around the card and the picture are golden for premium members and for those with a mark in their mood
    // (see ProfileMood). With the mark, the card's lower edge is blue.
    readonly property color ring: profile.hasMarker || profile.isPremium ? "#FFD91F" : "#FFFFFF"
    readonly property color edge: profile.hasMarker ? "#03A9F4" : ring

    readonly property real fullHeight: 275
    readonly property real leastHeight: 56
    property real hidden: 0 // how much of its height has scrolled away
    readonly property real hiddenShare: hidden / (fullHeight - leastHeight)

    signal closeClicked
    signal peopleClicked(areLikers: bool)

    component RoundButton: Rectangle {
        width: 40
        height: 40
        radius: 20
        color: "#80000000"
    }

    implicitHeight: fullHeight - hidden
    LayoutMirroring.enabled: false // the buttons stand where the user's language wants them, not where the owner's does
    LayoutMirroring.childrenInherit: true

    Rectangle { anchors.fill: parent; radius: 20; color: Theme.themePageBackgroundColor }
    MouseArea { anchors.fill: parent } // otherwise a drag on the header would scroll the page below it
    Item {
        anchors.fill: parent
        clip: header.hidden > 0
        visible: header.hiddenShare < 1

        Item {
            y: -header.hidden
            width: parent.width
            height: header.fullHeight

            SoftCover {
                width: parent.width
                height: 250
                radius: 20
                color: Theme.isDarkTheme ? "#3D3D3D" : "#E0E0E0"
                address: header.profile.picture
            }
            Rectangle {
                id: card

                anchors.horizontalCenter: parent.horizontalCenter
                y: 52
                width: 0.85 * parent.width
                height: 210
                radius: 16
                color: "#99000000"
                border.color: Theme.tint(header.ring, 0.5)

                SoftShadow { anchors.fill: parent; z: -1; radius: 16; blur: 10; drop: 0; color: Theme.tint(header.ring, 0.3) }
                Item {
                    anchors.bottom: parent.bottom
                    width: parent.width
                    height: 16
                    clip: true

                    Rectangle {
                        anchors.bottom: parent.bottom
                        width: parent.width
                        height: card.height
                        radius: card.radius
                        color: "transparent"
                        border.width: header.profile.hasMarker ? 3 : 2
                        border.color: header.edge
                    }
                }
                Column {
                    // Agreed: one Arabic letter in the name is enough here. The whole view needs more (isMostlyArabic).
                    LayoutMirroring.enabled: /[\u0600-\u06FF]/.test(header.profile.name)
                    LayoutMirroring.childrenInherit: true
                    x: 12
                    y: header.profile.hasMarker ? 115 : 90
                    width: parent.width - 24
                    spacing: 2

                    AppText {
                        width: parent.width
                        text: header.profile.name
                        font.pixelSize: header.profile.nameSize
                        font.weight: Font.Bold
                        fontSizeMode: Text.HorizontalFit // a name of wide letters may be too long even when it is short
                        minimumPixelSize: 12
                        wrapMode: Text.NoWrap
                        color: "#FFFFFF"
                        horizontalAlignment: Text.AlignHCenter
                    }
                    Row {
                        anchors.horizontalCenter: parent.horizontalCenter
                        height: 28
                        spacing: 8

                        Loader {
                            active: header.profile.people !== null
                            sourceComponent: Row {
                                spacing: 8

                                SocialCount { people: header.profile.people; areLikers: false; onClicked: header.peopleClicked(false) }
                                AppText { anchors.verticalCenter: parent.verticalCenter; text: "·"; color: "#BFFFFFFF" }
                                SocialCount { people: header.profile.people; areLikers: true; onClicked: header.peopleClicked(true) }
                            }
                        }
                    }
                    AppText {
                        width: parent.width
                        visible: text !== ""
                        text: header.profile.mood
                        font.pixelSize: header.profile.moodSize
                        font.weight: Font.Bold
                        color: "#FFFFFF"
                        horizontalAlignment: Text.AlignHCenter
                        maximumLineCount: 2
                    }
                }
            }
            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 16
                width: 116
                height: 116
                radius: 58
                color: "#FFFFFF"
                border.width: 4
                border.color: header.ring

                NetworkAvatar { anchors.centerIn: parent; url: header.profile.picture; size: 104; radius: 52; accent: "#757575" }
            }
        }
    }
    Rectangle {
        width: parent.width
        height: header.leastHeight
        radius: 20
        opacity: Math.max(0, 3 * header.hiddenShare - 2)
        visible: opacity > 0
        color: Theme.themeSchemeColor

        Rectangle { // only the upper corners are round
            y: parent.radius
            width: parent.width
            height: parent.height - y
            color: parent.color
        }
        AppText {
            x: Tr.rightToLeft ? buttons.width + 16 : 16
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - buttons.width - 32
            horizontalAlignment: Tr.rightToLeft ? Text.AlignRight : Text.AlignLeft
            text: header.profile.name
            look: Theme.titleMedium
            maximumLineCount: 1
        }
    }
    Row {
        id: buttons

        x: Tr.rightToLeft ? 8 : parent.width - width - 8
        y: 8
        spacing: 6
        layoutDirection: Tr.rightToLeft ? Qt.RightToLeft : Qt.LeftToRight

        Repeater {
            model: header.profile.people?.mayFollow && !header.profile.isOwn ? [false, true] : [] // to follow, to like

            RoundButton {
                id: round

                required property bool modelData

                FollowButton { people: header.profile.people; likes: round.modelData }
            }
        }
        RoundButton { IconButton { icon.name: "close"; text: Tr.t("common.close"); color: "#FFFFFF"; onClicked: header.closeClicked() } }
    }
}
