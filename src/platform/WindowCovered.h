#pragma once

class QWindow;

// Whether others hide all of a window. Some systems never tell; a minimised one isn't exposed anyway. When it comes out
// again, it is drawn.
bool isCovered(const QWindow &window);
