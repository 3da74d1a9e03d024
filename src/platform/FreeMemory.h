#pragma once

// What the program has freed goes back to the system. Takes some milliseconds, on any thread.
void giveBackFreeMemory();
