import QtQuick
import Tavu.Ui

// One rule that is on or off.
IconCard {
    id: card

    required property string title
    required property string hint
    required property bool isOn

    signal toggledTo(bool on)

    TapHandler { onTapped: if (tapCount === 1) card.toggledTo(!card.isOn) }
    AppText { width: parent.width; text: card.title; look: Theme.titleSmall }
    AppText { width: parent.width; text: card.hint; look: Theme.bodySmall; color: Theme.secondaryTextColor }

    end: AppSwitch {
        width: 60
        checked: card.isOn
        accent: card.accent
        Accessible.name: card.title
        onToggled: {
            card.toggledTo(checked)
            // The rule may stay as it was, and `isOn` then tells of no change.
            checked = Qt.binding(() => card.isOn)
        }
    }
}
