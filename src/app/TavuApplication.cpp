#include "TavuApplication.h"

#include "base/Assets.h"
#include "ui/Fonts.h"

#include <QCoreApplication>
#include <QLocale>
#include <QQmlEngine>
#include <QQuickView>

#if TAVU_WEBVIEW
#include <QtWebEngineQuick/qtwebenginequickglobal.h>
#endif

const ApplicationType TavuApplication::type = {
    .prepare =
        [] {
#if TAVU_WEBVIEW
            QtWebEngineQuick::initialize();
#endif
            QCoreApplication::setApplicationName("tavu");
            QCoreApplication::setApplicationVersion(TAVU_VERSION);
        },
    .start = [](const Application::Start &start) -> std::unique_ptr<Application> {
        auto application = std::make_unique<TavuApplication>(start);
        return start.view.rootObject() ? std::move(application) : nullptr;
    },
};

TavuApplication::TavuApplication(const Start &start)
{
    assets::setFolder(start.dataFolder + "/assets");
    fonts::loadAppFont();
    m_translations.setLocale(Translations::chooseStartLocale(QLocale::system().name()));

    start.view.engine()->addImportPath("qrc:/qt/qml");
    start.view.setSource(QUrl("qrc:/qt/qml/Tavu/App/AppRoot.qml"));
}
