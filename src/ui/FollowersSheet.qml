import QtQuick
import Tavu.Ui

// Who follows somebody, or who likes him.
PagedRowsSheet {
    id: sheet

    required property ShowcasePeople people
    property bool areLikers: false
    property bool mayRemove: false // the user owns the showcase, and may remove people from the list

    function show(likers: bool) {
        areLikers = likers
        open()
    }

    rows: areLikers ? people.likers : people.followers
    title: Tr.t(areLikers ? "gifts.showcase.social.likers_title" : "gifts.showcase.social.followers_title")
    emptyIcon: areLikers ? "favorite" : "people"
    emptyText: Tr.t(areLikers ? "gifts.showcase.social.empty_likers" : "gifts.showcase.social.empty_followers")
    row: ShowcasePersonRow {
        anchors.horizontalCenter: parent?.horizontalCenter
        width: sheet.availableWidth - 40
        owner: sheet.people
        source: sheet.rows
        mayRemove: sheet.mayRemove
    }
}
