import QtQuick
import Tavu.Account
import Tavu.Browse
import Tavu.Ui

// The room that the user will enter after signing in.
PromptCard {
    id: row

    required property roomSummary room

    RoomThumbnail {
        room: row.room
        color: row.color
        lockSize: 22
    }
}
