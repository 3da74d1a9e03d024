import Tavu.Ui

// Shown while a flow waits. When the user closes it, he gives up what the flow waits for.
AppPopup {
    maximumWidth: 220
    background: null
    contentItem: LoadingDialogCard { focus: true }
}
