import QtQuick
import Tavu.Account
import Tavu.Ui

// For a guest who reaches what only members have.
PromptDialog {
    id: prompt

    required property string textKey // what he wanted to do

    title: Tr.t("guest_prompt.title")

    AppText {
        width: parent.width
        text: Tr.t("guest_prompt.subtitle_guest")
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }
    GuestPromptBadges {
        width: parent.width
        color: prompt.accent
    }
    PromptInfoRow {
        width: parent.width
        color: prompt.accent
        icon: prompt.icon
        text: Tr.t(prompt.textKey)
    }
    SignInChoice {
        width: parent.width
        color: prompt.accent
        leaving: prompt.leaving
    }
    AppButton {
        anchors.horizontalCenter: parent.horizontalCenter
        kind: AppButton.Plain
        color: Theme.secondaryTextColor
        text: Tr.t("guest_prompt.not_now")
        onClicked: prompt.answered(false)
    }
}
