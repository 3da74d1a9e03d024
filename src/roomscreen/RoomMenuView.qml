import QtQuick
import Tavu.RoomScreen
import Tavu.Ui

EntryMenu {
    id: menu

    required property bool isChatShown

    signal chatToggled

    onAboutToShow: {
        entries = RoomMenu.buildRoomMenuEntries(isChatShown)
        insertItem(entries.findIndex(entry => entry.id === "share_room"), card)
    }
    onChosen: id => {
        switch (id) {
        case "toggle_chat": return chatToggled()
        case "disconnect": return RoomExit.confirmLeaveRoom()
        default: return RoomMenu.onRoomMenuSelected(id)
        }
    }

    AccountNumberCard {
        id: card

        accountNumber: RoomMenu.localAccountNumber
        onEnter: {
            menu.close()
            RoomMenu.openAccountPortal()
        }
        onCopy: {
            menu.close()
            RoomMenu.copyAccountNumber()
        }
    }
}
