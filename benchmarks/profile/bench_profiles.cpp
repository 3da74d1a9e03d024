// Opens the photos of a profile, 30 and 300 of them, and then the profiles of a hundred people. Prints how long that
// takes, how many photos existed at once, and how much memory is left taken afterwards. At last it measures how long a
// large photo takes to be made ready for sending.
#include "base/Assets.h"
#include "profile/ProfileParts.h"
#include "support/Places.h"
#include "support/RoomWorld.h"
#include "ui/Fonts.h"
#include "ui/PictureToSend.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QElapsedTimer>
#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

#include <cstdio>
#include <malloc.h>

using namespace std::chrono_literals;

namespace {

struct Window : RoomWorld {
    Window()
    {
        texts.setLocale("ar");
        view.engine()->addImportPath("qrc:/qt/qml");
        view.resize(1280, 720);
        view.show();
        // The dialogs are made without a host, as the view comes later in the class; here they get
        // it.
        dialogs.setHost(view.contentItem());
        // "ABT" is what somebody tells about himself.
        replies["get_registered_name"] = {{"success", true},
                                          {"data", QJsonObject{{"display_name", "ليلى"}, {"ABT", QString(300, u'ا')}}}};
    }

    void setPhotos(int count)
    {
        QJsonArray photos;
        // The replies hold for whatever is opened afterwards. All people get the same photos, and
        // every photo the same single comment.
        for (int id = 1; id <= count; ++id)
            photos << QJsonObject{{"id", id}, {"filename", QString("%1.png").arg(id)}, {"caption", "البحر"}};
        replies["get_profile_gallery"] = {{"success", true}, {"images", photos}};
        replies["get_image_comments"] = {{"success", true},
                                         {"comments", QJsonArray{QJsonObject{{"id", 1}, {"comment_text", "!"}}}}};
    }

    void openPhotos(int person)
    {
        // The number makes a new identity, so each person is another profile.
        openers.open("profile", {{"identity", QString("user_%1_77").arg(person)},
                                 {"name", QString("عضو %1").arg(person)},
                                 {"hasProfile", true}});
        items("ProfileView").value(0)->setProperty("openTab", "photos");
        // Draws at once, so that a caller's timer includes the first picture of the photos.
        view.grabWindow();
    }

    void close()
    {
        dialogs.dismissAll();
        // Closing takes a while. Views that still exist would count as memory or be found by
        // items() in the next round.
        while (!items("ProfileView").isEmpty())
            QTest::qWait(10);
        // The world records requests and calls. Without this the records would grow with each
        // person and be measured as memory.
        http.requests.clear();
        calls.clear();
    }

    QList<QQuickItem *> items(const char *type) const
    {
        // Walks through the whole tree of items with a list in place of recursion.
        QList<QQuickItem *> all{view.contentItem()}, found;
        while (!all.isEmpty()) {
            QQuickItem *item = all.takeLast();
            // Types written in QML get a class name with a suffix, such as "_QMLTYPE_12", so the
            // beginning is compared.
            if (QByteArray(item->metaObject()->className()).startsWith(type))
                found << item;
            all << item->childItems();
        }
        return found;
    }

    Theme theme{settings};
    Dialogs dialogs{nullptr};
    const Ui ui{clock, texts, dialogs, notices, openers, navigator, changes}; // real dialogs, in place of the world's
    QTemporaryDir folder;
    Pictures pictures{http, clock, folder.path()};
    ProfileParts parts{*this};
    // Declared last and so destroyed first: its items are gone before the objects that they use.
    QQuickView view;
};

double openingTime(Window &window, int photos)
{
    window.setPhotos(photos);
    double best = 1e9;
    for (int person = 0; person < 10; ++person) {
        window.parts.profiles.clear(); // each is fetched anew
        QElapsedTimer timer;
        timer.start();
        window.openPhotos(person + 1);
        // The best of ten is the opening that other work on the computer disturbed least.
        best = std::min(best, timer.nsecsElapsed() / 1e6);
        // Counts while the last profile is still open, and after the time is taken, so that the
        // search isn't measured.
        if (person == 9)
            std::printf("%4d photos: %2d alive, ", photos, int(window.items("PhotoThumbnail").size()));
        window.close();
    }
    std::printf("open in %.1f ms\n", best);
    return best;
}

double megabytes()
{
    // The bytes that malloc has handed out and not got back. Freed memory that the process still
    // holds doesn't count.
    return double(mallinfo2().uordblks) / 1e6;
}

void sendLargePhoto()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("photo.jpg");
    const QSize largest(1920, 1080);
    // 7304 x 5478 are 40,011,312 pixels, which take 160 MB at four bytes each.
    QImage photo(7304, 5478, QImage::Format_RGB32);
    photo.fill(Qt::darkCyan);
    photo.save(path);

    QByteArray sent;
    Scope flow;
    QElapsedTimer all, turn;
    qint64 longest = 0;
    all.start();
    // Both timers start before the flow does, so that the part it runs at once is measured too.
    turn.start();
    flow.run([&]() -> Task<> {
        const PictureToSend ready = co_await makePictureToSend(path, largest, 85, PictureKind::Jpeg);
        sent = ready.bytes;
    });
    while (flow.isRunning()) {
        QCoreApplication::processEvents();
        // Each turn of the event loop is timed. Turns of 2, 40 and 3 ms give 40, the longest time
        // without an answer to the user.
        longest = std::max(longest, turn.restart());
    }
    const QSize size = QImage::fromData(sent).size();
    std::printf("40 megapixels: %d x %d and %d KB after %d ms; the interface stood still for %d ms at most\n",
                size.width(), size.height(), int(sent.size() / 1000), int(all.elapsed()), int(longest));
}

} // namespace

int main(int argc, char **argv)
{
    // This has to be chosen before the first window is made.
    QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    const QGuiApplication application(argc, argv);
    assets::setFolder(places::assets());
    fonts::loadAppFont();
    Window window;
    const double few = openingTime(window, 30);
    // A result near 1 means that the time hardly depends on the number of photos; 10 would mean
    // that it grows with them.
    std::printf("300 photos take %.2f times as long as 30\n", openingTime(window, 300) / few);

    window.setPhotos(14);
    for (int person = 1; person <= 100; ++person) {
        window.openPhotos(person);
        window.close();
        // The first value is the one to compare with, as caches have been filled by then.
        if (person == 10 || person == 60 || person == 100)
            std::printf("after %3d people: %.1f MB\n", person, megabytes());
    }
    sendLargePhoto();
}
