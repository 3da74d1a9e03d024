// The screens and dialogs of the whole program, to look at: screens FOLDER [SCENE [PART]] saves pictures of all scenes,
// in three languages, both themes and three sizes of the window, with long names and full lists. SCENE may be a pattern
// ('room*'), and PART chooses by the rest of the pictures' names (640x480, ar-dark). It tells which texts are cut off
// or hard to read.
#include "screens.h"
#include "TextCheck.h"
#include "WalkFixture.h"

#include "ui/Picture.h"

#include <QDir>
#include <QGuiApplication>
#include <QProcess>
#include <QStyleHints>
#include <QTest>

#include <deque>

using namespace std::chrono_literals;

// Whether something that can be seen is still on its way: a picture, or what a turning ring stands for.
static bool isLoading(const QQuickItem &item, const QRectF &window)
{
    const auto *picture = qobject_cast<const Picture *>(&item);
    if (picture && picture->status() == Picture::Loading && picture->opacity() > 0 &&
        window.intersects(picture->mapRectToScene(picture->boundingRect())))
        return true;
    if (QByteArray(item.metaObject()->className()).startsWith("BusyIndicator") && item.opacity() > 0 &&
        window.intersects(item.mapRectToScene(item.boundingRect())))
        return true;
    const QList<QQuickItem *> children = item.childItems();
    return std::any_of(children.begin(), children.end(),
                       [&](const QQuickItem *child) { return child->isVisible() && isLoading(*child, window); });
}

static void takePictures(const Scene &scene, const QDir &folder, const QString &part)
{
    DevService service(DevService::kind + QStringList{"--company"}); // their profiles and gifts are full
    for (const QSize size : {QSize(1280, 720), QSize(800, 600), QSize(640, 480)}) {
        for (const QString &locale : {QString("ar"), QString("en"), QString("fr")}) {
            for (const bool isDark : {false, true}) {
                const QString window = QString("%1x%2").arg(size.width()).arg(size.height());
                const QString shown = QStringList{window, locale, isDark ? "dark" : "light"}.join('-');
                if (!shown.contains(part))
                    continue;
                const Look look{locale, isDark, size};
                Walk walk(service);
                const auto save = [&](const QString &name) {
                    auto *view = qobject_cast<QQuickWindow *>(QGuiApplication::focusWindow());
                    for (int wait = 0; wait < 40 && view && isLoading(*view->contentItem(), {{}, size}); ++wait)
                        QTest::qWait(100);
                    qputenv("TAVU_PICTURES", folder.absolutePath().toUtf8());
                    walk.save(name + u'-' + shown);
                    qunsetenv("TAVU_PICTURES");
                    if (view)
                        TextCheck(name + u'-' + shown, *view);
                };
                Stage stage{service, walk, look, [&](const QString &step) { save(scene.name + u'-' + step); }};
                try {
                    scene.play(stage);
                    QTest::qWait(600);
                    walk.clock.advance(1s);
                } catch (const std::exception &failure) {
                    qWarning("%s-%s: %s", qUtf8Printable(scene.name), qUtf8Printable(shown), failure.what());
                }
                save(scene.name);
                walk.end();
                service.control("POST", "reset");
            }
        }
    }
}

int main(int count, char **arguments)
{
    WalkFixture::initMain();
    QGuiApplication application(count, arguments);
    application.styleHints()->setCursorFlashTime(0); // carets are in all pictures
    const QStringList given = application.arguments();
    const QDir folder(given.value(1, "screens"));
    folder.mkpath(".");
    const QString wanted = given.value(2, "*");
    // Each scene has a process, as one that crashes must not end the others. Three run at once, as scenes mostly wait;
    // but on a real screen only one window can have the keyboard.
    const size_t most = QGuiApplication::platformName() == "offscreen" ? 3 : 1;
    std::deque<QProcess> running;
    for (const Scene &scene : peopleScenes() + staffScenes() + sharedScenes()) {
        if (scene.name == wanted) {
            takePictures(scene, folder, given.value(3));
        } else if (QDir::match(wanted, scene.name)) {
            if (running.size() == most) {
                running.front().waitForFinished(-1);
                running.pop_front();
            }
            QProcess &process = running.emplace_back();
            process.setProcessChannelMode(QProcess::ForwardedChannels);
            process.start(application.applicationFilePath(), {folder.path(), scene.name, given.value(3)});
        }
    }
    for (QProcess &process : running)
        process.waitForFinished(-1);
    return 0;
}
