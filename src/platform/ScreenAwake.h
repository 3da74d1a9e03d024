// Keeps the screen from going dark by itself, for as long as it is on and the program runs.
#pragma once

void setKeepScreenAwake(bool on);
