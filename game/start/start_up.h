#pragma once

// What happens between the start of the program and the login scene.

// Works out anew where files are looked up: the newest update first, the package last.
void setSearchPaths();

// Takes the game from the bare engine to the channel's start, the updates and the login scene. The same road
// follows every logout. Needs the engine and the app.
void startUp();
