import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A list of cards, or a message when it is empty. Only cards near the visible part exist. When the list is dragged down
// far enough, it asks for newer data.
Item {
    id: view

    required property CardRows rows
    property string emptyIcon
    property string emptyText

    signal refresh

    StatePanel {
        anchors.fill: parent
        visible: view.rows.count === 0
        icon: view.emptyIcon
        title: view.emptyText
    }
    ListView {
        id: list

        anchors.fill: parent
        model: view.rows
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

            x: 20 // beside the scroll bar
            width: list.width - 40
            onChosen: entry => view.rows.choose(index, entry)
        }
    }
    PullToRefresh {
        flickable: list
        onRefresh: view.refresh()
    }
}
