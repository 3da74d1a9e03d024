// Prints how long the program takes from its start to the first frame, and the memory that it holds once it
// has come to rest. Needs a screen: xvfb-run -a build/release/bin/bench_start
#include "runner/EngineLibrary.h"
#include "runner/EngineView.h"
#include "runner/Placement.h"

#include <QFile>
#include <QGuiApplication>
#include <QProcess>
#include <QQuickWindow>
#include <QTemporaryDir>
#include <QTimer>

#include <algorithm>
#include <chrono>
#include <cstdio>

using namespace std::chrono;

namespace {

constexpr int starts = 10;

milliseconds now()
{
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch());
}

// What only this process holds, with its share of what others hold as well.
long heldMegabytes()
{
    QFile file("/proc/self/smaps_rollup");
    if (!file.open(QFile::ReadOnly))
        return 0;
    for (const QByteArray &line : file.readAll().split('\n')) {
        if (line.startsWith("Pss:"))
            return line.simplified().split(' ').value(1).toLong() / 1024;
    }
    return 0;
}

// One start, as the host does it.
int start(milliseconds started)
{
    const auto folder = runner::dataFolder();
    const TavuHostTable *engine = runner::loadEngine(folder);
    static const auto view = engine ? runner::EngineView::create(*engine, {.dataFolder = folder,
                                                                           .arguments = {},
                                                                           .width = runner::windowWidth,
                                                                           .height = runner::windowHeight})
                                    : nullptr;
    if (!view)
        return 1;
    view->drawFirstFrame([started] {
        static_cast<QWindow *>(view->nativeWindow())->show();
        std::printf("%lld ", static_cast<long long>((now() - started).count()));
        QTimer::singleShot(5000, [] {
            std::printf("%ld\n", heldMegabytes());
            std::fflush(stdout);
            _exit(0);
        });
    });
    return QGuiApplication::exec();
}

} // namespace

int main(int count, char **arguments)
{
    if (count == 3 && QByteArray(arguments[1]) == "--child")
        return start(milliseconds(QByteArray(arguments[2]).toLongLong()));

    const QTemporaryDir home; // one for all: the first start of all is not what users feel
    for (const char *variable : {"XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_DATA_HOME", "XDG_RUNTIME_DIR"})
        qputenv(variable, home.path().toUtf8());
    QList<int> times, memory;
    for (int i = 0; i < starts; ++i) {
        QProcess process;
        process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        process.start(QString::fromLocal8Bit(arguments[0]), {"--child", QString::number(now().count())});
        process.waitForFinished(60'000);
        const QByteArrayList figures = process.readAllStandardOutput().simplified().split(' ');
        if (figures.size() != 2) {
            std::fputs("The program did not start\n", stderr);
            return 1;
        }
        times << figures[0].toInt();
        memory << figures[1].toInt();
    }
    std::sort(times.begin(), times.end());
    std::sort(memory.begin(), memory.end());
    std::printf("start to first frame: %d ms (best %d, worst %d of %d starts)\n", times[starts / 2], times.first(),
                times.last(), starts);
    std::printf("memory at rest: %d MB\n", memory[starts / 2]);
}
