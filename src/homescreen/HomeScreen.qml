import QtQuick
import Tavu.Account
import Tavu.Browse
import Tavu.HomeScreen
import Tavu.Services
import Tavu.Ui

// The home screen: the header with the menu, the rooms, the service's announcement, and at the bottom the round
// buttons.
Page {
    id: screen

    readonly property backgroundSetting ground: Theme.isDarkTheme ? AppSettingsService.darkBackground
                                                                  : AppSettingsService.lightBackground

    function back() {
        if (!RoomListTabs.handleRoomsListBack())
            ExitQuestion.ask()
    }

    noticeMargin: actions.height + announcement.height
    gradient: Gradient {
        GradientStop { position: 0; color: screen.ground.color1 }
        GradientStop {
            position: 1
            color: screen.ground.type === "gradient" ? screen.ground.color2 : screen.ground.color1
        }
    }

    HomeHeader {
        id: header

        width: parent.width
    }
    PromptInfoRow {
        id: keyRing

        anchors.top: header.bottom
        anchors.topMargin: 8
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width - 32, 640)
        visible: KeyRing.isWaiting
        color: Theme.primaryColor
        icon: "lock"
        text: Tr.t("login.signin.key_ring")
    }
    RoomListTabsView {
        anchors.top: keyRing.visible ? keyRing.bottom : header.bottom
        anchors.topMargin: 8
        anchors.bottom: announcement.top
        width: parent.width
    }
    AnnouncementLine {
        id: announcement

        anchors.bottom: actions.top
        width: parent.width
    }
    HomeActionBar {
        id: actions

        anchors.bottom: parent.bottom
        width: parent.width
    }
}
