import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Services
import Tavu.Ui

Rectangle {
    id: gallery

    property string page

    color: Theme.themePageBackgroundColor
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    AppBar {
        id: bar

        width: parent.width
        title: "Tavu"
        back: true
        actions: [
            IconButton {
                icon.name: Theme.isDarkTheme ? "light-mode" : "dark-mode"
                text: "☾"
                onClicked: ChatSettings.darkMode = !ChatSettings.darkMode
            }
        ]
    }
    Flickable {
        anchors.fill: parent
        anchors.topMargin: bar.height
        contentHeight: flow.height + 48
        T.ScrollBar.vertical: AppScrollBar {}

        Flow {
            id: flow

            x: 24
            y: 24
            width: parent.width - 48
            spacing: 16

            Repeater {
                model: [AppButton.Filled, AppButton.Outlined, AppButton.Plain]

                Row {
                    id: row

                    required property int modelData

                    spacing: 8

                    AppButton { text: Tr.t("common.ok"); kind: row.modelData }
                    AppButton { text: Tr.t("common.retry"); icon.name: "refresh"; kind: row.modelData }
                    AppButton { text: Tr.t("common.cancel"); danger: true; kind: row.modelData }
                    AppButton { text: Tr.t("common.ok"); enabled: false; kind: row.modelData }
                    AppButton { text: Tr.t("common.loading"); busy: true; kind: row.modelData }
                }
            }
            AppTextField { placeholderText: Tr.t("common.app_name"); focus: true }
            AppTextField { text: "سارة"; errorText: Tr.t("common.retry") }
            AppCheckBox { text: Tr.t("common.ok"); checked: true }
            AppCheckBox { text: Tr.t("common.ok") }
            AppSwitch { text: Tr.t("common.ok"); checked: true; width: 200 }
            AppSwitch { text: Tr.t("common.ok"); width: 200 }
            BusyIndicator {}
            BusyIndicator { progress: 0.3 }
        }
    }
    Item {
        id: host

        anchors.fill: parent
        Component.onCompleted: Dialogs.setHost(host)
    }
    ConfirmDialog {
        parent: host
        visible: gallery.page === "ConfirmDialog"
        title: Tr.t("common.retry")
        text: Tr.t("common.loading")
        onAnswered: close()
    }
    SnackBarHost { anchors.fill: parent }
}
