pragma Singleton
import QtQuick
import Tavu.Browse
import Tavu.Ui

QtObject {
    // In the interface's language; the code itself for a country that has no name here.
    function of(code: string): string {
        if (code === "" || code === RoomListTabs.allCountries)
            return Tr.t("rooms.country_picker.clear")
        const key = "rooms.country." + code
        const name = Tr.t(key)
        return name === key ? code : name
    }
}
