#pragma once

// A whole number from `least` to `most`, each as likely as the others; `least` where there is none.
// Everything random in the client comes from here.
int randomWhole(int least, int most);

// From now on the same numbers come, in this thread and in those that begin later.
void repeatRandom(unsigned seed);
