// The list of rooms in a window, which isn't visible on any screen.
#pragma once

#include "RoomsFixture.h"

#include "base/Assets.h"
#include "browse/RoomPictures.h"
#include "services/UserSettings.h"
#include "support/Places.h"
#include "ui/Fonts.h"
#include "ui/Pictures.h"
#include "ui/Pointer.h"
#include "ui/Theme.h"

#include <QQuickItem>
#include <QQuickView>
#include <QTemporaryDir>
#include <QtQml/qqmlextensionplugin.h>

// The base class is built first, so the rooms list exists before the window. The view is declared
// after the settings, theme and pictures and is therefore destroyed before them; popups and
// pointer use the view and go before it.
struct RoomsWindow : RoomsFixture {
    explicit RoomsWindow(int roomCount, QSize size = {1280, 720}) : RoomsFixture(roomCount)
    {
        assets::setFolder(places::assets());
        fonts::loadAppFont();
        translations.setLocale("ar");
        // Has to come before setSource(), which loads the QML and looks up its imports.
        view.engine()->addImportPath("qrc:/qt/qml");
        view.setResizeMode(QQuickView::SizeRootObjectToView);
        view.setSource(QUrl("qrc:/qt/qml/Tavu/Browse/RoomListTabsView.qml"));
        view.resize(size);
        view.show();
    }

    // Returns the visible views of that type, such as "RoomCard".
    QList<QQuickItem *> views(const QString &name) const
    {
        QList<QQuickItem *> found;
        collect(name, view.rootObject(), found);
        return found;
    }

    UserSettings settings{nullptr};
    Theme theme{settings};
    RoomPictures roomPictures{addresses};
    QTemporaryDir folder;
    Pictures pictures{service, clock, folder.path()};
    QQuickView view;
    OpenPopups popups{view, clock};
    Pointer pointer{view, clock, popups};

private:
    // Goes through the tree of items and lists a parent before its children. An invisible item
    // makes its children invisible too, so the whole branch can be skipped.
    static void collect(const QString &name, QQuickItem *item, QList<QQuickItem *> &found)
    {
        if (!item->isVisible())
            return;
        // QML appends a suffix to the class name, as in "RoomCard_QMLTYPE_12"; only the part
        // before the first underscore is compared.
        if (QString::fromLatin1(item->metaObject()->className()).section('_', 0, 0) == name)
            found << item;
        for (QQuickItem *child : item->childItems())
            collect(name, child, found);
    }
};
