import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Filled with AppMenuItem.
T.Menu {
    id: menu

    property color surfaceColor: Theme.themeForegroundColor

    implicitWidth: Math.max(200, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    margins: 8
    verticalPadding: 8
    delegate: AppMenuItem {}

    // For the click on a button with a menu: the next one closes it again.
    function toggle(button: Item, x: real, y: real) {
        closePolicy = T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutsideParent
        visible ? close() : popup(button, x, y)
    }

    readonly property FocusReturn focusReturn: FocusReturn { popup: menu }
    readonly property BackShortcut backShortcut: BackShortcut { enabled: menu.opened; onActivated: menu.close() }

    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 120 }
        NumberAnimation { property: "scale"; from: 0.96; to: 1; duration: 120; easing.type: Easing.OutCubic }
    }
    exit: Transition { NumberAnimation { property: "opacity"; to: 0; duration: 80 } }

    contentItem: ListView {
        implicitWidth: {
            let widest = 0
            for (let i = 0; i < count; ++i)
                widest = Math.max(widest, itemAtIndex(i)?.implicitWidth ?? 0)
            return Math.min(widest, 360)
        }
        implicitHeight: contentHeight
        model: menu.contentModel
        interactive: contentHeight > height
        clip: interactive
        T.ScrollBar.vertical: AppScrollBar { isSlim: true } // beside the entries
        currentIndex: menu.currentIndex
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true
    }
    background: Rectangle {
        color: menu.surfaceColor
        radius: Theme.radius
        border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.6 : 1)

        SoftShadow { anchors.fill: parent; blur: 20; drop: 6; color: Theme.isDarkTheme ? "#73000000" : "#2E000000" }
    }
}
