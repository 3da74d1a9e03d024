// What somebody is in a room, as the service numbers it.
#pragma once

namespace roles {

constexpr int visitor = 0, member = 1, admin = 2, femaleAdmin = 3, blueSupervisor = 4, greenSupervisor = 5, root = 9,
              master = 10;

} // namespace roles
