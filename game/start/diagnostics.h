#pragma once

// What developers want to watch while they play: how fast the game is drawn, on the screen, and how much its
// pictures take, in the log. Each only if the program's settings ask for it.
void showDiagnostics();
