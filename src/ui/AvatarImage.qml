import QtQuick
import Tavu.Ui

// A user's avatar from the text that the service keeps of it: an address, or a number such as "a12".
NetworkAvatar {
    required property string source
    readonly property bool remote: Avatars.isAddress(source)
    readonly property int number: remote ? 0 : Avatars.number(source)

    url: remote ? source : ""
    asset: remote ? "" : Avatars.picture(number)
    accent: Avatars.color(number)
}
