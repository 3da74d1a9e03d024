import QtQuick
import Tavu.Ui

// Follows or likes somebody, and takes that back.
IconButton {
    required property ShowcasePeople people
    required property bool likes // this button likes somebody; otherwise it follows him
    readonly property bool isOn: likes ? people.isLiked : people.isFollowing

    enabled: !people.isBusy
    icon.name: likes ? (isOn ? "favorite" : "favorite-border") : isOn ? "person-remove" : "person-add-alt"
    text: Tr.t("gifts.showcase.social." + (isOn ? "un" : "") + (likes ? "like" : "follow"))
    color: !isOn ? "#FFFFFF" : likes ? "#F48FB1" : "#90CAF9"
    onClicked: likes ? people.like() : people.follow()
}
