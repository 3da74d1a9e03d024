import QtQuick
import QtWebEngine
import Tavu.Services
import Tavu.Ui

// A page of the web, in place. Only builds with the web view have this file, so it is loaded by its address.
Item {
    id: page

    required property url address
    property bool loading: true
    property bool failed: false

    WebEngineView {
        anchors.fill: parent
        visible: !page.failed
        url: page.address
        backgroundColor: Theme.themePageBackgroundColor
        settings.errorPageEnabled: false
        onContextMenuRequested: request => request.accepted = true // the web engine then shows no menu of its own
        onNewWindowRequested: request => ExternalLinks.launchExternalUrl(request.requestedUrl)
        onLoadingChanged: info => {
            page.loading = info.status === WebEngineView.LoadStartedStatus
            page.failed = info.status === WebEngineView.LoadFailedStatus
            if (info.status === WebEngineView.LoadSucceededStatus)
                forceActiveFocus() // the keyboard scrolls it
        }
    }
}
