pragma Singleton
import QtQuick
import Tavu.Ui

// The doors between features, for views that show one. A binding that calls isOpen() follows it.
QtObject {
    function isOpen(door: string, values: var): bool {
        return Openers.changes >= 0 && Openers.offers(door, values ?? {})
    }
}
