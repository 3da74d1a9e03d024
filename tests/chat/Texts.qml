import QtQuick
import Tavu.Chat

Rectangle {
    width: 460; height: 900; color: "#ECEFF1"
    Column {
        x: 10; y: 10; spacing: 8
        Repeater {
            model: ["مرحبا كيف الحال؟ 😀", "Hello there, how are you? 😀", "@Ali Hassan come here", "أهلا @Sara كيف حالك",
                "مرحبا @محمد علي أين أنت", "see https://a.example/long/path/to/a/page?x=1. Nice!", "شاهد https://a.example/x الآن",
                "👍", "👨‍👩‍👧", "سطر\nسطر ثان\nسطر ثالث\nسطر رابع\nسطر خامس",
                "This is a very long text that goes on and on over many lines until it has to be cut because nobody reads that much. It has to be cut somewhere in the fourth line, and end with an ellipsis, and so on and so forth."]
            Rectangle {
                required property string modelData
                width: text.width + 16; height: text.height + 12; radius: 10; color: "white"
                MessageText {
                    id: text
                    x: 8; y: 6
                    text: parent.modelData; maximumWidth: 320; maximumLines: 4
                    font.pixelSize: 18; font.family: "Tajawal"; color: "black"; linkColor: "#1976D2"
                    ownName: "Sara"; knownNames: ["Ali Hassan", "محمد علي"]
                }
            }
        }
    }
}
