import QtQuick
import Tavu.Ui

// The pattern that a premium member has chosen to lie behind his name.
GradientBox {
    required property int number
    readonly property real hue: number * 0.618 % 1
    readonly property real otherHue: (hue + 0.08 + number % 3 * 0.06) % 1

    function shade(hue: real, light: real, dark: real): color {
        return Theme.isDarkTheme ? Qt.hsla(hue, 0.45, dark, 1) : Qt.hsla(hue, 0.8, light, 1)
    }

    colors: [shade(hue, 0.86, 0.19), shade(otherHue, 0.94, 0.13)]
    direction: [GradientBox.Diagonal, GradientBox.CounterDiagonal, GradientBox.Horizontal][number % 3]
    circles: [
        {x: width * 0.86, y: -height * 0.1, size: height * 1.5, color: Theme.tint(shade(otherHue, 0.72, 0.36), 0.35)},
        {x: width * 0.62, y: height * 1.1, size: height, color: Theme.tint(shade(hue, 0.72, 0.36), 0.25)}
    ]
}
