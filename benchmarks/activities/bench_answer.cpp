// Prints what a long answer of the assistant costs that comes within twenty seconds, in many small pieces or in few; and the
// longest stall of somebody who scrolls meanwhile. Drawing itself is told apart: without a graphics card it takes most of the
// time.
#include "AssistantStage.h"

#include <QElapsedTimer>
#include <QTest>

#include <cstdio>

using namespace std::chrono_literals;

namespace {

QString longAnswer()
{
    QString answer;
    for (int i = 1; i <= 40; ++i) {
        answer += QString("## الفصل %1\n\nهذه **فقرة** من النص العربي فيها `code` و[رابط](https://tavu.example/%1) وأرقام مثل 2024 وكلام "
                          "يكفي لأكثر من سطر واحد في هذه النافذة.\n\n- أولاً\n- ثانياً\n\n")
                      .arg(i);
    }
    return answer;
}

// `show` is called ten times a second.
void grow(AssistantStage &stage, int pieces, const std::function<void()> &show)
{
    const QString answer = longAnswer();
    stage.chat().submitAssistantMessage("Go on");
    for (int i = 0; i < pieces; ++i) {
        const qsizetype from = answer.size() * i / pieces, to = answer.size() * (i + 1) / pieces;
        stage.stream().write(say(answer.mid(from, to - from)));
        stage.clock.advance(20'000ms / pieces);
        if (i * 200 / pieces != (i + 1) * 200 / pieces)
            show();
    }
    stage.stream().write("data: [DONE]\n");
}

double longest(const QList<double> &times)
{
    return *std::max_element(times.begin(), times.end());
}

} // namespace

int main(int argc, char **argv)
{
    qputenv("QSG_RENDER_LOOP", "basic"); // all of a frame's work on this thread
    const QGuiApplication application(argc, argv);
    assets::setFolder(places::assets());
    for (const int pieces : {200, 2000, 200, 2000}) {
        AssistantStage stage;
        stage.show();
        QTest::qWait(500);
        QElapsedTimer timer;
        timer.start();
        grow(stage, pieces, [&] { stage.view.grabWindow(); });
        std::printf("%lld letters in %4d pieces: %.0f ms\n", longAnswer().size(), pieces, double(timer.nsecsElapsed()) / 1e6);
    }

    AssistantStage stage;
    stage.show();
    grow(stage, 1, [] {});
    QTest::qWait(500);
    QElapsedTimer timer;
    QList<double> own, whole;
    QObject::connect(&stage.view, &QQuickWindow::afterSynchronizing, [&] { own << double(timer.nsecsElapsed()) / 1e6; });
    bool isDrawn = false;
    QObject::connect(&stage.view, &QQuickWindow::frameSwapped, [&] { isDrawn = true; });
    grow(stage, 2000, [&] {
        isDrawn = false;
        timer.start();
        stage.list()->setProperty("contentY", stage.list()->property("contentY").toDouble() - 12);
        while (!isDrawn)
            QCoreApplication::processEvents(QEventLoop::AllEvents, 5);
        whole << double(timer.nsecsElapsed()) / 1e6;
    });
    std::printf("longest stall of who scrolls: %.0f ms of our own work, %.0f ms with drawing\n", longest(own), longest(whole));
    return 0;
}
