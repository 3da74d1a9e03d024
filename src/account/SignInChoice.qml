import QtQuick
import Tavu.Account
import Tavu.Ui

// The ways to sign in, and how the last try went.
Column {
    id: choice

    required property color color
    property bool canDismissError: false
    property bool leaving: false // with the dialog around it: it stays as it was
    property bool busy

    spacing: 14

    Binding on busy {
        value: AuthService.isBusy
        when: !choice.leaving
        restoreMode: Binding.RestoreNone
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
        visible: !choice.busy && text !== ""
        text: AuthService.lastError
        dismissible: choice.canDismissError
        onDismissed: AuthService.clearAuthError()
    }
    SignInOptions {
        id: options

        width: parent.width
        visible: !choice.busy
        onGoogleClicked: SignInDialogs.startGoogleSignIn()
        onAppleClicked: SignInDialogs.startAppleSignIn()
    }
}
