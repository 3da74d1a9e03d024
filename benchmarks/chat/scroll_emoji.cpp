// Opens the emoji panel and scrolls through all categories. Prints how long it takes to open, how long its frames take,
// and how much memory it needs. The time for drawing is printed on its own, as it is most of the time on a machine
// without a graphics card.
#include "base/Assets.h"
#include "chat/ChatStage.h"
#include "support/Places.h"
#include "ui/Fonts.h"

#include <QElapsedTimer>
#include <QTest>

#include <cstdio>

namespace {

double megabytes()
{
    QFile file("/proc/self/statm");
    return file.open(QFile::ReadOnly) ? file.readAll().split(' ').value(1).toDouble() * 4 / 1024 : 0;
}

double middle(QList<double> times)
{
    std::sort(times.begin(), times.end());
    return times.value(times.size() / 2);
}

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QSG_RENDER_LOOP", "basic"); // all of a frame's work on this thread
    QGuiApplication program(argc, argv);
    assets::setFolder(places::assets());
    fonts::loadAppFont();
    ChatStage stage;
    stage.show();
    QTest::qWait(1000);

    QElapsedTimer timer;
    QList<double> own, whole;
    bool isDrawn = false;
    QObject::connect(&stage.view, &QQuickWindow::afterSynchronizing, [&] { own << timer.nsecsElapsed() / 1e6; });
    QObject::connect(&stage.view, &QQuickWindow::frameSwapped, [&] { isDrawn = true; });
    const auto draw = [&] {
        while (!isDrawn)
            QCoreApplication::processEvents(QEventLoop::AllEvents, 5);
        whole << timer.nsecsElapsed() / 1e6;
        isDrawn = false;
    };
    const auto find = [&](const QString &type) {
        return findItem(stage.view.contentItem(), [&](QQuickItem *item) {
            return QString(item->metaObject()->className()).startsWith(type) || item->property("text") == type;
        });
    };

    const double before = megabytes();
    for (const bool isFirst : {true, false}) {
        isDrawn = false;
        timer.start();
        QMetaObject::invokeMethod(find(stage.world.texts.text("chat.input.emoji")), "clicked");
        draw();
        std::printf("opened the %s time: %.0f ms, of which %.0f are our own work\n", isFirst ? "first" : "second",
                    whole.last(), own.last());
        if (isFirst)
            QMetaObject::invokeMethod(find(stage.world.texts.text("chat.input.keyboard")), "clicked");
        QTest::qWait(500);
    }

    own.clear();
    whole.clear();
    auto *grid = find("QQuickGridView");
    for (int category = EmojiList::Smileys; category < EmojiList::icons().size(); ++category) {
        stage.emoji.setCategory(category);
        const double end = grid->property("contentHeight").toDouble() - grid->height();
        for (double place = 0; place < end; place += 12) {
            timer.start();
            grid->setProperty("contentY", place);
            draw();
        }
    }
    std::printf("a frame while scrolling: %.1f ms, of which %.1f are our own work; the longest %.0f\n", middle(whole),
                middle(own), *std::ranges::max_element(own));
    QTest::qWait(3000); // until the memory that only the drawing needed is freed
    std::printf("memory: %.0f MB more than before\n", megabytes() - before);
}
