#pragma once

class QWindow;

// Whether other windows hide the whole window. Some systems never tell this. A minimised window isn't exposed, which Qt
// tells itself. When a covered window can be seen again, it is drawn. The first call begins to watch the window, and has to come
// before it is covered: the system tells of changes only.
bool isCovered(const QWindow &window);
