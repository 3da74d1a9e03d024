import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A list of cards, or a message when it is empty. Only cards near the visible part exist, and they hold still while
// somebody aims at one. When the list is dragged down far enough, it asks for newer data.
Item {
    id: view

    required property CardRows rows
    property string emptyIcon
    property string emptyText

    signal refresh

    StatePanel {
        anchors.fill: parent
        visible: list.count === 0
        icon: view.emptyIcon
        title: view.emptyText
    }
    ListView {
        id: list

        anchors.fill: parent
        model: StillRows { id: still; source: view.rows; isHeld: aim.isHolding }
        clip: true
        reuseItems: true
        cacheBuffer: 200
        spacing: 8
        topMargin: 4
        bottomMargin: 16
        boundsBehavior: Flickable.DragOverBounds
        pixelAligned: true
        keyNavigationEnabled: false // it would move the focus without showing where it is
        T.ScrollBar.vertical: AppScrollBar {}

        delegate: Card {
            required property int index
            required property bool isGone

            anchors.horizontalCenter: parent?.horizontalCenter // lists set their rows' `x` themselves
            width: list.width - 40
            enabled: !isGone
            opacity: isGone ? 0.4 : 1
            onChosen: entry => view.rows.choose(still.sourceRow(index), entry)
        }
    }
    ListAim { id: aim; parent: list }
    PullToRefresh {
        flickable: list
        onRefresh: view.refresh()
    }
}
