#pragma once

struct SDL_Window;

// Whoever manages the windows of an X server finds a place for this one when it is shown: one that nothing
// else covers, on the display that the player looks at. Elsewhere nothing happens.
void leavePlaceOpen(SDL_Window* window);
