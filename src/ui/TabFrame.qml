import QtQuick
import Tavu.Ui

// The frame of a tab or page that loads something. While nothing is there, it tells that it is loading or why it
// failed, and offers to try again. What is there stays while it is loaded anew, and also when that fails.
//
//     TabFrame {
//         isKnown: tab.isKnown; errorText: tab.errorText
//         onRetry: tab.reload()
//         CardListView { anchors.fill: parent; rows: tab.rows; emptyIcon: "block"; emptyText: Tr.t("admin.no_banned_ips"); ... }
//     }
Item {
    id: frame

    required property bool isKnown // it was loaded, even if it is empty
    required property string errorText // of the latest try
    property bool isLoading: errorText === "" // to be set where the text stays while it is tried again
    default property alias body: content.data

    signal retry

    Rectangle {
        id: failure

        x: 16
        width: parent.width - 32
        height: visible ? Math.max(44, reason.implicitHeight + 16) : 0
        visible: frame.isKnown && frame.errorText !== "" && !frame.isLoading
        radius: Theme.radius
        color: Theme.tint(Theme.dangerColor, 0.1)

        AppText {
            id: reason

            anchors.left: parent.left
            anchors.leftMargin: 12
            anchors.right: again.left
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            text: frame.errorText
            color: Theme.dangerTextColor
        }
        IconButton {
            id: again

            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "refresh"
            text: Tr.t("common.retry")
            color: Theme.dangerTextColor
            onClicked: frame.retry()
        }
    }
    Item {
        id: content

        anchors.fill: parent
        anchors.topMargin: failure.visible ? failure.height + 8 : 0
        visible: frame.isKnown
    }
    StatePanel {
        anchors.fill: parent
        visible: !frame.isKnown
        loading: frame.isLoading
        icon: "error-outline"
        color: Theme.dangerColor
        text: frame.isLoading ? Tr.t("common.loading") : frame.errorText
        hasAction: true
        onAction: frame.retry()
    }
}
