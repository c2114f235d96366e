#pragma once

// What answers say in "message" to whom the server doesn't know: he hasn't logged in on this line, or the
// login centre's ticket has run out. What all other codes say to the player stands in table 100.
constexpr int NOT_LOGGED_IN = 6, WRONG_TICKET = 7;
