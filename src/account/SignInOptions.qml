import QtQuick
import Tavu.Account
import Tavu.Ui

// The two ways to sign in.
Row {
    id: options

    signal googleClicked
    signal appleClicked

    width: 320
    spacing: 12

    SignInProviderButton {
        width: (options.width - options.spacing) / 2
        text: "Google"
        onClicked: options.googleClicked()

        Image {
            id: mark

            anchors.centerIn: parent
            width: 30
            height: 30
            sourceSize.width: 60
            fillMode: Image.PreserveAspectFit
            source: Assets.url("images/google_g.svg")
        }
        AppIcon {
            anchors.centerIn: parent
            visible: mark.status === Image.Null || mark.status === Image.Error
            icon: "account-circle"
            size: 34
            color: "#4285F4"
        }
    }
    SignInProviderButton {
        width: (options.width - options.spacing) / 2
        text: "Apple"
        onClicked: options.appleClicked()

        AppIcon {
            anchors.centerIn: parent
            icon: "apple"
            size: 34
            color: Theme.isDarkTheme ? "#FFFFFF" : "#000000"
        }
    }
}
