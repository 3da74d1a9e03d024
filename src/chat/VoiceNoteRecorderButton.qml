import QtQuick
import Tavu.Chat
import Tavu.Ui

// Records for as long as the user holds it. After a short click it tells him to hold it.
Pressable {
    id: button

    readonly property bool isRecording: VoiceRecording.state === VoiceRecording.Recording
    readonly property bool isBusy: VoiceRecording.state === VoiceRecording.Preparing || VoiceRecording.state === VoiceRecording.Sending

    function press() {
        holding.start()
    }
    function release() {
        if (holding.running)
            VoiceRecording.explain()
        holding.stop()
        VoiceRecording.stopVoiceRecordingAndSend()
    }
    function cancel() {
        holding.stop()
        VoiceRecording.cancel()
    }

    implicitWidth: isRecording ? 168 : 80
    implicitHeight: 80
    radius: 40
    shrink: 1
    text: Tr.t("voice.long_press_to_record")
    Keys.onSpacePressed: event => event.isAutoRepeat || press()
    Keys.onReleased: event => event.key !== Qt.Key_Space || event.isAutoRepeat || release()
    // Without the focus, which the window takes along, the button never learns that the key is released.
    onActiveFocusChanged: activeFocus || pointer.active || cancel()
    Behavior on implicitWidth { NumberAnimation { duration: 120 } }

    Timer { id: holding; interval: 200; onTriggered: VoiceRecording.startVoiceRecording() }
    // Keeps the press even when the pointer leaves the button.
    PointHandler {
        id: pointer

        acceptedButtons: Qt.LeftButton
        onActiveChanged: active ? button.press() : button.release()
    }

    background: Rectangle {
        radius: 40
        color: button.isRecording ? Theme.tint(Theme.dangerColor, 0.12) : "#FF9800"
        border.width: button.isRecording ? 1 : 0
        border.color: Theme.tint(Theme.dangerColor, 0.4)
    }
    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            visible: !button.isRecording && !button.isBusy
            icon: "mic"
            size: 36
            color: "#FFFFFF"
        }
        BusyIndicator { anchors.centerIn: parent; visible: button.isBusy; color: "#FFFFFF" }
        Row {
            anchors.centerIn: parent
            visible: button.isRecording
            spacing: 10

            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: 12
                height: 12
                radius: 6
                color: Theme.dangerTextColor

                opacity: 0.3 + 0.7 * pulse.strength

                Pulse { id: pulse; anchors.fill: parent; rise: 500 }
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                text: VoiceRecording.elapsed
                look: Theme.titleMedium
                font.weight: Font.Bold
                color: Theme.dangerTextColor
            }
            AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "mic"; color: Theme.dangerTextColor }
        }
    }
}
