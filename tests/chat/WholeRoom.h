// A room with all features that listen to what its members send.
#pragma once

#include "ChatWorld.h"
#include "activities/LuckyWheel.h"
#include "activities/Polls.h"
#include "activities/Quiz.h"
#include "gifts/GiftParts.h"

struct WholeRoom : ChatWorld {
    using ChatWorld::ChatWorld;

    GiftParts gifts{world};
    Polls polls{world.ui, world.sounds, world.room};
    EntryHints entryHints{world.ui, world.api, world.room};
    LuckyWheel luckyWheel{world.ui, world.api, world.sounds, world.room, entryHints};
    Quiz quiz{world.ui, world.sounds, world.api, world.session, world.room};
};
