import QtQuick
import Tavu.Gifts
import Tavu.Ui

// The people whom the user follows, or whose gifts he likes.
PagedRowsView {
    id: list

    required property GiftShowcase showcase
    required property string kind // "following_out" or "liked_out"

    rows: kind === "following_out" ? showcase.people.following : showcase.people.liked
    emptyIcon: kind === "following_out" ? "people" : "favorite"
    emptyText: Tr.t("gifts.showcase.social.empty_" + kind)

    header: ShowcaseTitle {
        width: list.width
        title: Tr.t("gifts.showcase.social." + list.kind + "_title")
        hint: Tr.t("gifts.showcase.social." + list.kind + "_hint")
        count: list.rows.total
        shown: list.rows.count
    }
    delegate: ShowcasePersonRow {
        anchors.horizontalCenter: parent?.horizontalCenter
        width: list.width - 40
        owner: list.showcase.people
        source: list.rows
    }
}
