import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Ui

// The result of a poll. It opens by itself, so none of its buttons has the keyboard.
AppPopup {
    id: dialog

    required property string question
    required property string creatorName
    required property var results // each a pollOptionView, the one with the most votes first
    required property int totalVoters
    property real time: 0 // progress of the rows' entrance animation, from 0 to 1

    maximumWidth: 480
    padding: 20

    background: TintedBackdrop {
        color: Theme.successColor
        radius: 24

        SoftShadow { anchors.fill: parent; radius: 24; blur: 32; drop: 10; color: "#4D000000" }
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 500 }
        NumberAnimation {
            property: "scale"
            from: 0.7
            to: 1
            duration: 500
            easing.type: Easing.BezierSpline
            easing.bezierCurve: [0.175, 0.885, 0.32, 1.275, 1, 1]
        }
    }

    SequentialAnimation {
        running: dialog.visible

        PauseAnimation { duration: 300 }
        ParallelAnimation {
            NumberAnimation { target: dialog; property: "time"; to: 1; duration: 1200 }
            NumberAnimation { target: sign; property: "scale"; from: 0.4; to: 1; duration: 800; easing.type: Easing.OutBack }
        }
    }

    contentItem: ColumnLayout {
        spacing: 14
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        RowLayout {
            Layout.fillWidth: true
            spacing: 10

            TintedIconTile { id: sign; accent: Theme.successColor; icon: "leaderboard" }
            AppText {
                Layout.fillWidth: true
                text: Tr.t("poll.results_title")
                look: Theme.titleLarge
            }
            IconButton {
                icon.name: "close"
                color: Theme.secondaryTextColor
                text: Tr.t("common.close")
                onClicked: dialog.close()
            }
        }
        Flickable {
            id: flickable

            Layout.fillWidth: true
            Layout.fillHeight: true
            implicitHeight: column.height
            contentHeight: column.height
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            T.ScrollBar.vertical: EdgeScrollBar { popup: dialog; list: flickable }

            Column {
                id: column

                width: flickable.width
                spacing: 10

                AppText {
                    width: parent.width
                    text: Tr.t("poll.question_from", {name: dialog.creatorName})
                    look: Theme.bodySmall
                    color: Theme.secondaryTextColor
                    maximumLineCount: 1
                }
                AppText {
                    width: parent.width
                    text: dialog.question
                    look: Theme.titleMedium
                }
                Repeater {
                    model: dialog.results

                    PollOption {
                        required property int index
                        required property var modelData
                        readonly property real start: Math.min(0.8, index * 0.12)

                        width: column.width
                        option: modelData
                        isHighlighted: option.isLeading
                        grown: Math.min(1, Math.max(0, (dialog.time - start) / (1 - start)))
                        enabled: false
                    }
                }
            }
        }
        AppText {
            Layout.fillWidth: true
            text: Tr.t("poll.total_voters", {count: dialog.totalVoters})
            look: Theme.bodySmall
            color: Theme.secondaryTextColor
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
