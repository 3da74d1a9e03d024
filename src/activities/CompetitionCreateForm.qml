import QtQuick
import QtQuick.Layouts
import Tavu.Activities
import Tavu.Ui

// A new quiz: in which language, how many questions, how long for each.
ColumnLayout {
    id: form

    required property QuizHost host
    property string language: Tr.locale
    property int questions: 5
    property int seconds: 30

    spacing: 10

    component Choices: ColumnLayout {
        id: choices

        required property string label
        required property var values
        required property var chosen
        property color accent: "#FFA000"
        property var name: value => value

        signal picked(value: var)

        Layout.fillWidth: true
        spacing: 8

        AppText { Layout.fillWidth: true; text: choices.label; look: Theme.labelLarge }
        RowLayout {
            Layout.fillWidth: true
            spacing: 8

            Repeater {
                model: choices.values

                SelectableChip {
                    required property var modelData

                    Layout.fillWidth: true
                    Layout.preferredWidth: 1
                    accent: choices.accent
                    selected: choices.chosen === modelData
                    text: choices.name(modelData)
                    onClicked: choices.picked(modelData)
                }
            }
        }
    }

    Choices {
        label: Tr.t("competition.question_language_label")
        values: ["ar", "en", "fr"]
        chosen: form.language
        name: value => Tr.t("competition.question_language_" + value)
        onPicked: value => form.language = value
    }
    Choices {
        label: Tr.t("competition.question_count_label")
        values: [3, 5, 10, 15]
        chosen: form.questions
        accent: Theme.successColor
        onPicked: value => form.questions = value
    }
    Choices {
        label: Tr.t("competition.answer_time_label")
        values: [30, 45, 60]
        chosen: form.seconds
        name: value => Tr.t("competition.seconds_short", {n: value})
        onPicked: value => form.seconds = value
    }
    AppButton {
        Layout.fillWidth: true
        Layout.topMargin: 8
        implicitHeight: 52
        color: "#FFC107"
        busy: form.host.isBusy
        text: Tr.t("competition.create_button")
        onClicked: form.host.createCompetition(form.language, form.questions, form.seconds)
    }
}
