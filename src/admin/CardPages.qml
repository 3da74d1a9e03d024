import QtQuick
import Tavu.Ui

// Several lists, of which one is in sight.
Item {
    id: view

    required property var pages // each {text, icon, rows, emptyText}

    signal refresh

    PillTabs {
        id: bar

        x: 20
        width: parent.width - 40
        model: view.pages
    }
    CardListView {
        anchors.fill: parent
        anchors.topMargin: bar.height + 8
        rows: view.pages[bar.current].rows
        emptyIcon: "check-circle-outline"
        emptyText: view.pages[bar.current].emptyText
        onRefresh: view.refresh()
    }
}
