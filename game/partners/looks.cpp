/*
 * Turns the numbers of a partner into pictures, names and colours, so that windows needn't know
 * file names or table rows. The functions keep no state: they return a name or change the widgets
 * they are given. What has no picture is hidden rather than drawn empty.
 */
#include "game/partners/looks.h"

#include "engine/base/utf8.h"
#include "engine/engine.h"
#include "game/items/item_quality.h"
#include "game/partners/partner_tables.h"
#include "game/text/effect_constants.h"

#include <algorithm>
#include <span>

std::string PartnerLooks::elementGlyph(int category) {
    return "#common/wuxing_zi_" + std::to_string(category) + ".png";
}

std::string PartnerLooks::elementSign(int category) {
    return "#common/wuxing_tu_" + std::to_string(category) + ".png";
}

std::string PartnerLooks::typeIcon(int type) {
    const std::span icons = effect::CHARACTERS_TYPE;
    // A type outside the table falls back to entry 0 and can't read past its end.
    return std::string(icons[type > 0 && static_cast<size_t>(type) < icons.size() ? type : 0]);
}

void PartnerLooks::showName(Widget& text, const BasePartner& base, int quality) {
    text.setText(base.name + PartnerQuality::getQualityNameEx(quality));
    text.setColor(PartnerQuality::getQualityColor(quality));
}

void PartnerLooks::showIcon(Widget& widget, const std::string& file) {
    Frame picture = file.empty() ? Frame() : engine().pictures.find("res/icon/" + file);
    // Visibility is set either way, so a widget that was hidden for one partner appears again for
    // the next.
    widget.setVisible(picture.texture != nullptr);
    if (picture.texture) widget.setFrame(std::move(picture));
}

void PartnerLooks::showRealm(const LayoutOwner& view, int realm, int stars, const std::string& ending) {
    // A realm without a row gives two empty names, and showIcon hides both widgets.
    const Realm* row = PartnerTables::getCharacterJJBaseInfo(realm, stars);
    showIcon(view.getWidget("iconRealm" + ending), row ? row->icon : "");
    showIcon(view.getWidget("imgRealmName" + ending), row ? row->iconName : "");
}

void PartnerLooks::fillView(Node& picture, const Node& view) {
    const Size own = picture.getSize(), room = view.getSize();
    picture.setPosition(room.width / 2, room.height / 2);
    // The larger ratio wins, so one side may stick out: a picture of 200 by 100 in a room of 300
    // by 300 is scaled by 3 to 600 by 300.
    picture.setScale(std::max(room.width / own.width, room.height / own.height));
}

std::string PartnerLooks::beginningOf(const std::string& text, size_t bytes, std::string_view ending) {
    // A cut inside a character moves on to that character's end. "沈青禾" has 9 bytes in UTF-8: a cut
    // at 4 moves to 6 and leaves "沈青" with the ending.
    size_t end = std::min(bytes, text.size());
    while (end < text.size() && continuesCharacter(text[end])) end++;
    return end < text.size() ? text.substr(0, end).append(ending) : text;
}
