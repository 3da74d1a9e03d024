import QtQuick
import QtQuick.Layouts
import Tavu.Activities
import Tavu.Ui

// The form for a new poll. Its result is {question, options, allowMultiple, durationSeconds}.
AppDialog {
    id: dialog

    property var draft: ({question: "", options: ["", ""], allowMultiple: false, durationSeconds: 45})
    property int durationSeconds: draft.durationSeconds
    property var options: draft.options

    function write(index: int, text: string) {
        options = options.map((option, each) => each === index ? text : option)
    }

    maximumWidth: 540
    title: Tr.t("poll.title_new")
    icon: "poll"
    iconColor: Theme.primaryColor
    hasCloseButton: true
    hasChanges: question.text.trim() !== "" || options.some(option => option.trim() !== "")

    AppText {
        Layout.fillWidth: true
        text: Tr.t("poll.question_label")
        look: Theme.labelLarge
    }
    MessageField {
        id: question

        Layout.fillWidth: true
        focus: true
        maximumLines: 2
        placeholder: Tr.t("poll.question_hint")
        text: dialog.draft.question

        TextLimit { field: question; longest: Polls.longestQuestion }
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("poll.options_label")
        look: Theme.labelLarge
    }
    Repeater {
        id: rows

        model: dialog.options.length

        RowLayout {
            id: row

            required property int index

            Layout.fillWidth: true
            spacing: 10

            Rectangle {
                implicitWidth: 32
                implicitHeight: 32
                radius: 8
                color: Polls.optionColor(row.index)

                AppText {
                    anchors.centerIn: parent
                    text: row.index + 1
                    font.weight: Font.Bold
                    color: Theme.textOn(parent.color)
                }
            }
            AppTextField {
                Layout.fillWidth: true
                longest: Polls.longestOption
                placeholderText: Tr.t("poll.option_hint", {n: row.index + 1})
                text: dialog.options[row.index] ?? ""
                onTextEdited: dialog.write(row.index, text)
            }
            IconButton {
                visible: rows.count > 2
                icon.name: "remove-circle-outline"
                color: Theme.dangerTextColor
                text: Tr.t("poll.remove_option")
                onClicked: dialog.options = dialog.options.filter((option, each) => each !== row.index)
            }
        }
    }
    AppButton {
        visible: rows.count < Polls.mostOptions
        kind: AppButton.Plain
        icon.name: "add"
        text: Tr.t("poll.add_option")
        onClicked: dialog.options = dialog.options.concat("")
    }
    AppSwitch {
        id: multiple

        Layout.fillWidth: true
        text: Tr.t("poll.multiple_choice")
        checked: dialog.draft.allowMultiple
    }
    AppText {
        Layout.fillWidth: true
        Layout.leftMargin: 8
        Layout.topMargin: -12
        text: Tr.t(multiple.checked ? "poll.multiple_choice_on" : "poll.multiple_choice_off")
        look: Theme.bodySmall
        color: Theme.secondaryTextColor
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("poll.duration")
        look: Theme.labelLarge
    }
    RowLayout {
        Layout.fillWidth: true
        spacing: 8

        Repeater {
            model: [30, 45, 60]

            SelectableChip {
                required property int modelData

                Layout.fillWidth: true
                Layout.preferredWidth: 1
                accent: Theme.primaryColor
                selected: dialog.durationSeconds === modelData
                text: Tr.t("poll.duration_" + modelData + "s")
                onClicked: dialog.durationSeconds = modelData
            }
        }
    }

    buttons: [
        AppButton {
            Layout.fillWidth: true
            enabled: Polls.isPollDraftValid(question.text, dialog.options)
            text: Tr.t("poll.start")
            onClicked: dialog.answered({question: question.text, options: dialog.options, allowMultiple: multiple.checked,
                                        durationSeconds: dialog.durationSeconds})
        }
    ]
}
