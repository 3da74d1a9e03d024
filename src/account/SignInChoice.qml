import QtQuick
import Tavu.Account
import Tavu.Services
import Tavu.Ui

// The buttons to sign in, and above them why the last try failed.
Column {
    id: choice

    required property color color
    property bool canDismissError: false
    property bool leaving: false // the dialog is closing, so nothing in it may change any more
    property bool busy
    property bool hasTried: false // until then, `lastError` belongs to an earlier prompt

    spacing: 14

    Binding on busy {
        value: AuthService.isBusy
        when: !choice.leaving
        restoreMode: Binding.RestoreNone
    }

    PromptInfoRow {
        width: parent.width
        visible: KeyRing.isWaiting
        color: choice.color
        icon: "lock"
        text: Tr.t("login.signin.key_ring")
    }
    Item {
        width: parent.width
        height: options.height
        visible: choice.busy

        BusyIndicator {
            anchors.centerIn: parent
            width: 28
            height: 28
            color: Theme.distinct(choice.color)
        }
    }
    AuthErrorBanner {
        width: parent.width
        visible: !choice.busy && choice.hasTried && text !== ""
        text: AuthService.lastError
        dismissible: choice.canDismissError
        onDismissed: AuthService.clearAuthError()
    }
    SignInOptions {
        id: options

        width: parent.width
        visible: !choice.busy
        onGoogleClicked: {
            choice.hasTried = true
            SignInDialogs.startGoogleSignIn()
        }
        onAppleClicked: {
            choice.hasTried = true
            SignInDialogs.startAppleSignIn()
        }
    }
}
