import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// For what scrolls in a dialog. It stands at the dialog's edge, beside the contents.
AppScrollBar {
    required property T.Popup popup
    required property Flickable list

    parent: popup.contentItem.parent
    x: Tr.rightToLeft ? 0 : parent.width - width
    y: popup.topPadding + (list === popup.contentItem ? 0 : list.y)
    height: list.height
}
