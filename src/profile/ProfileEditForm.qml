import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// The fields in which the user describes himself, on one page that scrolls.
Flickable {
    id: page

    required property ProfileEditor editor
    readonly property ProfileForm form: editor.form

    contentHeight: column.height
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {}

    FocusInSight { within: page }

    component Section: ProfileCard {
        id: section

        property var fields: []

        width: column.width - 40
        accent: page.editor.accent

        Repeater {
            model: section.fields

            ProfileTextField {
                required property var modelData

                width: section.width - 32
                form: page.form
                field: modelData
                accent: page.editor.accent
            }
        }
    }

    Column {
        id: column

        x: 20
        width: page.width
        topPadding: 16
        bottomPadding: 24
        spacing: 16

        Section {
            ProfilePicture { anchors.horizontalCenter: parent.horizontalCenter; editor: page.editor }
            AppText {
                width: parent.width
                text: page.editor.displayName || Tr.t("profile.name.placeholder")
                look: Theme.titleLarge
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 3
            }
            AppText {
                width: parent.width
                text: Tr.t(page.editor.isUploadingPicture ? "profile.save.saving" : "profile.image.tap_to_change")
                look: Theme.bodySmall
                horizontalAlignment: Text.AlignHCenter
            }
        }
        Section {
            visible: page.editor.isPremium
            title: Tr.t("profile.name_bg.title")

            NameBackgroundSelector { width: parent.width; editor: page.editor }
        }
        Section {
            title: Tr.t("profile.section.basic_info")
            fields: page.form.aboutFields
        }
        Section {
            title: Tr.t("profile.section.social")
            fields: page.form.socialFields
        }
        Section {
            title: Tr.t("profile.section.subscription")

            Repeater {
                model: page.form.accountFacts

                Rectangle {
                    id: fact

                    required property var modelData
                    readonly property color accent: modelData.color.valid ? modelData.color : page.editor.accent

                    width: parent.width
                    height: Math.max(label.height, value.height) + 20
                    radius: 10
                    color: Theme.tint(accent, 0.1)

                    AppText {
                        id: label

                        anchors.left: parent.left
                        anchors.leftMargin: 12
                        anchors.verticalCenter: parent.verticalCenter
                        width: (parent.width - 32) * 0.4
                        text: fact.modelData.label
                        color: Theme.secondaryTextColor
                    }
                    AppText {
                        id: value

                        anchors.right: parent.right
                        anchors.rightMargin: 12
                        anchors.verticalCenter: parent.verticalCenter
                        width: (parent.width - 32) * 0.6
                        text: fact.modelData.value
                        font.weight: Font.Bold
                        color: Theme.isDarkTheme ? Theme.distinct(fact.accent) : Theme.blend(fact.accent, "#000000", 0.35)
                        horizontalAlignment: Text.AlignRight
                    }
                }
            }
        }
        AppButton {
            width: column.width - 40
            color: page.editor.accent
            busy: page.editor.isSaving
            icon.name: "save"
            text: Tr.t(busy ? "profile.save.saving" : "profile.save.save_all")
            onClicked: page.editor.saveProfile()
        }
    }
}
