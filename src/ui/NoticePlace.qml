pragma Singleton
import QtQuick

// Where notices are shown, so that they hide no buttons: neither those of an open dialog or sheet, nor those of the
// windows that float over a page.
QtObject {
    property var popups: [] // those that are open, the latest last
    property var floatingItems: []
    readonly property real popupEdge: popups.length > 0 ? popups[popups.length - 1].noticeEdge : -1 // see AppPopup
    readonly property real room: 90 // the height that a notice of two lines takes, with the space around it
    readonly property real leastWidth: 240

    function add(popup: var) { popups = [...popups.filter(each => each && each !== popup), popup] }
    function remove(popup: var) { popups = popups.filter(each => each && each !== popup) }
    function addFloating(item: Item) { floatingItems = [...floatingItems, item] }
    function removeFloating(item: Item) { floatingItems = floatingItems.filter(each => each && each !== item) }

    // The part of the window for a notice `width` wide that would stand in the middle, `edge` above the lower edge: `x`
    // and `width` tell where it is free, `y` how far above the lower edge. When a floating item is in the way, the notice
    // goes beside it, or above its lower buttons if there is no room beside it.
    function findSpace(window: Item, width: real, edge: real): rect {
        const whole = Qt.rect(0, edge, window.width, 0)
        if (popups.length > 0)
            return whole
        const boxes = floatingItems.filter(each => each.visible && each.parent).map(each => {
            const place = each.parent.mapToItem(window, each.x, each.y)
            return {left: place.x, right: place.x + each.width, top: place.y, bottom: place.y + each.height,
                    footHeight: each.footHeight}
        }).filter(each => each.bottom > window.height - edge - room && each.top < window.height - edge)
        const left = (window.width - width) / 2
        const inTheWay = boxes.filter(each => each.right > left && each.left < left + width)
        if (inTheWay.length === 0)
            return whole

        let widest = {from: 0, to: 0}
        for (const from of [0, ...boxes.map(each => each.right)]) {
            const to = Math.min(window.width, ...boxes.filter(each => each.right > from).map(each => each.left))
            if (to - from > widest.to - widest.from)
                widest = {from: from, to: to}
        }
        if (widest.to - widest.from >= leastWidth)
            return Qt.rect(widest.from, edge, widest.to - widest.from, 0)
        const feet = inTheWay.filter(each => each.footHeight > 0).map(each => window.height - each.bottom + each.footHeight)
        return Qt.rect(0, Math.max(edge, ...feet), window.width, 0)
    }
}
