import QtQuick
import Tavu.App
import Tavu.Ui

// The service's terms as their web page shows them. A build without a web view offers them in the browser.
Item {
    id: body

    property string language
    readonly property bool loading: page.item?.loading ?? Conditions.hasWebView
    readonly property bool failed: page.item?.failed ?? false

    Loader {
        id: page

        function load() {
            setSource("")
            setSource("qrc:/qt/qml/Tavu/Ui/WebPage.qml", { address: Conditions.address(body.language) })
        }

        anchors.fill: parent
    }
    Timer { // the web engine's start holds the window, so the page comes in before
        interval: 300
        running: Conditions.hasWebView
        onTriggered: page.load()
    }
    BusyIndicator {
        anchors.centerIn: parent
        visible: body.loading
    }
    StatePanel {
        anchors.centerIn: parent
        visible: body.failed
        icon: "error-outline"
        color: Theme.dangerColor
        title: Tr.t("terms.load_error")
        actionText: Tr.t("terms.retry")
        hasAction: true
        onAction: page.load()
    }
    AppButton {
        anchors.centerIn: parent
        visible: !Conditions.hasWebView
        icon.name: "open-in-new"
        text: Tr.t("terms.read_link")
        onClicked: Conditions.open()
    }
}
