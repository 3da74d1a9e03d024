/*
 * Loads one QML scene with the program's assets and font, and half a second after showing it
 * writes the window's picture to the path in the first argument, or to texts.png without one.
 */
#include "base/Assets.h"
#include "ui/Fonts.h"

#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTimer>
#include <QtQml/qqmlextensionplugin.h>

Q_IMPORT_QML_PLUGIN(Tavu_ChatPlugin)

int main(int count, char **arguments)
{
    QGuiApplication application(count, arguments);
    assets::setFolder(TAVU_ASSETS);
    fonts::loadAppFont();
    QQuickView view;
    view.engine()->addImportPath(":/qt/qml");
    view.setSource(QUrl::fromLocalFile(TEXTS_QML));
    view.show();
    QTimer::singleShot(500, [&] {
        view.grabWindow().save(count > 1 ? arguments[1] : "texts.png");
        application.quit();
    });
    return application.exec();
}
