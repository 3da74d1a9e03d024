import QtQuick
import QtWebEngine
import Tavu.Activities
import Tavu.Ui

// The web page with the games. Its content may come from anybody, while the user speaks and writes privately
// beside it. So the page is told nothing of the user, may use none of his devices, and gets the keyboard
// only when he clicks into it.
Item {
    id: page

    required property url address
    readonly property bool loading: view.loading && !question.visible
    property bool failed: false

    Keys.onPressed: event => event.accepted = true // a key that the game doesn't use must not reach the chat
    Keys.onReleased: event => event.accepted = true

    Component {
        id: profileOfGames

        WebEngineProfile { offTheRecord: false; httpAcceptLanguage: Tr.locale }
    }
    WebEngineView {
        id: view

        anchors.fill: parent
        visible: !page.failed && !Games.isInBackground
        enabled: visible
        url: page.address
        profile: Games.profile(profileOfGames) as WebEngineProfile
        lifecycleState: visible ? WebEngineView.LifecycleState.Active : WebEngineView.LifecycleState.Frozen
        backgroundColor: Theme.themePageBackgroundColor
        settings.errorPageEnabled: false
        settings.unknownUrlSchemePolicy: WebEngineSettings.DisallowUnknownUrlSchemes
        onLoadingChanged: info => {
            question.request = null
            page.failed = info.status === WebEngineView.LoadFailedStatus
        }
        onRenderProcessTerminated: {
            question.request = null
            page.failed = true
        }
        onFeaturePermissionRequested: (origin, feature) => grantFeaturePermission(origin, feature, false)
        onContextMenuRequested: request => request.accepted = true
        onNewWindowRequested: request => {
            if (request.userInitiated && Games.openWindow(request.requestedUrl))
                url = request.requestedUrl
        }
        onJavaScriptDialogRequested: request => {
            request.accepted = true
            if (request.type === JavaScriptDialogRequest.DialogTypeBeforeUnload)
                return request.dialogAccept() // the user has clicked a link, so he wants to leave the page
            question.request = request
            if (activeFocus)
                question.forceActiveFocus()
        }
    }
    GameQuestion {
        id: question

        anchors.fill: parent
        onAnswered: if (activeFocus) view.forceActiveFocus()
    }
}
