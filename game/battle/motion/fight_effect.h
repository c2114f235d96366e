#pragma once

#include "engine/motion/skeleton.h"
#include "game/battle/report.h"
#include "game/battle/script.h"

// The close-up of a great blow: the fighter rushes in, larger than the screen, between two black bars, the
// name of the blow strikes in character by character, and a flash ends it. It is laid out around (540, 360)
// and mirrored for the right side.
class FightEffect : public Node {
public:
    FightEffect(const Fighter& fighter, const std::string& nameImage, Size screen);

    // From the first moment to the flash.
    Script play();

private:
    void showFigure();
    void showName();

    Skeleton* makeFigure(const std::string& anim);

    const bool isLeft;
    const std::string nameImage;
    Node *band, *upperBar, *lowerBar;
    Skeleton *afterimage, *figure;
    Node *name = nullptr, *flash;
    // How high the figure's head is.
    float head;
};
