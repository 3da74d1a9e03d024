// Shows all small views of ui/ on one page, or saves pictures of them: gallery --help
#include "base/Assets.h"
#include "base/Clock.h"
#include "base/Translations.h"
#include "platform/NetworkHttpClient.h"
#include "services/UserSettings.h"
#include "ui/Dialogs.h"
#include "ui/Fonts.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Openers.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickView>
#include <QTemporaryDir>

using namespace std::chrono_literals;

// Puts up the QML gallery page in a window, with the theme, translations, dialogs, notices and
// pictures its views draw on, and runs until the window is closed. With --save a coroutine goes
// through languages, themes and pages instead: it changes those shared objects and the page's
// properties, waits for the view to follow, grabs the window and at last ends the program.
// Everything lives on the stack of main(), so it outlasts the event loop.
int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    QCommandLineParser options;
    options.addHelpOption();
    options.addOptions({
        {"locale", "ar, en or fr", "locale"},
        {"dark", "in the dark theme"},
        {"size", "of the window", "WxH", "1280x720"},
        {"page", "the name of a dialog to open", "name"},
        {"save", "saves pictures of everything, or of what the other options name, and ends", "folder"},
    });
    // Ends the program here on --help or on an option it doesn't know.
    options.process(program);

    SystemClock clock;
    // Has to come before assets::path() is asked for the background below.
    assets::setFolder(QCoreApplication::applicationDirPath() + "/data/assets");
    fonts::loadAppFont();
    Translations translations;
    // With --save this is only the start, since each round sets its own language.
    translations.setLocale(options.isSet("locale") ? options.value("locale") : "ar");
    UserSettings settings(nullptr);
    Theme theme(settings);
    settings.setDarkMode(options.isSet("dark"));
    Navigator navigator(nullptr);
    Dialogs dialogs(nullptr);
    Notices notices(clock);
    Openers openers(nullptr);
    NetworkHttpClient http;
    // Deleted with all it holds when the program ends, so no run finds pictures that an earlier
    // one kept. It is declared before `pictures`, and so outlives it.
    const QTemporaryDir kept;
    Pictures pictures(http, clock, kept.path());

    QQuickView view;
    view.engine()->addImportPath("qrc:/qt/qml");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    // Initial properties count only while the root object is being created, so they have to be set
    // before the source.
    view.setInitialProperties({{"page", options.value("page")}, {"folder", assets::path("background")}});
    view.setSource(QUrl("qrc:/qt/qml/Tavu/Gallery/Gallery.qml"));
    // There is no root object when the QML has errors.
    if (!view.rootObject())
        return 1;
    const QStringList numbers = options.value("size").split('x');
    const QSize size(numbers.value(0).toInt(), numbers.value(1).toInt());
    view.resize(size);
    view.show();

    // Reads the page from the view, not from the options, so it also works for the pages that the
    // loop below sets.
    const auto notice = [&] {
        if (view.rootObject()->property("page") == "SnackBar")
            notices.showSnackBar(translations.text("login.signin.browser_info"));
    };
    notice();
    // Declared after all that the coroutine captures by reference, so it is destroyed before them.
    Scope flows;
    if (options.isSet("save")) {
        flows.run([&]() -> Task<> {
            const QDir folder(options.value("save"));
            folder.mkpath(".");
            QObject *gallery = view.rootObject();
            const QStringList all = gallery->property("pages").toStringList();
            // An empty name among these stands for the page with all views.
            const QStringList pages = options.isSet("page") ? QStringList{options.value("page")} : all;
            const QStringList locales =
                options.isSet("locale") ? QStringList{options.value("locale")} : QStringList{"ar", "en"};
            for (const QString &locale : locales) {
                // Without --dark each page is saved in both themes, with it only in the dark one.
                // Two languages and two themes make four pictures of a page.
                for (const bool dark : {false, true}) {
                    if (options.isSet("dark") && !dark)
                        continue;
                    translations.setLocale(locale);
                    settings.setDarkMode(dark);
                    for (const QString &page : pages) {
                        // The notice of the page before must not get into this picture. It goes
                        // first, and notice() puts up a new one if the new page needs it.
                        notices.hide();
                        gallery->setProperty("page", page);
                        notice();
                        // The page with all views is saved in its full height.
                        view.resize(size.width(),
                                    page.isEmpty() ? gallery->property("fullHeight").toInt() : size.height());
                        // Gives control back to the event loop, so that the view can take its new
                        // size, language and page before it is grabbed. The first of these waits
                        // also lets main() reach exec(), which quit() ends later.
                        co_await clock.sleep(900ms);
                        // For example "views-ar-light" or "SnackBar-en-dark".
                        const QString name =
                            QStringList{page.isEmpty() ? "views" : page, locale, dark ? "dark" : "light"}.join('-');
                        view.grabWindow().save(folder.filePath(name + ".png"));
                    }
                }
            }
            QCoreApplication::quit();
        });
    }
    return program.exec();
}
