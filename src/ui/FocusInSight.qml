import QtQuick

// Scrolls a view so that the item with the keyboard's focus can be seen.
Connections {
    required property Item within
    readonly property real margin: 12

    target: within.Window

    function onActiveFocusItemChanged() {
        const item = within.Window.activeFocusItem
        if (!item?.["visualFocus"])
            return
        let view = item.parent
        while (view && !(view instanceof Flickable && view.contentHeight > view.height))
            view = view.parent
        if (!view)
            return
        const top = item.mapToItem(view.contentItem, 0, 0).y
        const least = top + item.height + margin - view.height
        const start = view.originY - view.topMargin // no further up, only for the margin
        view.contentY = Math.max(start, least, Math.min(view.contentY, top - margin))
    }
}
