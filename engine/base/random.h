#pragma once

// A whole number from `least` to `most`, each as likely as the others. Everything random in the client comes
// from here.
int randomWhole(int least, int most);
