// What somebody is in a room, as the service numbers it. Staff can give the roles up to that of a green supervisor. The
// service alone makes somebody a root or a master; both have all rights.
#pragma once

namespace roles {

constexpr int visitor = 0, member = 1, admin = 2, femaleAdmin = 3, blueSupervisor = 4, greenSupervisor = 5, root = 9,
              master = 10;

} // namespace roles
