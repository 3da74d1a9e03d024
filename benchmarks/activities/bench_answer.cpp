// Prints what a long answer of the assistant costs that comes within twenty seconds, in many small pieces or in few; and the
// longest stall of somebody who scrolls meanwhile. Drawing itself is told apart: without a graphics card it takes most of the
// time. Then what the longest answer costs, while it comes and once it is there.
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
        answer += QString("## الفصل %1\n\nهذه **فقرة** من النص العربي فيها `code` و[رابط](https://tavu.example/%1) "
                          "وأرقام مثل 2024 وكلام "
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

double memory() // in MB
{
    QFile file("/proc/self/statm");
    return file.open(QFile::ReadOnly) ? file.readAll().split(' ').at(1).toDouble() * 4096 / 1e6 : 0;
}

void openLongest()
{
    AssistantStage stage;
    stage.show();
    QTest::qWait(500);
    const double before = memory();
    const QString answer = longAnswer().repeated(60'000 / longAnswer().size() + 1);
    double stall = 0;
    stage.chat().submitAssistantMessage("Go on");
    for (qsizetype at = 0; at < answer.size() && stage.chat().isSending(); at += 500) {
        QElapsedTimer timer;
        timer.start();
        stage.stream().write(say(answer.mid(at, 500)));
        stage.clock.advance(200ms);
        QCoreApplication::processEvents();
        stall = std::max(stall, double(timer.nsecsElapsed()) / 1e6);
    }
    QTest::qWait(1000);
    const double open = memory();
    QTest::qWait(5000);
    std::printf("the longest answer: stalls of up to %.0f ms, %.0f MB, and %+.1f MB in 5 s at rest\n", stall,
                open - before, memory() - open);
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
        std::printf("%lld letters in %4d pieces: %.0f ms\n", longAnswer().size(), pieces,
                    double(timer.nsecsElapsed()) / 1e6);
    }

    AssistantStage stage;
    stage.show();
    grow(stage, 1, [] {});
    QTest::qWait(500);
    QElapsedTimer timer;
    QList<double> own, whole;
    QObject::connect(&stage.view, &QQuickWindow::afterSynchronizing,
                     [&] { own << double(timer.nsecsElapsed()) / 1e6; });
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
    std::printf("longest stall of who scrolls: %.0f ms of our own work, %.0f ms with drawing\n", longest(own),
                longest(whole));
    openLongest();
    return 0;
}
