import QtQuick
import Tavu.Ui

// Somebody in one of a showcase's lists. The owner can take him off it.
PersonRow {
    id: row

    required property var entry // a ShowcaseUser
    required property ShowcasePeople owner
    required property PagedRows source
    property bool mayRemove: true
    readonly property bool isFollowing: source === owner.following
    readonly property bool isOutgoing: isFollowing || source === owner.liked

    picture: entry.picture
    name: entry.displayName
    accent: "#7C3AED"

    IconButton {
        visible: row.mayRemove
        enabled: !row.owner.isBusy
        costsNothing: row.isOutgoing
        icon.name: !row.isOutgoing ? "remove-circle-outline" : row.isFollowing ? "person-remove" : "favorite-border"
        text: Tr.t("gifts.showcase.social." + (!row.isOutgoing ? "remove" : row.isFollowing ? "unfollow" : "unlike"))
        color: Theme.distinct(!row.isOutgoing ? "#EF5350" : row.isFollowing ? "#42A5F5" : "#EC407A")
        onClicked: row.owner.remove(row.source, row.entry.userId, row.name)
    }
}
