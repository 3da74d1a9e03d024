import QtQuick
import Tavu.HomeScreen
import Tavu.Services
import Tavu.Ui

// The logo between the login button and the options menu, which keep their sides in every language.
Item {
    implicitHeight: 40
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    Logo {
        id: logo

        anchors.centerIn: parent
        height: 36
        address: AppSettingsService.logoUrl
    }
    AppButton {
        anchors.left: parent.left
        anchors.leftMargin: 4
        anchors.verticalCenter: parent.verticalCenter
        height: 32
        radius: 16
        visible: HomeMenu.offersSignIn
        text: Tr.t("login.auth.login_button")
        onClicked: Openers.open("sign_in")
    }
    AccountButton {
        anchors.left: parent.left
        anchors.leftMargin: 4
        anchors.verticalCenter: parent.verticalCenter
        maximumWidth: Math.min(240, logo.x - 12)
        visible: text !== ""
        text: HomeMenu.accountName
        onClicked: Openers.open("my_account")
    }
    IconButton {
        id: options

        anchors.right: parent.right
        icon.name: "more-vert"
        text: Tr.t("login.menu.options_tooltip")
        onClicked: {
            menu.active = true
            const entries = menu.item as OptionsMenu
            entries.toggle(options, 0, options.height)
        }
    }
    Loader {
        id: menu

        active: false
        sourceComponent: OptionsMenu {}
    }
}
