import QtQuick
import Tavu.App
import Tavu.Ui

// The service's terms, as their web page shows them. Without a web view they can be opened in the browser.
Item {
    id: body

    property string language

    Loader {
        anchors.fill: parent
        active: Conditions.hasWebView
        sourceComponent: WebPlace {
            view: "qrc:/qt/qml/Tavu/Ui/WebPage.qml"
            failure: Tr.t("terms.load_error")
            retryText: Tr.t("terms.retry")
            onWanted: show({ address: Conditions.address(body.language) })
        }
    }
    AppButton {
        anchors.centerIn: parent
        visible: !Conditions.hasWebView
        icon.name: "open-in-new"
        text: Tr.t("terms.read_link")
        onClicked: Conditions.open()
    }
}
