import QtQuick
import Tavu.App
import Tavu.Ui

// Checks once more whether this version may still be used, and then opens the home screen.
SplashImage {
    Component.onCompleted: LaunchGate.checkFromSplashRoute()
}
