import QtQuick
import Tavu.Account
import Tavu.Ui

// The ways to sign in, and how the last try went.
Column {
    id: choice

    required property color color
    property bool canDismissError: false

    spacing: 14

    Item {
        width: parent.width
        height: options.height
        visible: AuthService.isBusy

        BusyIndicator {
            anchors.centerIn: parent
            width: 28
            height: 28
            color: choice.color
        }
    }
    AuthErrorBanner {
        width: parent.width
        visible: !AuthService.isBusy && text !== ""
        text: AuthService.lastError
        dismissible: choice.canDismissError
        onDismissed: AuthService.clearAuthError()
    }
    SignInOptions {
        id: options

        width: parent.width
        visible: !AuthService.isBusy
        onGoogleClicked: SignInDialogs.startGoogleSignIn()
        onAppleClicked: SignInDialogs.startAppleSignIn()
    }
}
