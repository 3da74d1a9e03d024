import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Gifts
import Tavu.Ui

// Somebody's gifts. The header scrolls away with what stands below it, the tabs stay, and only the open one exists.
AppPopup {
    id: panel

    required property GiftShowcase showcase
    property string openTab: "gallery"
    property bool isInvited: false // to earn something
    readonly property Flickable page: content.item as Flickable
    readonly property real scrolled: page ? page.contentY - page.originY + page.topMargin : 0

    function openTile(tile: string) {
        if (tile === "senders" && !showcase.isOwner)
            supportersDialog.open()
        else
            bar.current = [...showcase.tabs].findIndex(tab => tab.id === (({senders: "supporters", balance: "wallet"})[tile] ?? "gallery"))
        if (tile === "gifts")
            toTop.restart()
    }

    // The header stays as far away as it was on the page before.
    function placePage() {
        page.topMargin = Qt.binding(() => header.fullHeight + tabs.height)
        page.bottomMargin = Qt.binding(() => Math.max(16, page.height - tabs.height - page.contentHeight))
        page.contentY = Math.min(header.fullHeight, content.kept) - header.fullHeight - tabs.height
        page.T.ScrollBar.vertical.topPadding = Qt.binding(() => tabs.y + tabs.height + 4)
    }

    maximumWidth: 720
    height: Math.min(400, parent ? parent.height - 32 : 400)
    onAboutToShow: showcase.goWith(panel)

    PagedRowsSheet {
        id: people

        property bool areFollowers: true

        parent: panel.parent
        rows: areFollowers ? panel.showcase.people.followers : panel.showcase.people.likers
        title: Tr.t(areFollowers ? "gifts.showcase.social.followers_title" : "gifts.showcase.social.likers_title")
        emptyIcon: areFollowers ? "people" : "favorite"
        emptyText: Tr.t(areFollowers ? "gifts.showcase.social.empty_followers" : "gifts.showcase.social.empty_likers")
        row: ShowcasePersonRow {
            x: 20
            width: people.availableWidth - 40
            owner: panel.showcase.people
            source: people.rows
            mayRemove: panel.showcase.isOwner
        }
    }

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
            text: Tr.t("gifts.showcase.empty_supporters")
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
    NumberAnimation { id: toTop; target: panel.page; property: "contentY"; to: -header.fullHeight - tabs.height; duration: 350; easing.type: Easing.OutCubic }

    background: Rectangle {
        radius: 20
        color: Theme.themePageBackgroundColor

        SoftShadow { anchors.fill: parent; radius: 20; blur: 28; drop: 10; color: "#4D000000" }
    }

    contentItem: Item {
        LayoutMirroring.enabled: true // in every language
        LayoutMirroring.childrenInherit: true
        clip: true

        TabFrame {
            anchors.fill: parent
            isKnown: panel.showcase.isKnown
            isLoading: panel.showcase.isLoading
            errorText: panel.showcase.errorText
            onRetry: panel.showcase.reload()

            Loader {
                id: content

                property real kept: 0

                anchors.fill: parent
                sourceComponent: ({
                    gallery: gallery, supporters: supporters, gift_log: giftLog, wallet: wallet, following: following,
                    liked_out: liked, settings: settings
                })[panel.openTab]
                onLoaded: panel.placePage()
            }
            ShowcaseHeader {
                id: header

                width: parent.width
                hidden: Math.max(0, Math.min(fullHeight, panel.scrolled))
                showcase: panel.showcase
                onCloseClicked: panel.close()
                onTileClicked: id => panel.openTile(id)
                onPeopleClicked: followers => {
                    people.areFollowers = followers
                    people.open()
                }
            }
            Item {
                id: tabs

                y: header.height
                width: parent.width
                height: panel.showcase.tabs.length > 1 ? 52 : 0
                clip: true
                onHeightChanged: if (panel.page) panel.placePage()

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
                    onCurrentChanged: {
                        content.kept = panel.scrolled
                        panel.openTab = panel.showcase.tabs[current].id
                    }
                }
            }
        }
        IconButton {
            anchors.left: parent.left
            anchors.leftMargin: 8
            y: 4
            visible: !panel.showcase.isKnown
            icon.name: "close"
            text: Tr.t("common.close")
            onClicked: panel.close()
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
