import QtQuick
import Tavu.Ui

// A glyph of the icon font. What shows a direction turns with the reading direction.
Text {
    id: view

    property string icon
    property real size: 24

    width: size
    height: size
    text: Icons.glyph(icon)
    font.family: Icons.family
    font.pixelSize: size
    color: Theme.themeTextColor
    textFormat: Text.PlainText
    horizontalAlignment: Text.AlignHCenter
    verticalAlignment: Text.AlignVCenter
    Accessible.ignored: true
    transform: Scale {
        origin.x: view.width / 2
        xScale: view.LayoutMirroring.enabled && Icons.isDirectional(view.icon) ? -1 : 1
    }
}
