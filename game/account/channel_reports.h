#pragma once

// Tells the login channel and the analytics, on the phones that have them, how the player gets on.
namespace ChannelReports {
// A role was created; it has entered a server; the team has gained a level.
void created();
void entered();
void levelGained();
// The account has reached another VIP level.
void vipChanged();
} // namespace ChannelReports
