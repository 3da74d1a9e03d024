import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// One row of the chat. Each kind of row has its own view; other features register theirs through Openers.
Loader {
    id: row

    required property chatMessage message
    required property participantView sender
    property roomTheme look
    readonly property bool isPlaying: (item as MemberMessage)?.isPlaying ?? false
    // Reading `changes` makes this follow features that register their rows later.
    readonly property string broughtView: Openers.changes >= 0 ? Openers.rowView(message.systemMessageType) : ""

    sourceComponent: {
        switch (message.systemMessageType) {
        case "": return memberMessage
        case "public_message": return announcement
        default: return broughtView === "" ? systemMessage : brought
        }
    }

    Component { id: memberMessage; MemberMessage { message: row.message; sender: row.sender; look: row.look } }
    Component { id: announcement; AnnouncementRow { message: row.message; look: row.look } }
    Component { id: systemMessage; SystemMessageRow { message: row.message; look: row.look } }
    Component {
        id: brought

        Loader {
            id: place

            Component.onCompleted: setSource(row.broughtView, {message: row.message})

            Binding { target: place.item; property: "message"; value: row.message }
        }
    }
}
