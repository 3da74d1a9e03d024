import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Services
import Tavu.Ui

// All small views on one page, for those who build the program. Its own captions are in English only.
Rectangle {
    id: gallery

    property string page // the dialog that is open
    required property string folder // with pictures in it
    readonly property var pages: ["", "ConfirmDialog", "DangerDialog", "LongDialog", "FileDialog", "BottomSheet", "AppMenu", "FloatingPanel", "SnackBar"]
    readonly property real fullHeight: bar.height + flickable.contentHeight
    readonly property string heading: ({ar: "تسجيل الدخول", en: "Sign in", fr: "Se connecter"})[Tr.locale]
    readonly property string sentence: ({
        ar: "سنفتح المتصفح لتسجّل الدخول بأمان، ثم تعود إلى Tavu تلقائيًا وتكمل من حيث توقفت.",
        en: "We open your browser for a safe sign-in; then you come back to Tavu and go on where you were.",
        fr: "Votre navigateur s’ouvre pour une connexion sûre, puis vous revenez dans Tavu là où vous en étiez."
    })[Tr.locale]

    // Another dialog may stand in its place by now.
    function leave(dialog: string) {
        if (page === dialog)
            page = ""
    }

    color: Theme.themePageBackgroundColor
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    component Section: Rectangle {
        id: section

        property string title
        default property alias body: column.data

        width: 392
        height: column.height + 56
        radius: 16
        color: Theme.themeForegroundColor
        border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)

        AppText {
            x: 16
            y: 12
            width: parent.width - 32
            text: section.title
            look: Theme.labelSmall
        }
        Column {
            id: column

            x: 16
            y: 40
            width: parent.width - 32
            spacing: 12
        }
    }
    component Buttons: Flow {
        id: buttons

        property int kind

        width: parent.width
        spacing: 8

        AppButton { text: Tr.t("common.ok"); kind: buttons.kind }
        AppButton { text: Tr.t("common.retry"); icon.name: "refresh"; kind: buttons.kind }
        AppButton { text: Tr.t("common.cancel"); danger: true; kind: buttons.kind }
        AppButton { text: Tr.t("common.ok"); enabled: false; kind: buttons.kind }
        AppButton { text: Tr.t("common.loading"); busy: true; kind: buttons.kind }
    }

    AppBar {
        id: bar

        width: parent.width
        title: "Tavu"
        back: true
        actions: [
            IconButton {
                icon.name: Theme.isDarkTheme ? "light-mode" : "dark-mode"
                text: "Theme"
                onClicked: UserSettings.darkMode = !UserSettings.darkMode
            }
        ]
    }
    Flickable {
        id: flickable

        anchors.fill: parent
        anchors.topMargin: bar.height
        contentHeight: flow.height + 48
        clip: true
        T.ScrollBar.vertical: AppScrollBar {}

        Flow {
            id: flow

            x: 24
            y: 24
            width: parent.width - 48
            flow: Flow.LeftToRight
            spacing: 16

            Section {
                title: "Dialogs"
                Flow {
                    width: parent.width
                    spacing: 8

                    Repeater {
                        model: gallery.pages.slice(1)
                        AppButton {
                            required property string modelData
                            kind: AppButton.Outlined
                            text: modelData
                            onClicked: gallery.page = modelData
                        }
                    }
                }
            }
            Section {
                title: "Name backgrounds"
                Grid {
                    columns: 3
                    spacing: 6

                    Repeater {
                        model: 30
                        NameBackground {
                            required property int index
                            number: index + 1
                            width: 116
                            height: 28
                            radius: 6
                        }
                    }
                }
            }
            Section {
                title: "Text styles"
                AppText { width: parent.width; look: Theme.headlineSmall; text: "Tavu 1234" }
                AppText { width: parent.width; look: Theme.titleLarge; text: Tr.t("common.retry") }
                AppText { width: parent.width; look: Theme.titleMedium; text: Tr.t("common.retry") }
                AppText { width: parent.width; look: Theme.bodyLarge; text: gallery.sentence }
                AppText { width: parent.width; text: gallery.sentence }
                AppText { width: parent.width; look: Theme.bodySmall; text: gallery.sentence }
                AppText { width: parent.width; look: Theme.labelSmall; text: Tr.t("common.loading") }
            }
            Section {
                title: "Buttons"
                Buttons { kind: AppButton.Filled }
                Buttons { kind: AppButton.Outlined }
                Buttons { kind: AppButton.Plain }
            }
            Section {
                title: "Fields and switches"
                AppTextField { width: parent.width; placeholderText: Tr.t("common.retry"); focus: true }
                AppTextField { width: parent.width; text: "سارة"; errorText: gallery.sentence }
                AppCheckBox { text: Tr.t("common.ok"); checked: true }
                AppCheckBox { width: parent.width; text: gallery.sentence }
                AppSwitch { width: parent.width; text: Tr.t("common.ok"); checked: true }
                AppSwitch { width: parent.width; text: gallery.sentence }
            }
            Section {
                title: "Prompt"
                Item {
                    width: parent.width
                    height: prompt.height

                    TintedBackdrop { anchors.fill: parent; color: Theme.primaryColor }
                    Column {
                        id: prompt

                        width: parent.width
                        spacing: 14
                        bottomPadding: 16

                        GradientDialogHeader {
                            width: parent.width
                            colors: [Theme.primaryColor, Theme.blend(Theme.primaryColor, "#000000", 0.22)]
                            icon: "login"
                        }
                        AppText {
                            width: parent.width
                            text: gallery.heading
                            look: Theme.headlineSmall
                            font.weight: Font.Bold
                            horizontalAlignment: Text.AlignHCenter
                        }
                    }
                }
            }
            Section {
                title: "Notices"
                NoticeBanner { width: parent.width; color: Theme.successColor; text: Tr.t("common.retry") }
                NoticeBanner { width: parent.width; color: Theme.dangerColor; text: gallery.sentence }
                LoadingDialogCard { anchors.horizontalCenter: parent.horizontalCenter }
                StatePanel { width: parent.width; icon: "wifi-off"; title: Tr.t("common.retry"); hasAction: true }
            }
            Section {
                id: pictures

                title: "People's pictures"
                Flow {
                    width: parent.width
                    spacing: 16

                    Repeater {
                        model: ["a3", "7", "a12", "a0", "http://127.0.0.1:9/nobody.png"]
                        AvatarImage { required property string modelData; source: modelData; size: 56; radius: 28 }
                    }
                    AvatarImage { source: "a5"; size: 56; radius: 12; cover: false }
                    VoiceAvatar { label: "سارة"; accent: Theme.primaryColor; size: 56 }
                    VoiceAvatar { label: ""; accent: Theme.successColor; size: 56 }
                    VoiceAvatar { label: "Adam"; accent: Theme.dangerColor; icon: "mic"; size: 56 }
                }
            }
            Section {
                title: "Messages"
                MessageField { width: parent.width; placeholder: gallery.heading }
                MessageField { width: parent.width; text: gallery.sentence + "\n😊"; weight: Font.Bold }
                MessageField { width: parent.width; text: "1\n2\n3\n4\n5\n6\n7"; fontSize: 20; maximumLines: 3 }
            }
            Section {
                title: "Small things"
                Flow {
                    width: parent.width
                    spacing: 16

                    BusyIndicator {}
                    BusyIndicator { progress: 0.3 }
                    SpeakingBars { color: Theme.primaryColor }
                    Repeater {
                        model: ["SA", "EG", "MA", "FR", "US", "zz"]
                        CountryFlag { required property string modelData; code: modelData }
                    }
                }
                MarqueeLine { width: parent.width; text: Tr.t("common.ok") }
                MarqueeLine { width: parent.width; text: gallery.sentence }
                Repeater {
                    model: 3
                    Shimmer { required property int index; width: 240 - 50 * index }
                }
            }
        }
    }
    Item {
        id: host

        anchors.fill: parent
        Component.onCompleted: Dialogs.host = host
    }
    ConfirmDialog {
        parent: host
        visible: gallery.page === "ConfirmDialog"
        title: gallery.heading
        text: gallery.sentence
        onAnswered: gallery.page = ""
        onClosed: gallery.leave("ConfirmDialog")
    }
    ConfirmDialog {
        parent: host
        visible: gallery.page === "DangerDialog"
        icon: "delete-forever"
        title: gallery.heading
        text: gallery.sentence
        danger: true
        onAnswered: gallery.page = ""
        onClosed: gallery.leave("DangerDialog")
    }
    AppDialog {
        parent: host
        visible: gallery.page === "LongDialog"
        title: gallery.sentence
        onClosed: gallery.leave("LongDialog")

        AppTextField { Layout.fillWidth: true; placeholderText: gallery.heading; focus: true }
        Repeater {
            model: 12
            AppSwitch { required property int index; Layout.fillWidth: true; text: gallery.heading + " " + index }
        }
        buttons: [
            AppButton { kind: AppButton.Plain; text: Tr.t("common.cancel"); onClicked: gallery.page = "" },
            AppButton { text: gallery.heading; onClicked: gallery.page = "" }
        ]
    }
    FileDialog {
        parent: host
        visible: gallery.page === "FileDialog"
        title: Tr.t("login.avatar.picker_title")
        endings: ["png", "jpg"]
        folder: gallery.folder
        onClosed: gallery.leave("FileDialog")
    }
    BottomSheet {
        parent: host
        visible: gallery.page === "BottomSheet"
        onClosed: gallery.leave("BottomSheet")

        AppText { text: gallery.heading; look: Theme.titleLarge; width: parent.width }
        AppText { text: gallery.sentence; width: parent.width }
        AppButton { width: parent.width; text: gallery.heading }
    }
    FloatingPanel {
        parent: host
        anchorItem: pictures
        visible: gallery.page === "FloatingPanel"
        title: "سارة 🌹 Sarah the second of her name, and the first of all the others"
        onClosed: gallery.leave("FloatingPanel")

        QuickActionListRow { width: parent.width; icon.name: "person"; text: gallery.heading; accent: "#1565C0" }
        QuickActionListRow { width: parent.width; icon.name: "card-giftcard"; text: gallery.sentence; accent: "#E91E63" }
        QuickActionRow {
            width: parent.width
            actions: [
                {id: "leave", icon: "mic-off", label: gallery.heading, color: "#FF9800"},
                {id: "pause", icon: "pause", label: gallery.heading + " " + gallery.heading, color: "#FF5722"}
            ]
        }
    }
    AppMenu {
        parent: bar
        x: 16
        y: 56
        visible: gallery.page === "AppMenu"
        onClosed: gallery.leave("AppMenu")

        AppMenuItem { text: gallery.heading; icon.name: "login" }
        AppMenuItem { text: Tr.t("common.retry"); icon.name: "refresh" }
        AppMenuItem { text: Tr.t("guest_prompt.not_now"); enabled: false; icon.name: "schedule" }
        AppMenuItem { text: Tr.t("common.cancel"); icon.name: "delete"; danger: true }
    }
    SnackBarHost {}
}
