import QtQuick
import QtQuick.Templates as T
import Tavu.Gifts
import Tavu.Ui

// The people who gave the owner most.
ListView {
    id: list

    required property GiftShowcase showcase

    model: showcase.supporters
    spacing: 8
    boundsBehavior: Flickable.StopAtBounds
    pixelAligned: true
    keyNavigationEnabled: false
    T.ScrollBar.vertical: AppScrollBar {}

    header: ShowcaseTitle {
        width: list.width
        title: Tr.t("gifts.showcase.supporters")
        hint: Tr.t("gifts.showcase.supporters_hint")
        count: list.count
    }
    delegate: SupporterRow {
        required property var modelData
        required property int index

        anchors.horizontalCenter: parent?.horizontalCenter
        width: list.width - 40
        rank: index + 1
        supporter: modelData
    }
    footer: StatePanel {
        width: list.width
        height: visible ? 140 : 0
        visible: list.count === 0
        icon: "people"
        text: Tr.t("gifts.showcase.empty_supporters")
    }
}
