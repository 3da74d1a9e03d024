import QtQuick
import Tavu.RoomScreen
import Tavu.Ui

EntryMenu {
    id: menu

    onAboutToShow: {
        entries = RoomMenu.buildRoomMenuEntries(MainArea.content !== MainArea.People)
        insertItem(entries.findIndex(entry => entry.id === "share_room"), card)
    }
    onChosen: id => {
        switch (id) {
        case "toggle_chat": return MainArea.toggleChat()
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
