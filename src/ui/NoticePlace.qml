pragma Singleton
import QtQuick

// Where notices are shown while a dialog or sheet is open, so that they hide none of its buttons.
QtObject {
    property var popups: [] // those that are open, the latest last
    readonly property real height: popups.length > 0 ? popups[popups.length - 1].noticeEdge : 0 // 0: where the page wants them

    function add(popup: var) { popups = [...popups.filter(each => each && each !== popup), popup] }
    function remove(popup: var) { popups = popups.filter(each => each && each !== popup) }
}
