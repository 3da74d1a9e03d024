#pragma once

class QWindow;

// Whether other windows hide the whole window. Some systems never tell this. A minimised window isn't exposed, which Qt
// tells itself. When a covered window can be seen again, it is drawn.
bool isCovered(const QWindow &window);
