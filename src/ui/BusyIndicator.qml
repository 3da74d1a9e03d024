import QtQuick
import Tavu.Ui

// A turning arc, or a filling one where `progress` (0 to 1) is known.
Arc {
    id: view

    property real progress: -1

    implicitWidth: 36
    implicitHeight: 36
    color: Theme.primaryColor
    stroke: Math.max(2, width / 12)
    share: progress < 0 ? 0.75 : Math.max(0.02, Math.min(1, progress))
    Accessible.role: Accessible.ProgressBar
    Accessible.name: Tr.t("common.loading")

    rotation: progress < 0 ? 0.4 * pulse.time % 360 : 0

    Pulse { id: pulse; anchors.fill: parent; tires: true; visible: view.progress < 0 }
}
