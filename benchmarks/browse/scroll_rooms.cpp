// Scrolls through 5,000 rooms with their pictures, first slowly and then as fast as a flick. Prints for how long the
// window stood still at most, and how many cards existed at once. The time for drawing is printed on its own, as it is
// most of the time on a machine without a graphics card.
#include "browse/RoomsWindow.h"

#include <QBuffer>
#include <QElapsedTimer>
#include <QPainter>

#include <cstdio>

using namespace std::chrono_literals;

namespace {

constexpr int roomCount = 5000;

QByteArray picture()
{
    QImage image(256, 256, QImage::Format_RGB32);
    QPainter(&image).fillRect(image.rect(), QGradient(QGradient::PremiumDark));
    QBuffer buffer;
    image.save(&buffer, "JPG");
    return buffer.data();
}

void print(const char *what, QList<double> times)
{
    std::sort(times.begin(), times.end());
    std::printf("%-14s %9.1f %9.1f %8.1f\n", what, times[times.size() / 2], times[times.size() * 99 / 100],
                times.last());
}

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QSG_RENDER_LOOP", "basic"); // all of a frame's work on this thread
    QGuiApplication program(argc, argv);
    RoomsWindow window(0); // its rooms are added below, with pictures
    window.service.latency = 1ms;
    window.service.picture = picture();
    for (int number = 1; number <= roomCount; ++number) {
        RoomSummary room = RoomsFixture::room(number);
        room.roomImageUrl = "https://service.test/rooms/" + QString::number(number) + ".jpg";
        room.premium = number % 20 == 0;
        room.premiumColor = "#6D28D9";
        window.service.rooms << room;
    }
    window.clock.advance(10s);
    window.tabs.chooseCountry("SA"); // all of them are there
    QTest::qWait(1000);
    QQuickItem *list = window.views("RoomListView").value(0);
    if (!list || window.directory.rooms().size() != roomCount)
        qFatal("the list is not as it should be");

    QList<double> own;
    QList<double> whole;
    QElapsedTimer timer;
    qsizetype mostCards = 0;
    bool isDrawn = false;
    QObject::connect(&window.view, &QQuickWindow::afterSynchronizing, [&] { own << timer.nsecsElapsed() / 1e6; });
    QObject::connect(&window.view, &QQuickWindow::frameSwapped, [&] { isDrawn = true; });
    const double contentHeight = list->property("contentHeight").toDouble();
    const double end = contentHeight - list->height();
    for (double speed : {12.0, 60.0, 400.0}) { // pixels a frame
        double place = 0;
        for (int frame = 0; frame < 600 && place < end; ++frame) {
            isDrawn = false;
            timer.start();
            list->setProperty("contentY", place += speed);
            while (!isDrawn)
                QCoreApplication::processEvents(QEventLoop::AllEvents, 5);
            whole << timer.nsecsElapsed() / 1e6;
            window.clock.advance(16ms);
            if (frame % 20 == 0)
                mostCards = std::max(mostCards, window.views("RoomCard").size());
        }
    }
    std::printf("ms a frame        middle  1 in 100  longest\n");
    print("our own work", own);
    print("with drawing", whole);
    const double cardsInSight = roomCount * list->height() / contentHeight;
    std::printf("cards alive: at most %d, %.1f screens\n", int(mostCards), double(mostCards) / cardsInSight);
}
