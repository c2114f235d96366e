#pragma once

// Seconds since the epoch by the machine's clock, which can be changed, and since some moment by one that
// can't.
double wallClock();
double steadyClock();

// Lets both stand still at that moment: whatever is shown comes out the same at any hour then, however busy
// the machine is. Nothing lets them go on again.
void stopClocks(double at);
