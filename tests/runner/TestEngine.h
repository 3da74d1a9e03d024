// A stand-in for the engine's library. What the host asks for becomes a line on the output; each line of the
// input is a command:
//   frame                           a frame is drawn
//   call CHANNEL METHOD [KEY=VALUE] the application calls the host
//   window                          tells whether the window shows, its size and its title
//   close                           the user presses the close button
//   log out                         the system tells that the user's session ends
//   end                             the window is destroyed
//   hang                            the program doesn't answer any more
// For Linux: listen (tells from now on what the launcher is told), property NAME TYPE (of the window).
// For Windows: attribute NUMBER (of the window), overlay (the badge), move (to a monitor of another scale), view
// (whether it fills the window), theme (the user's colours have changed).
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace testengine {

void record(const std::string &line);

// What differs between the systems.
void *makeWindow(void *parent, int width, int height, const char *name);
void destroyWindow(void *window);
void runOnUserThread(std::function<void()> action);
void runPlatformCommand(const std::string &command);
bool takeWindowMessage(uint32_t message, intptr_t lParam);

} // namespace testengine
