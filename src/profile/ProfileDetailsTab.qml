import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// What the member tells of himself, and the numbers that the service has counted.
Flickable {
    id: page

    required property OpenProfile profile

    component Box: Rectangle {
        width: parent.width
        radius: Theme.radius
        color: Theme.themeForegroundColor
        border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)
    }

    contentHeight: column.height
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {}

    Column {
        id: column

        x: 20 // leaves room for the scroll bar
        width: page.width - 40
        topPadding: 12
        bottomPadding: 12
        spacing: 10

        Row {
            width: parent.width
            spacing: 4
            layoutDirection: Qt.RightToLeft // Agreed: in every language
            LayoutMirroring.enabled: false
            LayoutMirroring.childrenInherit: true

            Repeater {
                model: page.profile.stats

                ProfileStatBadge {
                    required property var modelData

                    width: (column.width - 12) / 4
                    stat: modelData
                }
            }
        }
        ProfileSectionTitle { width: parent.width; text: Tr.t("profile.view.my_message") }
        Box {
            height: about.height + 24

            AppText {
                id: about

                readonly property bool isSaid: page.profile.about !== ""

                x: 12
                y: 12
                width: parent.width - 24
                text: isSaid ? page.profile.about : Tr.t("profile.view.no_message")
                color: isSaid ? Theme.themeTextColor : Theme.adaptiveGreyTextColor
            }
        }
        ProfileSectionTitle { width: parent.width; text: Tr.t("profile.section.social") }
        Box {
            height: Math.max(links.height, nowhere.height) + 24

            AppText {
                id: nowhere

                x: 12
                y: 12
                width: parent.width - 24
                visible: page.profile.links.length === 0
                text: Tr.t("profile.view.no_social_links")
                color: Theme.adaptiveGreyTextColor
                horizontalAlignment: Text.AlignHCenter
            }
            Row {
                id: links

                anchors.horizontalCenter: parent.horizontalCenter
                y: 12
                spacing: 12

                Repeater {
                    model: page.profile.links

                    IconButton {
                        id: link

                        required property var modelData

                        implicitWidth: 56
                        implicitHeight: 56
                        iconSize: 28
                        icon.name: modelData.icon
                        text: modelData.name
                        color: Theme.distinct(modelData.color)
                        Accessible.role: Accessible.Link
                        onClicked: page.profile.openLink(modelData.address)

                        background: Rectangle {
                            radius: 28
                            color: Theme.blend(Theme.themeForegroundColor, link.color, link.down ? 0.16 : link.hovered ? 0.08 : 0)

                            SoftShadow { anchors.fill: parent; z: -1; radius: 28; blur: 6; drop: 2 }
                        }
                    }
                }
            }
        }
    }
}
