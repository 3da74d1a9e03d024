import QtQuick
import Tavu.Gifts

// A gift's picture in a small box, for lists. It moves while it can be seen.
GiftAnimationPlayer {
    property real size: 72

    implicitWidth: size
    implicitHeight: size
    iconSize: size * 0.45
}
