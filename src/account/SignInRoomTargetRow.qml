import QtQuick
import Tavu.Account
import Tavu.Browse
import Tavu.Ui

// The room that waits behind the sign-in.
PromptCard {
    id: row

    required property roomSummary room

    RoomThumbnail {
        room: row.room
        color: row.color
        lockSize: 22
    }
}
