import QtQuick
import Tavu.Ui

Item {
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Text {
        anchors.centerIn: parent
        text: Tr.t("common.app_name")
        font.pixelSize: 40
    }
}
