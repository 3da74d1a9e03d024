import QtQuick
import Tavu.App
import Tavu.Ui

// Checks whether this version may still be used, and then opens the home screen. Agreed, although nothing opens this
// page: the start does the same behind the splash picture.
SplashImage {
    Component.onCompleted: LaunchGate.checkFromSplashRoute()
}
