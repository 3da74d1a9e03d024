import QtQuick
import Tavu.Ui

// The ground of a prompt: the dialogs' colour with soft clouds of the accent.
GradientBox {
    required property color color

    function cloud(x: real, y: real, size: real, light: real, dark: real): var {
        return {x: x * width, y: y * height, size: size, soft: true,
                color: Theme.tint(color, Theme.isDarkTheme ? dark : light)}
    }

    radius: 20
    colors: [Theme.themeSchemeColor]
    circles: [
        cloud(0, 0.15, 260, 0.10, 0.14),
        cloud(1, 0.35, 220, 0.08, 0.12),
        cloud(0.1, 0.75, 180, 0.06, 0.10),
        cloud(0.95, 0.9, 280, 0.09, 0.14),
        cloud(0.45, 1.05, 200, 0.05, 0.08)
    ]
}
