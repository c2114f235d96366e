#pragma once

class Rooms;

// What the game server tells by itself of the account and its role: resources, level, combat, opened modules,
// VIP, payments, and that somebody else has logged in.
void listenToAccountPushes(Rooms& rooms);
