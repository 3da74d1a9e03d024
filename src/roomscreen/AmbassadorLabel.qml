import QtQuick
import Tavu.Ui

// Marks somebody who may sell the service's points.
Rectangle {
    implicitWidth: label.width + 12
    implicitHeight: 16
    radius: 8
    color: "#8A6A2F"

    // The service's own name for them, so it isn't among the translations.
    AppText {
        id: label

        anchors.centerIn: parent
        text: Tr.locale === "ar" ? "سفير" : "Safeer"
        font.pixelSize: 10
        font.weight: Font.ExtraBold
        lineHeight: 11
        color: "#FFF4D2"
    }
}
