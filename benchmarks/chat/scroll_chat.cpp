// scroll_chat [--notes]
//
// Scrolls through 10,000 messages, or as many voice notes, first slowly and then as fast as a flick. Prints for how
// long the window stood still at most. The time for drawing is printed on its own, as it is most of the time on a
// machine without a graphics card.
#include "chat/ChatStage.h"
#include "support/Places.h"

#include <QElapsedTimer>
#include <QTest>

#include <cstdio>

namespace {

const QStringList sentences = {"السلام عليكم ورحمة الله 😀",
                               "Hello everybody!",
                               "هل رأيتم المباراة أمس؟ كانت رائعة من البداية إلى النهاية",
                               "see https://news.example/a/long/address",
                               "@Layla تعالي إلى هنا",
                               "👍",
                               "A longer text that tells of the sea, the mountains and the old town, and "
                               "takes more than one line to do so."};

void print(const QString &what, QList<double> times)
{
    std::sort(times.begin(), times.end());
    std::printf("%-32s %7.1f %9.1f %8.1f\n", qPrintable(what), times[times.size() / 2], times[times.size() * 99 / 100],
                times.last());
}

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QSG_RENDER_LOOP", "basic"); // all of a frame's work on this thread
    QGuiApplication program(argc, argv);
    assets::setFolder(places::assets());
    const bool areNotes = argc > 1 && qstrcmp(argv[1], "--notes") == 0;
    const QVariant note = areNotes ? QVariant::fromValue(VoiceNote{someSound, 7000}) : QVariant();
    ChatStage stage;
    for (int i = 0; i < 10'000; ++i) {
        stage.world.room.chatLog()->append({.id = i + 1,
                                            .senderLabel = "Ali",
                                            .text = sentences[i % sentences.size()],
                                            .senderIdentity = i % 3 ? ali : alina,
                                            .senderRole = i % 6,
                                            .data = note});
    }
    stage.show();
    QTest::qWait(1000);

    QElapsedTimer timer;
    QList<double> own, whole;
    bool isDrawn = false;
    QObject::connect(&stage.view, &QQuickWindow::afterSynchronizing, [&] { own << timer.nsecsElapsed() / 1e6; });
    QObject::connect(&stage.view, &QQuickWindow::frameSwapped, [&] { isDrawn = true; });
    std::printf("ms a frame                        middle  1 in 100  longest\n");
    for (const int speed : {12, 60, 400}) {
        own.clear();
        whole.clear();
        for (int frame = 0; frame < 300; ++frame) {
            isDrawn = false;
            timer.start();
            stage.list()->setProperty("contentY", stage.list()->property("contentY").toDouble() - speed);
            while (!isDrawn)
                QCoreApplication::processEvents(QEventLoop::AllEvents, 5);
            whole << timer.nsecsElapsed() / 1e6;
        }
        print(QString("%1 pixels, our own work").arg(speed), own);
        print(QString("%1 pixels, with drawing").arg(speed), whole);
    }
}
