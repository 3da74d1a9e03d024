// The parts of the program that deal with profiles. A test adds them to its RoomWorld or LivePerson.
#pragma once

#include "profile/ProfileDoor.h"
#include "support/Platform.h"

struct ProfileParts {
    template <typename World>
    explicit ProfileParts(World &world)
        : profiles(world.clock, world.api, world.session), names(world.clock, world.api),
          showcases(world.clock, world.api, world.session),
          needs{world.ui, world.api, world.session, profiles, names, showcases, links}, door(needs, world.room)
    {}

    ScriptedLauncher launcher;
    ExternalLinks links{launcher};
    ProfileService profiles;
    RegisteredNames names;
    GiftShowcases showcases;
    ProfileNeeds needs;
    ProfileDoor door;
};
