// A window with the user's conversation with the assistant.
#pragma once

#include "AssistantWorld.h"
#include "base/Assets.h"
#include "services/ExternalLinks.h"
#include "support/Items.h"
#include "support/Places.h"
#include "ui/Clipboard.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QQuickItem>
#include <QQuickView>
#include <QTemporaryDir>

// Loads the chat panel from a few lines of QML into a real window, on top of a conversation whose
// answers the test scripts. The test first calls `show`, then feeds the stream and looks up items
// under the view's root. The objects beside the view serve the panel and need no calls to set them
// up.
struct AssistantStage : AssistantWorld {
    void show()
    {
        view.engine()->addImportPath(":/qt/qml");
        QQmlComponent component(view.engine());
        component.setData("import QtQuick\nimport Tavu.Activities\nAssistantChatPanel { focus: true }", {});
        QObject *panel = component.create();
        if (!panel)
            qFatal("%s", qPrintable(component.errorString()));
        // Hands the finished panel to the view as its root object, which `list` and `latestAnswer`
        // start from, so neither works before `show`.
        view.setContent({}, nullptr, panel);
        view.setResizeMode(QQuickView::SizeRootObjectToView);
        view.resize(800, 700);
        view.show();
        view.requestActivate();
    }

    QQuickItem *list() const { return view.rootObject()->property("messages").value<QQuickItem *>(); }

    // Returns the item that shows the text of the latest answer.
    QQuickItem *latestAnswer() const
    {
        QQuickItem *latest = nullptr;
        findItem(view.rootObject(), [&](QQuickItem *item) {
            // The answer lowest in the scene wins, whatever order the items are visited in.
            if (item->inherits("AnswerText") && (!latest || item->mapToScene({}).y() > latest->mapToScene({}).y()))
                latest = item->parentItem();
            return false;
        });
        return latest;
    }

    ScriptedLauncher launcher;
    ExternalLinks links{launcher};
    Clipboard clipboard{ui};
    Theme theme{settings};
    QTemporaryDir kept;
    Pictures pictures{http, clock, kept.path()};
    // Declared last and so destroyed first, while the objects above still exist.
    QQuickView view;
};
