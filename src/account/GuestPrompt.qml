import QtQuick
import Tavu.Account
import Tavu.Ui

// Tells a guest that he needs an account for what he wants to do.
PromptDialog {
    id: prompt

    required property string textKey // the key of the text that names it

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
