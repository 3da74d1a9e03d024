pragma Singleton
import QtQuick
import Tavu.Services

// Texts by key. A binding that calls t() follows the language.
QtObject {
    readonly property string locale: Translations.locale
    readonly property bool rightToLeft: Translations.rightToLeft

    function t(key: string, values: var): string {
        return locale === "" ? key : Translations.text(key, values ?? {})
    }
}
