#pragma once

class QWindow;

// Whether other windows hide the whole window; always false where the system doesn't tell it. A minimised window is
// another matter: Qt reports it as not exposed. When a covered window can be seen again, the system has it drawn.
//
// The first call begins to watch the window. It has to come before the window is covered, as the system tells of
// changes only.
bool isCovered(const QWindow &window);
