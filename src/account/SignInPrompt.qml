import QtQuick
import Tavu.Account
import Tavu.Browse
import Tavu.Ui

PromptDialog {
    id: prompt

    property roomSummary target
    property bool isSessionOver // else he sees by himself why he is asked

    icon: "login"
    title: Tr.t("login.signin.title")

    PromptInfoRow {
        width: parent.width
        visible: prompt.isSessionOver
        color: prompt.accent
        icon: "hourglass-top"
        text: Tr.t("rooms.session_expired")
    }
    SignInRoomTargetRow {
        width: parent.width
        visible: prompt.target.roomNumber > 0
        room: prompt.target
        color: prompt.accent
        text: Tr.t("login.signin.room_target", {roomName: prompt.target.roomDisplayName})
    }
    PromptInfoRow {
        width: parent.width
        color: prompt.accent
        icon: "open-in-browser"
        text: Tr.t("login.signin.browser_info")
    }
    SignInChoice {
        width: parent.width
        color: prompt.accent
        leaving: prompt.leaving
        canDismissError: true
    }
    AppButton {
        anchors.horizontalCenter: parent.horizontalCenter
        kind: AppButton.Plain
        color: Theme.secondaryTextColor
        text: Tr.t("login.signin.not_now")
        onClicked: prompt.answered(false)
    }
}
