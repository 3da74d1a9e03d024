pragma Singleton
import QtQuick
import Tavu.Ui

// Texts by key. A binding that calls t() follows the language.
QtObject {
    readonly property string locale: Translations.locale
    readonly property bool rightToLeft: Translations.rightToLeft

    function t(key: string, values: var): string {
        return locale === "" ? key : Translations.text(key, values ?? {})
    }

    // "3:05 PM"
    function clockTime(msSinceEpoch: real): string {
        const time = new Date(msSinceEpoch)
        const minutes = time.getMinutes().toString().padStart(2, "0")
        return (time.getHours() % 12 || 12) + ":" + minutes + " " + t(time.getHours() < 12 ? "msg.time.am" : "msg.time.pm")
    }
}
