// The parts of the program that deal with gifts. A test adds them to its RoomWorld or LivePerson.
#pragma once

#include "gifts/GiftPicker.h"
#include "gifts/Gifts.h"
#include "gifts/Leaderboard.h"
#include "gifts/PresenceVipCache.h"
#include "gifts/ShowcaseDoors.h"
#include "support/Platform.h"
#include "ui/Pictures.h"

#include <QTemporaryDir>

// Builds the parts on a world's services and joins them to each other. Members are initialised in
// the order of their declaration, so a part has to stand below those it is given: links before
// needs, needs before sending, sending before picker and gifts. The world's own members must exist
// before this constructor runs.
struct GiftParts {
    template <typename World>
    explicit GiftParts(World &world)
        : pictures(world.http, world.clock, kept.path()), catalog(world.clock, world.api),
          wallet(world.api, world.session, catalog),
          needs{world.ui, world.api, world.session, world.preferences, links}, sending(needs, wallet, world.room),
          picker(needs, catalog, wallet, sending, world.room), leaderboard(needs, wallet, world.room),
          vips(needs, wallet, world.room), gifts(world.ui, pictures, catalog, wallet, sending, world.room),
          showcases(world.clock, world.api, world.session), redemption(needs, showcases, wallet),
          showcaseDoors(needs, catalog, showcases, redemption, world.room)
    {}

    // The gifts in the chat, each as "Ali → Omar"
    static QStringList rows(const RoomController &room)
    {
        QStringList texts;
        for (const ChatMessage &message : room.chatLog()->chatMessages()) {
            // Only the beginning is compared, so types that continue "gift_sent" count too.
            if (message.systemMessageType.startsWith("gift_sent"))
                texts << message.senderLabel + " → " + message.text;
        }
        return texts;
    }

    // Stands first, as the pictures take its path; it is therefore also destroyed last, and the
    // folder removed after them.
    QTemporaryDir kept;
    Pictures pictures;
    ScriptedLauncher launcher;
    ExternalLinks links{launcher};
    GiftCatalog catalog;
    GiftWallet wallet;
    GiftNeeds needs;
    GiftSending sending;
    GiftPicker picker;
    Leaderboard leaderboard;
    PresenceVipCache vips;
    Gifts gifts;
    GiftShowcases showcases;
    Redemption redemption;
    ShowcaseDoors showcaseDoors;
};
