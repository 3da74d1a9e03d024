import QtQuick
import QtQuick.Layouts
import Tavu.Gifts
import Tavu.Ui

// One member's gift showcase. The header scrolls away with the content, except for its buttons. The tabs stay in sight,
// and only the open tab's view exists.
AppPopup {
    id: panel

    required property GiftShowcase showcase
    property string openTab: "gallery"
    property bool isInvited: false // the user was already told how to earn something

    function openTile(tile: string) {
        const shown = ({gifts: "gallery", senders: "supporters", balance: "wallet"})[tile]
        if (tile === "senders" && !showcase.isOwner) // only the owner has a tab for them
            supportersDialog.open()
        else
            bar.current = [...showcase.tabs].findIndex(tab => tab.id === shown)
        if (tile === "gifts")
            pages.scrollToTop()
    }

    hasChanges: showcase.hasChangedPrivacy
    maximumWidth: 720
    height: Math.min(800, parent ? parent.height - 32 : 800)
    onAboutToShow: showcase.setOwner(panel)

    FollowersSheet { id: people; parent: panel.parent; people: panel.showcase.people; mayRemove: panel.showcase.isOwner }

    AppDialog {
        id: supportersDialog

        parent: panel.parent
        title: Tr.t("gifts.showcase.supporters")
        hasCloseButton: true

        Repeater {
            model: panel.showcase.supporters

            SupporterRow {
                required property var modelData
                required property int index

                Layout.fillWidth: true
                rank: index + 1
                supporter: modelData
            }
        }
        AppText {
            Layout.fillWidth: true
            visible: panel.showcase.supporters.length === 0
            text: Tr.t(panel.showcase.areSupportersHidden ? "gifts.showcase.supporters_private" : "gifts.showcase.empty_supporters")
            color: Theme.secondaryTextColor
        }
    }
    ZeroEarningsPrompt { id: invitation; parent: panel.parent }
    Timer {
        interval: 450
        running: panel.opened && panel.showcase.hasNoEarnings && !panel.isInvited
        onTriggered: {
            panel.isInvited = true
            invitation.open()
        }
    }

    background: Rectangle {
        radius: 20
        color: Theme.themePageBackgroundColor
        border.width: Theme.isDarkTheme ? 1 : 0
        border.color: "#14FFFFFF"

        SoftShadow { anchors.fill: parent; radius: 20; blur: 28; drop: 10; color: "#4D000000" }
    }

    contentItem: Item {
        LayoutMirroring.enabled: true // Agreed: from right to left in every language
        LayoutMirroring.childrenInherit: true
        clip: true

        TabFrame {
            anchors.fill: parent
            isKnown: panel.showcase.isKnown
            isLoading: panel.showcase.isLoading
            errorText: panel.showcase.errorText
            onRetry: panel.showcase.reload()

            TabPages {
                id: pages

                anchors.fill: parent
                anchors.topMargin: header.leastHeight
                headerHeight: header.fullHeight - header.leastHeight
                barHeight: tabs.height
                page: ({
                    gallery: gallery, supporters: supporters, gift_log: giftLog, wallet: wallet, following: following,
                    liked_out: liked, settings: settings
                })[panel.openTab]
            }
            ShowcaseHeader {
                id: header

                width: parent.width
                hidden: pages.hidden
                showcase: panel.showcase
                onCloseClicked: panel.askToLeave()
                onTileClicked: id => panel.openTile(id)
                onPeopleClicked: likers => people.show(likers)
            }
            Item {
                id: tabs

                y: header.height
                width: parent.width
                height: panel.showcase.tabs.length > 1 ? 52 : 0
                clip: true

                Rectangle {
                    width: parent.width
                    height: parent.height + 20
                    radius: tabs.y > 0 ? 0 : 20
                    color: Theme.themeSchemeColor
                }
                PillTabs {
                    id: bar

                    x: 12
                    y: 4
                    width: parent.width - 24
                    model: panel.showcase.tabs
                    onCurrentChanged: panel.openTab = panel.showcase.tabs[current].id
                }
            }
        }
        IconButton {
            x: Tr.rightToLeft ? 8 : parent.width - width - 8
            y: 4
            visible: !panel.showcase.isKnown
            icon.name: "close"
            text: Tr.t("common.close")
            onClicked: panel.askToLeave()
        }
        Component { id: gallery; ShowcaseGallery { showcase: panel.showcase } }
        Component { id: supporters; ShowcaseSupporters { showcase: panel.showcase } }
        Component { id: giftLog; ShowcaseGiftLog { showcase: panel.showcase } }
        Component { id: wallet; ShowcaseWalletTab { showcase: panel.showcase } }
        Component { id: following; ShowcasePeopleTab { showcase: panel.showcase; kind: "following_out" } }
        Component { id: liked; ShowcasePeopleTab { showcase: panel.showcase; kind: "liked_out" } }
        Component { id: settings; ShowcasePrivacyTab { showcase: panel.showcase } }
    }
}
