import QtQuick
import Tavu.App
import Tavu.Ui

// The terms with the question whether the user accepts them.
Page {
    AppBar {
        id: bar

        width: parent.width
        title: Tr.t("terms.title")
    }
    TermsBody {
        anchors.fill: parent
        anchors.topMargin: bar.height
        anchors.bottomMargin: panel.height
    }
    Rectangle {
        id: panel

        anchors.bottom: parent.bottom
        width: parent.width
        height: answer.height + 32
        color: Theme.themeSchemeColor

        Rectangle {
            width: parent.width
            height: 1
            color: Theme.themedBorderColor
        }
        Column {
            id: answer

            anchors.centerIn: parent
            width: Math.min(parent.width - 32, 520)
            spacing: 12

            AppCheckBox {
                id: agreed

                width: parent.width
                text: Tr.t("terms.checkbox_label")
            }
            AppButton {
                width: parent.width
                text: Tr.t("terms.accept_button")
                enabled: agreed.checked
                onClicked: FirstRun.acceptTerms()
            }
        }
    }
}
