/*
 * Ties each name of a picture kind to the function that paints it and to the scale it is drawn at,
 * in one table that is built at first use and then shared by all callers.
 */
#include "kinds.h"

const std::map<std::string, Painter>& painters() {
    // An entry with the function alone keeps Painter's default scale of 2; island, scene, room,
    // chapter and vignette set 1 instead. Each name may stand here once, since a map silently
    // drops a later entry with a key it already has.
    static const std::map<std::string, Painter> PAINTERS = {
        {"window", {paintWindow}},     {"panel", {paintPanel}},
        {"strip", {paintStrip}},       {"button", {paintButton}},
        {"tab", {paintTab}},           {"input", {paintInput}},
        {"track", {paintTrack}},       {"filling", {paintFilling}},
        {"slot", {paintSlot}},         {"check", {paintCheck}},
        {"plain", {paintPlain}},       {"close", {paintClose}},
        {"knob", {paintKnob}},         {"corner", {paintCorner}},
        {"ornament", {paintOrnament}}, {"glow", {paintGlow}},
        {"divider", {paintDivider}},   {"dot", {paintDot}},
        {"badge", {paintBadge}},       {"ring", {paintRing}},
        {"chosen", {paintChosen}},     {"word", {paintWord}},
        {"digits", {paintDigits}},     {"statement", {paintStatement}},
        {"icon", {paintIcon}},         {"beam", {paintBeam}},
        {"plate", {paintPlate}},       {"mark", {paintMark}},
        {"building", {paintBuilding}}, {"island", {paintIsland, 1}},
        {"peaks", {paintPeaks}},       {"cloud", {paintCloud}},
        {"portrait", {paintPortrait}}, {"scene", {paintScene, 1}},
        {"room", {paintRoom, 1}},      {"chapter", {paintChapter, 1}},
        {"clasp", {paintClasp}},       {"crane", {paintCrane}},
        {"boat", {paintBoat}},         {"disc", {paintDisc}},
        {"door", {paintDoor}},         {"calligraphy", {paintCalligraphy}},
        {"area", {paintArea}},         {"seam", {paintSeam}},
        {"bubble", {paintBubble}},     {"vignette", {paintVignette, 1}},
        {"crack", {paintCrack}},       {"realm", {paintRealm}},
        {"card", {paintCard}},
    };
    return PAINTERS;
}
