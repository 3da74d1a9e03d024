import QtQuick
import QtQuick.Templates as T
import Tavu.App
import Tavu.Ui

// The first screen of a first run. Agreed: it stays laid out left to right whichever language is chosen on it.
Page {
    color: Theme.isDarkTheme ? "#10161C" : "#F4F7FB"
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    Item {
        id: content

        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width - 32, 520)
        height: parent.height
        opacity: 0

        NumberAnimation {
            running: LaunchGate.open
            target: content
            property: "opacity"
            to: 1
            duration: 700
            easing.type: Easing.OutCubic
        }

        GradientBox {
            id: header

            anchors.top: parent.top
            anchors.topMargin: 24
            width: parent.width
            height: titles.height + 40
            radius: 24
            colors: Theme.isDarkTheme ? ["#16324D", "#15403B"] : ["#DCEBFC", "#D5F0EC"]

            Column {
                id: titles

                anchors.centerIn: parent
                width: parent.width - 48
                spacing: 6

                Logo {
                    anchors.horizontalCenter: parent.horizontalCenter
                    height: 40
                }
                AppText {
                    width: parent.width
                    text: Tr.t("lang.title")
                    look: Theme.headlineSmall
                    font.weight: Font.Bold
                    horizontalAlignment: Text.AlignHCenter
                }
                AppText {
                    width: parent.width
                    text: "\u200E" + Tr.languages.map(language => language.name).join("    ·    ")
                    color: Theme.secondaryTextColor
                    horizontalAlignment: Text.AlignHCenter
                }
            }
        }

        Flickable {
            id: area

            anchors.top: header.bottom
            anchors.bottom: proceed.top
            anchors.topMargin: 16
            anchors.bottomMargin: 12
            width: parent.width
            contentHeight: choices.height
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            onContentHeightChanged: {
                if (FirstRun.selectedLanguage) // scrolls to the terms, which are shown now
                    contentY = Math.max(0, contentHeight - height)
            }
            T.ScrollBar.vertical: AppScrollBar {
                parent: content
                x: content.width
                y: area.y
                height: area.height
            }

            Column {
                id: choices

                function choose(index: int) {
                    const option = languages.itemAt(index) as LanguageOption
                    if (!option)
                        return
                    option.forceActiveFocus(Qt.TabFocusReason)
                    FirstRun.selectLanguage(option.code)
                }

                width: area.width
                spacing: 10

                Repeater {
                    id: languages

                    model: Tr.languages

                    LanguageOption {
                        required property int index
                        required property var modelData

                        code: modelData.code
                        name: modelData.name
                        smallName: modelData.otherName
                        country: modelData.country
                        Keys.onUpPressed: choices.choose(index - 1)
                        Keys.onDownPressed: choices.choose(index + 1)
                    }
                }

                Item {
                    width: parent.width
                    height: FirstRun.selectedLanguage ? terms.implicitHeight : 8
                    clip: height < terms.implicitHeight // but not the ring around what has the keyboard
                    Behavior on height { NumberAnimation { duration: 280; easing.type: Easing.OutCubic } }

                    Flow {
                        id: terms

                        width: parent.width
                        spacing: 8
                        opacity: FirstRun.selectedLanguage ? 1 : 0
                        visible: FirstRun.selectedLanguage !== "" // immediately, for the next Tab
                        Behavior on opacity { NumberAnimation { duration: 280 } }

                        AppCheckBox {
                            width: Math.min(implicitWidth, terms.width)
                            text: Tr.t("terms.checkbox_label")
                            checked: FirstRun.termsAccepted
                            onToggled: FirstRun.termsAccepted = checked
                        }
                        AppButton {
                            height: 40
                            kind: AppButton.Plain
                            text: Tr.t("terms.read_link")
                            onClicked: Conditions.openTermsPage(FirstRun.selectedLanguage)
                        }
                    }
                }
            }
        }

        AppButton {
            id: proceed

            anchors.bottom: parent.bottom
            anchors.bottomMargin: 24
            width: parent.width
            height: 54
            radius: 16
            text: Tr.t("lang.continue")
            enabled: FirstRun.canContinue
            onClicked: FirstRun.continueFromLanguageScreen()
        }
    }
}
