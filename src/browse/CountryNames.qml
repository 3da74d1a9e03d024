pragma Singleton
import QtQuick
import Tavu.Browse
import Tavu.Ui

QtObject {
    // The country's name in the interface's language, or its code when it has none. All countries have an empty code in
    // the picker, and `allCountries` once they are chosen.
    function of(code: string): string {
        if (code === "" || code === RoomListTabs.allCountries)
            return Tr.t("rooms.country_picker.clear")
        const key = "rooms.country." + code
        const name = Tr.t(key)
        return name === key ? code : name
    }
}
