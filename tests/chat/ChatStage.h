// A window with the chat, for tests that look at it and click in it.
#pragma once

#include "ChatWorld.h"
#include "base/Assets.h"
#include "chat/AnnouncementComposer.h"
#include "chat/ChatPhotos.h"
#include "chat/EmojiList.h"
#include "chat/MessageActions.h"
#include "chat/MoreOptions.h"
#include "chat/SavedMessages.h"
#include "chat/VoicePlayers.h"
#include "chat/VoiceRecording.h"
#include "support/Items.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "support/ScriptedVoice.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QQuickItem>
#include <QQuickView>
#include <QTemporaryDir>

// Builds the parts that the chat's views need on top of ChatWorld, whose members exist before
// those below are made. The order of the members matters: each is given references to earlier
// ones, and `view` comes last so that it is destroyed first, while the objects its items may use
// are still there. Call show() before looking for items.
struct ChatStage : ChatWorld {
    explicit ChatStage(const QString &locale = "en", const QJsonObject &grant = {}) : ChatWorld(grant)
    {
        world.texts.setLocale(locale);
        // The old answer is captured by value because this assignment replaces it. Requests to
        // /api/ still go to it, and other addresses get the same PNG, so pictures load without a
        // network.
        world.http.answer = [api = world.http.answer](const HttpRequest &request) {
            if (request.address.path().startsWith("/api/"))
                return api(request);
            QFile picture(assets::path("avatars/avatar_5.png"));
            picture.open(QFile::ReadOnly);
            return HttpReply{.status = 200, .headers = {{"Content-Type", "image/png"}}, .body = picture.readAll()};
        };
    }

    void show()
    {
        view.engine()->addImportPath(":/qt/qml");
        QQmlComponent component(view.engine());
        // The room's screen is mirrored in every language.
        component.setData(
            "import QtQuick\nimport Tavu.Chat\nimport Tavu.Ui\n"
            "ChatPanel { focus: true; LayoutMirroring.enabled: true; LayoutMirroring.childrenInherit: true;"
            "            Component.onCompleted: Dialogs.host = this }",
            {});
        QObject *panel = component.create();
        // create() gives null when the QML has an error. qFatal() then ends the test with the
        // reason instead of leaving an empty window.
        if (!panel)
            qFatal("%s", qPrintable(component.errorString()));
        view.setContent({}, nullptr, panel);
        view.setResizeMode(QQuickView::SizeRootObjectToView);
        view.resize(900, 900);
        view.show();
    }

    // Of use only after show(), since the view has no root object before.
    QQuickItem *list() const { return findItem(view.rootObject(), "QQuickListView"); }

    void line(const QString &text, const QString &type) { world.room.chatLog()->addSystemChatMessage(text, type); }
    void send(const QString &text)
    {
        // Keeps messages 4 s apart, as ChatWorld::message() does for those of other members.
        world.clock.advance(std::chrono::seconds(4));
        outgoing().submitChatMessage(text);
        RoomWorld::settle();
    }
    // There must be a message already, because constLast() needs a list that is not empty.
    const ChatMessage &latest() const { return world.room.chatLog()->chatMessages().constLast(); }

    ScriptedLauncher launcher;
    ExternalLinks links{launcher};
    // These dialogs really open. What ChatWorld itself has made asks its scripted ones, `ChatWorld::dialogs`.
    Dialogs dialogs{nullptr};
    const Ui ui{world.clock, world.texts, dialogs, notices, openers, world.navigator, world.changes};
    // Hides the `needs` of ChatWorld. Parts made below get the real dialogs through `ui`, while
    // the inherited `chat` was built with the scripted ones.
    const ChatNeeds needs{ui, world.settings, world.sounds, privacy, world.api, world.session};
    MessageActions actions{needs, world.room, chat, links, world.addresses};
    EmojiList emoji{world.preferences};
    SavedMessages savedMessages{ui, world.preferences, world.room};
    MoreOptions moreOptions{ui, world.room};
    ScriptedVoiceRecorder recorder;
    ScriptedAudioPlayers audio;
    ScriptedFilePicker files;
    VoiceRecording recording{needs, world.room, chat, recorder};
    VoicePlayers players{ui, audio.factory()};
    ChatPhotos photos{needs, world.room, chat, files};
    AnnouncementComposer composer{ui, world.room, chat};
    Theme theme{world.settings};
    // Declared before `pictures`, which is given its path, so the folder is removed only after
    // `pictures` is gone.
    QTemporaryDir kept;
    Pictures pictures{world.http, world.clock, kept.path()};
    QQuickView view;
};
