// Prints how much of the processor rows with a moving picture take: one row, and twenty with the same picture.
#include "support/Platform.h"
#include "ui/Pictures.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

#include <cstdio>
#include <ctime>

namespace {

// Two seconds of forty boxes that turn.
QByteArray lottie()
{
    // A fixed value of 0, 0. It serves as anchor and as the position of the rectangle, so each box
    // turns around its own middle.
    const QByteArray zero = R"({"a":0,"k":[0,0]})";
    QByteArray layers;
    for (int i = 0; i < 40; ++i) {
        // The boxes shrink from 400 down to 49, so that the later ones don't have the same outline
        // as the first.
        const QByteArray size = QByteArray::number(400 - 9 * i);
        layers += R"({"ty":4,"ip":0,"op":60,"st":0,"ks":{"o":{"a":0,"k":50},"p":{"a":0,"k":[200,200]},"a":)" + zero +
                  R"(,"s":{"a":0,"k":[70,70]},"r":{"a":1,"k":[{"t":0,"s":[)" + QByteArray::number(4 * i) +
                  R"(],"i":{"x":[1],"y":[1]},"o":{"x":[0],"y":[0]}},{"t":60,"s":[360]}]}},"shapes":[{"ty":"rc","p":)" +
                  zero + R"(,"s":{"a":0,"k":[)" + size + ',' + size +
                  R"(]},"r":{"a":0,"k":20}},{"ty":"fl","c":{"a":0,"k":[1,)" + QByteArray::number(i / 40.0) +
                  R"(,0.3,1]},"o":{"a":0,"k":100}}]},)";
    }
    // Takes away the comma after the last layer, which would make the JSON invalid.
    layers.chop(1);
    return R"({"v":"5.5.7","fr":30,"ip":0,"op":60,"w":400,"h":400,"assets":[],"layers":[)" + layers + "]}";
}

// How much of a core the program needs while the pictures move, in percent.
double measure(int rows)
{
    QQuickView view;
    view.engine()->addImportPath(":/qt/qml");
    QQmlComponent component(view.engine());
    component.setData(
        "import QtQuick\nimport Tavu.Ui\n"
        "Rectangle { property int rows; Grid { columns: 5; Repeater { model: parent.parent.rows;"
        "    Picture { width: 96; height: 96; address: 'https://x.test/a.json'; moves: true; cover: false } } } }",
        {});
    // The number is given at creation, so the Repeater has it from the beginning. A mistake in the
    // QML text gives null here, and the program ends with the reason.
    QObject *root = component.createWithInitialProperties({{"rows", rows}});
    if (!root)
        qFatal("%s", qPrintable(component.errorString()));
    view.setContent({}, nullptr, root);
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.resize(600, 800);
    view.show();
    QTest::qWait(4000); // until its frames are there
    int frames = 0;
    // With `&view` as context the counter is raised in the view's thread, even if the frames are
    // swapped in another one.
    QObject::connect(&view, &QQuickWindow::frameSwapped, &view, [&frames] { ++frames; });
    // Counts the processor time of the whole process and not the time that passes. 1.5 seconds of
    // it within the 6 seconds give 25 %, and several busy threads together can exceed 100 %.
    const std::clock_t before = std::clock();
    constexpr int milliseconds = 6000;
    QTest::qWait(milliseconds);
    const double share = 100.0 * double(std::clock() - before) / CLOCKS_PER_SEC / (milliseconds / 1000.0);
    std::printf("%2d rows: %5.1f %% of a core, %4.1f pictures of the window a second\n", rows, share,
                frames * 1000.0 / milliseconds);
    return share;
}

} // namespace

int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    SystemClock clock;
    ScriptedHttp http;
    // Every address gets the same animation, without a network.
    http.answer = [](const HttpRequest &) { return HttpReply{.status = 200, .body = lottie()}; };
    QTemporaryDir folder;
    Pictures pictures(http, clock, folder.path());
    const double one = measure(1);
    const double twenty = measure(20);
    // About 1 means that twenty rows cost no more than one, about 20 that each row costs its full
    // share.
    std::printf("ratio: %.2f\n", twenty / one);
}
