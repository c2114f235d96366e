#pragma once

#include "engine/engine.h"
#include "engine/widgets/widget.h"

#include <algorithm>
#include <string>

// Fills a widget with a part of somebody's half-length picture: from `top` to `bottom`, as parts of its
// height. A head lies from a sixth, the highest hats and buns, to a little below the half. Large pictures are
// read while everything else is already there.
inline void showHalfPortrait(Widget& widget, const std::string& half, float top, float bottom) {
    if (half.empty()) return;
    const std::string file = "res/head/" + half;
    engine().pictures.load(file, widget.lifetime().guard([&widget, file, top, bottom](const TexturePtr&) {
        Frame picture = engine().pictures.find(file);
        if (!picture.texture) return;
        const Size all = picture.size(), room = widget.getSize();
        const float height = all.height * (bottom - top);
        const float width = std::min(all.width, height * room.width / room.height);
        picture.rect = {picture.rect.x + (all.width - width) / 2, picture.rect.y + all.height * top, width,
                        height};
        auto* shown = widget.add<Sprite>(picture);
        shown->setSize({width * room.height / height, room.height});
        shown->setPosition(room.width / 2, room.height / 2);
    }));
}
