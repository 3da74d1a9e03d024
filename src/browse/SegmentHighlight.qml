import QtQuick
import Tavu.Ui

// The coloured ground of the chosen tab. It slides when the user chooses another one.
Item {
    id: highlight

    required property color color

    Behavior on color { ColorAnimation { duration: 280 } }

    Rectangle {
        anchors.fill: parent
        anchors.margins: 3
        radius: 13
        border.width: 1
        border.color: Theme.tint(highlight.color, 0.32)
        gradient: Gradient {
            GradientStop {
                position: 0
                color: Theme.isDarkTheme ? Theme.tint(highlight.color, 0.24) : Theme.blend("#FFFFFF", highlight.color, 0.16)
            }
            GradientStop {
                position: 1
                color: Theme.isDarkTheme ? Theme.tint(highlight.color, 0.1) : Theme.blend("#FFFFFF", highlight.color, 0.04)
            }
        }
    }
}
