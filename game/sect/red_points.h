#pragma once

// What waits for the player behind the sect's four buildings.
struct SectMarks {
    bool bosses = false, hall = false, sacrifice = false, shop = false;
};
SectMarks getSectMarks();

// Tells the town and the sect's hall what waits now: MARKS_CHANGED.
void refreshSectRed();
