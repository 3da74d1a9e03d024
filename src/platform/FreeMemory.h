#pragma once

// Returns memory that the program has freed to the system, which the C library doesn't do by itself. Takes some
// milliseconds; may be called on any thread.
void giveBackFreeMemory();
