import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Picture and name, the same way round in every language.
Item {
    id: view

    required property giftParty party

    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true
    height: Math.max(avatar.height, name.height)

    FramedAvatar {
        id: avatar

        anchors.verticalCenter: parent.verticalCenter
        x: (view.width - width - 8 - name.width) / 2
        source: view.party.avatarUrl
        name: view.party.name
        accountType: view.party.accountType
        size: 38
    }
    AppText {
        id: name

        anchors.verticalCenter: parent.verticalCenter
        x: avatar.x + avatar.width + 8
        width: Math.min(implicitWidth, view.width - avatar.width - 8)
        text: view.party.name
        color: "#FFFFFF"
        font.pixelSize: 14
        font.weight: Font.Bold
        maximumLineCount: 2
    }
}
