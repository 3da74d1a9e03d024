import Tavu.Ui

// Stands before what a flow waits for. Whoever dismisses it doesn't want to wait.
AppPopup {
    maximumWidth: 220
    background: null
    contentItem: LoadingDialogCard { focus: true }
}
