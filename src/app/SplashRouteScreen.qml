import QtQuick
import Tavu.App
import Tavu.Ui

// Checks once more whether this version may go on, then gives way to the home screen.
SplashImage {
    Component.onCompleted: LaunchGate.checkFromSplashRoute()
}
