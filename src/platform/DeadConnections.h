// Connections of this program whose other end has been out of reach for a while.
#pragma once

// Ends those over which the other end has confirmed nothing for five seconds, though there is something to confirm. Linux
// keeps them for a quarter of an hour, and tries them less and less often, so whoever waits for their end may wait long.
// Spares those of Qt, whose requests have time limits. Does nothing on other systems.
void endDeadConnections();
