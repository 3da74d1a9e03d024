import QtQuick
import Tavu.Ui

// What a route shows. Back, by key or mouse, closes it; a page with more to do then has a `back` of its own.
Rectangle {
    property real noticeMargin: 0 // what notices leave free at its lower edge

    function back() {
        Navigator.pop()
    }

    color: Theme.themePageBackgroundColor
}
