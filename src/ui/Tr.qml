pragma Singleton
import QtQuick
import Tavu.Services

// Texts by key. A binding that calls t() follows the language.
QtObject {
    readonly property string locale: Translations.locale
    readonly property bool rightToLeft: Translations.rightToLeft
    readonly property var languages: Translations.languages

    function t(key: string, values: var): string {
        return locale === "" ? key : Translations.text(key, values ?? {})
    }

    // The time of day beside a message
    function time(msSinceEpoch: real): string {
        return locale === "" ? "" : Translations.messageTime(msSinceEpoch)
    }
}
