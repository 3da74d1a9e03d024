#include "base/Assets.h"
#include "base/Clock.h"
#include "base/Translations.h"
#include "platform/NetworkHttpClient.h"
#include "services/ChatSettings.h"
#include "ui/Dialogs.h"
#include "ui/Fonts.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Openers.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQuickView>
#include <QTemporaryDir>
#include <QtQml/qqmlextensionplugin.h>

Q_IMPORT_QML_PLUGIN(Tavu_ServicesPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_UiPlugin)

int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    QCommandLineParser options;
    options.addHelpOption();
    options.addOptions({
        {"locale", "ar, en or fr", "locale", "ar"},
        {"dark", "in the dark theme"},
        {"size", "of the window", "WxH", "1280x720"},
        {"page", "the page's number, or the name of a dialog", "page", "0"},
        {"after", "milliseconds until the picture is taken", "ms", "1500"},
        {"save", "saves a picture and ends", "file"},
    });
    options.process(program);

    SystemClock clock;
    assets::setFolder(QCoreApplication::applicationDirPath() + "/data/assets");
    fonts::loadAppFont();
    Translations translations;
    translations.setLocale(options.value("locale"));
    ChatSettings chatSettings(nullptr);
    Theme theme(chatSettings);
    chatSettings.setDarkMode(options.isSet("dark"));
    Navigator navigator(nullptr);
    Dialogs dialogs(nullptr);
    Notices notices(clock);
    Openers openers(nullptr);
    NetworkHttpClient http;
    const QTemporaryDir kept;
    Pictures pictures(http, clock, kept.path());

    QQuickView view;
    view.engine()->addImportPath("qrc:/qt/qml");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.setInitialProperties({{"page", options.value("page")}});
    view.setSource(QUrl("qrc:/qt/qml/Tavu/Gallery/Gallery.qml"));
    if (!view.rootObject())
        return 1;
    const QStringList size = options.value("size").split('x');
    view.resize(size.value(0).toInt(), size.value(1).toInt());
    view.show();

    Clock::Timer timer;
    if (options.isSet("save")) {
        timer = clock.after(std::chrono::milliseconds(options.value("after").toInt()), [&] {
            const bool saved = view.grabWindow().save(options.value("save"));
            QCoreApplication::exit(saved ? 0 : 1);
        });
    }
    return program.exec();
}
