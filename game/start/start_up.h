#pragma once

#include <vector>

// What happens between the start of the program and the login scene.

// Says where files are looked up: in these updates first, the last of them before the others, and then in
// what the program came with.
void searchIn(const std::vector<int>& updates);

// Takes the game from the bare engine to the channel's start, the updates and the login scene. The same road
// follows every logout. Needs the engine and the app.
void startUp();
