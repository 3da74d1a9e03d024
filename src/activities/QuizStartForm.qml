import QtQuick
import QtQuick.Layouts
import Tavu.Activities
import Tavu.Ui

// Chooses the questions' topic and difficulty. After the start the service asks them on its own.
ColumnLayout {
    id: form

    required property QuizHost host
    property string topic: host.topics[0].id
    property string difficulty: host.difficulties[1].id

    spacing: 12

    AppText { Layout.fillWidth: true; text: Tr.t("competition.question_type_section"); look: Theme.labelLarge }
    QuizChoice {
        Layout.fillWidth: true
        label: Tr.t("competition.topic_label")
        choices: form.host.topics
        chosen: form.topic
        onPicked: id => form.topic = id
    }
    QuizChoice {
        Layout.fillWidth: true
        label: Tr.t("competition.difficulty_label")
        choices: form.host.difficulties
        chosen: form.difficulty
        onPicked: id => form.difficulty = id
    }
    AppButton {
        Layout.fillWidth: true
        implicitHeight: 48
        color: "#43A047"
        icon.name: "play-arrow"
        busy: form.host.isBusy
        text: Tr.t("competition.start_auto")
        onClicked: form.host.startAutoCompetition(form.topic, form.difficulty)
    }
}
