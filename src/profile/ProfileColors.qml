pragma Singleton
import QtQuick
import Tavu.Room
import Tavu.Ui

// The two main colours of the room that the user is in; outside of rooms those of the theme.
QtObject {
    readonly property bool areRooms: RoomController.roomNumber > 0
    readonly property roomTheme room: RoomController.chatTemplate.effectiveRoomTheme
    readonly property color accent: areRooms ? room.primaryColor : Theme.primaryColor
    readonly property color secondary: areRooms ? room.privateChatBarColor : Theme.blend(Theme.primaryColor, "#000000", 0.18)
    readonly property color ink: Theme.distinct(accent) // for text in that colour

    // A colour for each commenter, so that one can tell them apart.
    function ofPerson(number: int): color {
        switch (number) {
        case 1: return secondary
        case 2: return Theme.blend(accent, secondary, 0.5)
        case 3: return Theme.blend(accent, "#FFFFFF", 0.3)
        case 4: return Theme.blend(secondary, "#FFFFFF", 0.2)
        case 5: return Theme.blend(accent, "#000000", 0.2)
        default: return accent
        }
    }
}
