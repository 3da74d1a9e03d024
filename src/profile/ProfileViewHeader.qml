import QtQuick
import Tavu.Profile
import Tavu.Ui

// Somebody's picture, large and soft behind his name, and how many follow and like him.
Item {
    id: header

    required property OpenProfile profile
    readonly property color ring: profile.hasMarker || profile.isPremium ? "#FFD91F" : "#FFFFFF"
    readonly property color edge: profile.hasMarker ? "#03A9F4" : ring

    signal closeClicked
    signal peopleClicked(areLikers: bool)

    component RoundButton: Rectangle {
        width: 40
        height: 40
        radius: 20
        color: "#80000000"
    }

    implicitHeight: 275
    LayoutMirroring.enabled: false // its buttons keep their places
    LayoutMirroring.childrenInherit: true

    Rectangle { anchors.fill: parent; radius: 20; color: Theme.themePageBackgroundColor }
    SoftCover {
        width: parent.width
        height: 250
        radius: 20
        color: Theme.isDarkTheme ? "#3D3D3D" : "#E0E0E0"
        address: header.profile.picture
    }
    MouseArea { anchors.fill: parent } // or the page below would be dragged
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
                fontSizeMode: Text.HorizontalFit // of wide letters not even a short name fits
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
    Row {
        anchors.right: parent.right
        anchors.rightMargin: 8
        y: 8
        spacing: 6

        Repeater {
            model: header.profile.people?.mayFollow && !header.profile.isOwn ? [false, true] : []

            RoundButton {
                id: round

                required property bool modelData

                FollowButton { people: header.profile.people; likes: round.modelData }
            }
        }
        RoundButton { IconButton { icon.name: "close"; text: Tr.t("common.close"); color: "#FFFFFF"; onClicked: header.closeClicked() } }
    }
}
