import QtQuick
import Tavu.Activities
import Tavu.Ui

// Opens the dialog with which a host controls the running quiz. It has the first place, and the players' button, which
// comes and goes with each question, the second.
FloatingItem {
    id: floating

    required property QuizHost host

    start: Qt.point(16, 16)
    width: 48
    height: 48

    IconButton {
        anchors.fill: parent
        radius: 24
        icon.name: "settings"
        color: Theme.textOn("#FFA000")
        text: Tr.t("competition.fab_admin_manage")
        background: GradientBox {
            radius: 24
            direction: GradientBox.Horizontal
            colors: ["#FFA000", "#F57C00"]
            borderWidth: floating.isDragged ? 2 : 0
            borderColor: "#FFFFFF"

            SoftShadow { anchors.fill: parent; radius: 24; blur: floating.isDragged ? 24 : 16; drop: 4; color: "#66FF9800" }
        }
        onClicked: floating.host.openCompetitionManager()
    }
}
