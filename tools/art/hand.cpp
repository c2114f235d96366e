// Hands: a palm, four fingers and a thumb.
#include "hand.h"

#include <cmath>
#include <map>

#include "person.h"

// Each finger has its own edge, so that it parts from its neighbour.
static std::string fingers(const std::string& paths, double width = 3.1) {
    // The edge is 1.3 wider than the skin, so 0.65 of it shows on either side: 4.4 below 3.1 by
    // default.
    const std::string outer = std::to_string(width + 1.3), inner = std::to_string(width);
    std::string all;
    // Splits at each semicolon. After the last one find returns npos, min turns that into the
    // length, and the next start lies past the end, which stops the loop.
    for (size_t from = 0; from < paths.size();) {
        const size_t end = std::min(paths.find(';', from), paths.size());
        const std::string path = paths.substr(from, end - from);
        all += " | edge/" + outer + ": " + path + " | skin/" + inner + ": " + path;
        from = end + 1;
    }
    return all;
}

// Starts with the same three characters as the strings from fingers(), because drawHand cuts them
// off whichever comes first in a pose.
static const std::string PALM = " | edge/1.4: M-4.6,-4 C-5,0 -6,4 -5.7,9 M4.6,-4 C5,0 6,4 5.7,9 | skin!: "
                                "M-4.6,-4 L4.6,-4 C5,0 6,4 5.7,9 "
                                "C4,11 -4,11 -5.7,9 C-6,4 -5,0 -4.6,-4 Z";

// The order in a pose decides what hides what: stretched fingers come before the palm, which
// covers their roots, curled ones after it, and the thumb last. An unknown pose throws.
void drawHand(Brush& b, const Person& p, const std::string& pose) {
    static const std::map<std::string, std::string> HANDS = {
        {"rest", fingers("M-4.2,8 L-5,12 L-4,14.8;M-1.5,9 L-1.9,14 "
                         "L-0.8,17;M1.4,9 L1.5,14.6 L2.4,17.6;M4.2,8 "
                         "L5,13 L5.2,16.4") +
                     PALM + fingers("M4.4,2 L7.2,6.6 L7,11.4", 3.3)},
        {"open", fingers("M-4.2,8 L-7.2,14.8;M-1.5,9 L-2.7,18;M1.5,9 "
                         "L1.9,18.8;M4.2,8 L6.2,16.8") +
                     PALM + fingers("M4.2,2 L8.6,5.6 L10.6,9.8", 3.3)},
        {"point", fingers("M4.2,8 L5,19.6") + PALM +
                      fingers("M-4.1,7.4 L-4.2,11;M-1.2,8 L-1.2,12;M1.7,8 L1.7,12") +
                      fingers("M4.6,2 L5.4,7 L1.6,9.4", 3.3)},
        {"sign", fingers("M1.5,8 L1.9,20;M4.4,8 L4.6,19") + PALM +
                     fingers("M-4.1,7.4 L-4.2,11;M-1.3,8 L-1.3,12") +
                     fingers("M4.6,2 L5.2,7 L-0.4,9.8", 3.3)},
        {"fist", PALM +
                     fingers("M-4.3,7 L-4.5,11.2;M-1.4,7.6 L-1.4,12.2;M1.5,7.6 "
                             "L1.5,12.2;M4.4,7 L4.5,11.2") +
                     fingers("M4.8,1 L6.2,5.6 L1.4,8.6", 3.3)}};
    const auto found = HANDS.find(pose);
    if (found == HANDS.end()) throw std::runtime_error("no hand is held " + pose);
    b.at(0, 0, 0, p.woman ? 0.9 : 1.04, [&] { sketch(b, found->second.substr(3), p.colours); });
}

void drawGrip(Brush& b, const Person& p, const std::string& pose, double forearm, bool isThumbUp) {
    // Drawn with the back of the hand on the right and the thumb above.
    static const std::map<std::string, std::string> GRIPS = {
        {"hilt", fingers("M4,4.9 L-3,5.3;M4.4,1.7 L-3.8,1.9;M4.4,-1.6 "
                         "L-3.9,-1.6;M4,-4.8 L-3.2,-5") +
                     fingers("M4.6,-5 L2.6,-8 L-1.6,-8", 3.3)},
        {"ladle", fingers("M4,4.9 L-3,5.3;M4.4,1.7 L-3.8,1.9;M4.4,-1.6 "
                          "L-3.9,-1.6;M4,-4.8 L-3.2,-4.6") +
                      fingers("M4.6,-4 L1.6,-7.6 L0.4,-11", 3.3)},
        {"fan", fingers("M4,4.4 L-1,8 L-5.6,10.6;M4.4,2.4 L-2,4.6 "
                        "L-5.4,5.2;M4.4,-0.4 L-3.8,0.2;M4,-3.4 L-3,-3.6",
                        2.9) +
                    fingers("M4.4,-3 L1.8,-6 L0,-9", 3.1)},
        {"plate", fingers("M3,2 L1.4,-2.6 L-0.6,-7", 3.4)}};
    const auto found = GRIPS.find(pose);
    if (found == GRIPS.end()) throw std::runtime_error("no hand is held " + pose);
    // A forearm of 0 comes from straight above, at 0,-9.5, and 90 from the right, at 9.5,0.
    const double angle = forearm * M_PI / 180, x = 9.5 * std::sin(angle), y = -9.5 * std::cos(angle);
    // The pose is looked up before this, so a wrong name throws while the cairo state is still
    // untouched.
    cairo_save(b.cr);
    const double size = p.woman ? 0.9 : 1.04;
    cairo_scale(b.cr, size, size);
    const std::string wrist = "M" + spot(x, y) + "L" + spot(x * 0.2, y * 0.2);
    sketch(b, "edge/11.2: " + wrist + " | skin/9.8: " + wrist, p.colours);
    // The wrist is already drawn, so the flips touch only the fingers and the forearm keeps its
    // true angle. An arm from the left mirrors the hand; the limit of -1 leaves it unmirrored
    // until the arm leans about 6 degrees to that side.
    cairo_scale(b.cr, x < -1 ? -1 : 1, isThumbUp ? 1 : -1);
    sketch(b, found->second.substr(3), p.colours);
    cairo_restore(b.cr);
}
