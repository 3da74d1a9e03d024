import QtQuick
import Tavu.Ui

// How many people follow or like somebody, on a dark ground. It can be pressed where the user may see who they are.
Pressable {
    id: count

    required property ShowcasePeople people
    required property bool areLikers
    readonly property string what: Tr.t(areLikers ? "gifts.showcase.social.likes" : "gifts.showcase.social.followers")

    enabled: people.areShown
    implicitHeight: 28
    radius: 8
    ringGap: -2
    text: areLikers ? people.likeCount : people.followerCount
    Accessible.name: what + " " + text

    contentItem: Row {
        spacing: 5

        AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: count.areLikers ? "favorite" : "people"; size: 16; color: count.enabled ? "#BFFFFFFF" : "#80FFFFFF" }
        AppText { anchors.verticalCenter: parent.verticalCenter; text: count.text; font.weight: Font.DemiBold; color: count.enabled ? "#FFFFFF" : "#A6FFFFFF" }
    }

    AppToolTip { control: count; text: count.what }
}
