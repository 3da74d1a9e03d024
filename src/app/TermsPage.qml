import QtQuick
import Tavu.App
import Tavu.Ui

// The terms as a page of their own, opened from the page that asks the user to accept them.
Page {
    id: page

    property string language

    AppBar {
        id: bar

        width: parent.width
        title: Tr.t("terms.title")

        IconButton {
            anchors.left: parent.left
            anchors.leftMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "close"
            text: Tr.t("common.close")
            onClicked: page.back()
        }
    }
    TermsBody {
        anchors.fill: parent
        anchors.topMargin: bar.height
        language: page.language
    }
    Shortcut {
        sequence: "Esc"
        onActivated: page.back()
    }
}
