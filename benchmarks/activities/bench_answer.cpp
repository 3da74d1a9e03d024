// Prints how much work a long answer of the assistant makes when it arrives within twenty seconds, in many small pieces
// or in a few, and for how long the window stands still at most while the user scrolls. The time for drawing is printed
// on its own, as it is most of the time on a machine without a graphics card. At last it does the same with the longest
// answer that the program shows.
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

// Lets a long answer arrive within twenty seconds. `show` is called ten times a second.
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

// Lets an answer of this shape grow until the program cuts it off.
void openLongest(const char *shape, const QString &part)
{
    AssistantStage stage;
    stage.show();
    QTest::qWait(500);
    const double before = memory();
    const QString answer = part.repeated(60'000 / part.size() + 1);
    double stall = 0, sum = 0;
    stage.chat().submitAssistantMessage("Go on");
    for (qsizetype at = 0; at < answer.size() && stage.chat().isSending(); at += 500) {
        QElapsedTimer timer;
        timer.start();
        stage.stream().write(say(answer.mid(at, 500)));
        stage.clock.advance(200ms);
        QCoreApplication::processEvents();
        const double ms = double(timer.nsecsElapsed()) / 1e6;
        stall = std::max(stall, ms);
        sum += ms;
    }
    QTest::qWait(1000);
    const double open = memory();
    QTest::qWait(5000);
    std::printf(
        "the longest answer of %s: stalls of up to %.0f ms, %.1f s in all, %.0f MB, and %+.1f MB in 5 s at rest\n",
        shape, stall, sum / 1000, open - before, memory() - open);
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
    openLongest("chapters", longAnswer());
    openLongest("one paragraph", "كلمة word ");
    openLongest("short lines", "a\n\n");
    openLongest("hard breaks", "a  \n");
    openLongest("items", "- a\n");
    openLongest("numbered items", "1. a\n");
    openLongest("cells", "| a | b | c |\n|---|---|---|\n" + QString("| one | two | three |\n").repeated(5000));
    openLongest("narrow cells",
                "|a|b|c|d|e|f|g|h|\n|-|-|-|-|-|-|-|-|\n" + QString("|1|2|3|4|5|6|7|8|\n").repeated(5000));
    openLongest("quotes in quotes", QString(">").repeated(200) + "a\n");
    openLongest("lists in lists", "- - - - - - - - - - - - - - - - - - - - a\n");
    openLongest("bold words", "**a** ");
    openLongest("markers", "*a_b` ");
    openLongest("one code block", "```\na\n```\n");
    openLongest("a word", "a");
    return 0;
}
