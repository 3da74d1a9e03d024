import QtQuick
import Tavu.Profile
import Tavu.Ui

Row {
    property alias text: title.text

    spacing: 8

    GradientBox { anchors.verticalCenter: parent.verticalCenter; width: 4; height: 20; radius: 2; colors: [ProfileColors.accent, ProfileColors.secondary] }
    AppText { id: title; look: Theme.titleMedium }
}
