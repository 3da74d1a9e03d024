import QtQuick
import QtQuick.Layouts
import Tavu.App
import Tavu.Ui

AppDialog {
    id: dialog

    required property string version

    maximumWidth: 380

    Logo {
        Layout.alignment: Qt.AlignHCenter
        Layout.preferredHeight: 72
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("about.version", { version: dialog.version })
        look: Theme.bodySmall
        horizontalAlignment: Text.AlignHCenter
    }
    Divider {}
    LinkRow {
        icon.name: "description"
        color: Theme.primaryColor
        text: Tr.t("about.terms_title")
        subtitle: Tr.t("about.terms_subtitle")
        page: "" // the terms are the first of these pages
    }
    LinkRow {
        icon.name: "privacy-tip"
        color: "#009688"
        text: Tr.t("about.privacy_title")
        subtitle: Tr.t("about.privacy_subtitle")
        page: "privacy.html"
    }
    LinkRow {
        icon.name: "child-care"
        color: Theme.warningColor
        text: Tr.t("about.child_safety_title")
        subtitle: Tr.t("about.child_safety_subtitle")
        page: "child-safety.html"
    }
    Divider {}
    AppText {
        Layout.fillWidth: true
        text: Tr.t("about.copyright")
        look: Theme.bodySmall
        horizontalAlignment: Text.AlignHCenter
    }
    buttons: AppButton {
        Layout.fillWidth: true
        focus: true
        text: Tr.t("about.close")
        onClicked: dialog.close()
    }

    component Divider: Rectangle {
        Layout.fillWidth: true
        implicitHeight: 1
        color: Theme.themedBorderColor
    }

    component LinkRow: Pressable {
        id: row

        required property color color
        required property string subtitle
        required property string page

        Layout.fillWidth: true
        padding: 8
        onClicked: Conditions.open(page)

        background: Rectangle {
            radius: row.radius
            color: Theme.tint(row.color, row.down ? 0.12 : row.hovered ? 0.06 : 0)
        }
        contentItem: RowLayout {
            spacing: 12

            Rectangle {
                implicitWidth: 40
                implicitHeight: 40
                radius: 10
                color: Theme.tint(row.color, Theme.isDarkTheme ? 0.22 : 0.12)

                AppIcon {
                    anchors.centerIn: parent
                    icon: row.icon.name
                    size: 22
                    color: row.color
                }
            }
            ColumnLayout {
                spacing: 2

                AppText {
                    Layout.fillWidth: true
                    text: row.text
                    look: Theme.titleSmall
                }
                AppText {
                    Layout.fillWidth: true
                    text: row.subtitle
                    look: Theme.bodySmall
                }
            }
            AppIcon {
                icon: "chevron-right"
                size: 20
                color: Theme.secondaryGrey
            }
        }
    }
}
