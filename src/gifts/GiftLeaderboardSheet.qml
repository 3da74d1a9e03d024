import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Gifts
import Tavu.Ui

// The list of the top supporters. It is dark in every theme.
AppPopup {
    id: sheet

    readonly property color violet: "#A78BFA"
    // The order of Leaderboard.Period
    readonly property var periods: ["gifts.leaderboard.period_all", "gifts.leaderboard.period_week", "gifts.leaderboard.period_month"]

    y: parent ? parent.height - height : 0
    width: Math.min(600, parent ? parent.width : 600)
    height: parent ? Math.round(parent.height * 0.9) : 600
    margins: 0
    padding: 0

    enter: Transition {
        NumberAnimation { property: "y"; from: sheet.parent?.height ?? 0; duration: 220; easing.type: Easing.OutCubic }
    }
    exit: Transition {
        NumberAnimation { property: "y"; to: sheet.parent?.height ?? 0; duration: 160; easing.type: Easing.InCubic }
    }
    background: GradientBox {
        radius: 22
        flatBottom: true
        colors: ["#070612", "#0E0B1F", "#15102C", "#1A1238"]
        direction: GradientBox.Vertical

        Starfield { anchors.fill: parent }
    }

    contentItem: ColumnLayout {
        spacing: 0
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        Rectangle {
            Layout.alignment: Qt.AlignHCenter
            Layout.topMargin: 8
            implicitWidth: 40
            implicitHeight: 4
            radius: 2
            color: "#38FFFFFF"
        }
        RowLayout {
            Layout.fillWidth: true
            Layout.leftMargin: 16
            Layout.rightMargin: 8
            Layout.topMargin: 4
            spacing: 4

            GradientBox {
                Layout.rightMargin: 8 // mirrored with the row
                implicitWidth: 40
                implicitHeight: 40
                radius: 20
                colors: ["#FDE68A", "#F59E0B"]

                SoftShadow { anchors.fill: parent; radius: 20; blur: 14; drop: 0; color: "#80F59E0B" }
                AppIcon { anchors.centerIn: parent; icon: "emoji-events"; size: 24; color: "#78350F" }
            }
            AppText {
                Layout.fillWidth: true
                text: Tr.t("gifts.leaderboard.title")
                font.pixelSize: 18
                font.weight: Font.Bold
                color: "#FFFFFF"
                maximumLineCount: 1
            }
            IconButton {
                icon.name: "refresh"
                text: Tr.t("common.retry")
                color: "#FFFFFF"
                onClicked: Leaderboard.reload()
            }
            IconButton {
                icon.name: "close"
                text: Tr.t("common.close")
                color: "#FFFFFF"
                onClicked: sheet.close()
            }
        }
        RowLayout {
            Layout.fillWidth: true
            Layout.leftMargin: 16
            Layout.rightMargin: 16
            spacing: 0

            Repeater {
                model: sheet.periods

                Pressable {
                    id: tab

                    required property int index
                    required property string modelData
                    readonly property bool isChosen: Leaderboard.period === index

                    Layout.fillWidth: true
                    Layout.preferredWidth: 1
                    implicitHeight: 44
                    radius: 8
                    ringGap: -2
                    text: Tr.t(modelData)
                    Accessible.role: Accessible.PageTab
                    Accessible.checked: isChosen
                    onClicked: Leaderboard.period = index

                    contentItem: AppText {
                        text: tab.text
                        font.weight: tab.isChosen ? Font.Bold : Font.Normal
                        color: tab.isChosen ? "#FFFFFF" : tab.hovered ? "#D9FFFFFF" : "#99FFFFFF"
                        horizontalAlignment: Text.AlignHCenter
                        verticalAlignment: Text.AlignVCenter
                        maximumLineCount: 1
                    }
                    Rectangle {
                        anchors.bottom: parent.bottom
                        width: parent.width
                        height: tab.isChosen ? 3 : 1
                        radius: height / 2
                        color: tab.isChosen ? sheet.violet : "#1FFFFFFF"
                    }
                }
            }
        }
        Item {
            id: place

            Layout.fillWidth: true
            Layout.fillHeight: true

            BusyIndicator {
                anchors.centerIn: parent
                visible: Leaderboard.isLoading
                color: sheet.violet
            }
            Column {
                anchors.centerIn: parent
                width: parent.width - 64
                visible: !Leaderboard.isLoading && !list.visible
                spacing: 12

                AppIcon {
                    anchors.horizontalCenter: parent.horizontalCenter
                    visible: !failure.visible
                    icon: "emoji-events"
                    size: 56
                    color: "#4DFFFFFF"
                }
                AppText {
                    width: parent.width
                    text: Leaderboard.errorText || Tr.t("gifts.leaderboard.empty")
                    color: failure.visible ? "#FFFFFF" : "#B3FFFFFF"
                    horizontalAlignment: Text.AlignHCenter
                }
                AppButton {
                    id: failure

                    anchors.horizontalCenter: parent.horizontalCenter
                    visible: Leaderboard.errorText !== ""
                    icon.name: "refresh"
                    text: Tr.t("common.retry")
                    onClicked: Leaderboard.reload()
                }
            }
            ListView {
                id: list

                // The user has scrolled: rows that come into sight then appear without animation.
                property bool isTouched: false

                // The header gets its height after the rows. Without this call the first row would lie below it.
                function showFirst() {
                    positionViewAtBeginning()
                    contentY = originY - topMargin
                    isTouched = false
                }

                anchors.fill: parent
                anchors.leftMargin: 16
                anchors.rightMargin: 16
                topMargin: 12
                bottomMargin: 16
                visible: !Leaderboard.isLoading && Leaderboard.errorText === "" && count > 0
                clip: true
                model: Leaderboard.rows
                onModelChanged: Qt.callLater(showFirst)
                onMovementStarted: isTouched = true
                onContentYChanged: isTouched = isTouched || contentY > 0

                header: Item {
                    width: list.width
                    height: standing.visible ? standing.height + 12 : 0

                    GradientBox {
                        id: standing

                        width: parent.width
                        height: Math.max(24, standingText.implicitHeight) + 24
                        visible: Leaderboard.viewerText !== ""
                        radius: 14
                        colors: Leaderboard.isViewerRanked ? ["#667C3AED", "#59F59E0B"] : ["#0FFFFFFF"]
                        direction: GradientBox.Horizontal

                        AppIcon {
                            id: mark

                            anchors.left: parent.left
                            anchors.leftMargin: 12
                            anchors.verticalCenter: parent.verticalCenter
                            visible: Leaderboard.isViewerRanked
                            icon: "military-tech"
                            size: 22
                            color: "#FBBF24"
                        }
                        AppText {
                            id: standingText

                            anchors.left: mark.visible ? mark.right : parent.left
                            anchors.leftMargin: mark.visible ? 8 : 12
                            anchors.right: parent.right
                            anchors.rightMargin: 12
                            anchors.verticalCenter: parent.verticalCenter
                            text: Leaderboard.viewerText
                            font.pixelSize: 12
                            font.weight: Leaderboard.isViewerRanked ? Font.DemiBold : Font.Normal
                            color: Leaderboard.isViewerRanked ? "#FFFFFF" : "#99FFFFFF"
                            horizontalAlignment: Leaderboard.isViewerRanked ? Text.AlignLeft : Text.AlignHCenter
                        }
                    }
                }
                delegate: Item {
                    id: space

                    required property int index
                    required property var modelData

                    width: list.width
                    height: row.height + (row.isLarge ? 12 : 8)

                    LeaderboardRow {
                        id: row

                        width: parent.width
                        index: space.index
                        person: space.modelData
                        isLate: list.isTouched
                    }
                }
                T.ScrollBar.vertical: AppScrollBar {
                    parent: place
                    x: Tr.rightToLeft ? -4 : place.width - width + 4
                    height: place.height
                    ink: "#FFFFFF"
                }
            }
            // Agreed: only the button above loads a list anew that is younger than 45 seconds.
            PullToRefresh { flickable: list; onRefresh: Leaderboard.loadGiftLeaderboard() }
        }
        Rectangle {
            Layout.fillWidth: true
            implicitHeight: 1
            color: "#1FFFFFFF"
        }
        Pressable {
            id: give

            Layout.fillWidth: true
            Layout.margins: 16
            implicitHeight: 54
            radius: 27
            text: Tr.t("gifts.leaderboard.cta_send")
            onClicked: Leaderboard.sendGift()

            contentItem: Item {
                Row {
                    anchors.centerIn: parent
                    spacing: 10

                    GiftBoxBadge { anchors.verticalCenter: parent.verticalCenter }
                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        text: give.text
                        font.pixelSize: 15
                        font.weight: Font.ExtraBold
                        color: "#FFFFFF"
                    }
                }
            }
            background: GradientBox {
                radius: 27
                colors: give.hovered ? ["#F8BBD0", "#EC407A", "#C2185B"] : ["#F48FB1", "#E91E63", "#C2185B"]
                borderWidth: 1
                borderColor: "#F8BBD0"

                SoftShadow { anchors.fill: parent; radius: 27; blur: 18; drop: 4; color: "#66E91E63" }
            }
        }
    }
}
