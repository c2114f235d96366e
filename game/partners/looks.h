#pragma once

#include "game/partners/partner.h"
#include "game/stage/layout_owner.h"

struct BasePartner;

// How every window shows the same of a partner.
namespace PartnerLooks {

// Metal, wood, water, fire and earth as a character for small badges, and as a large sign.
std::string elementGlyph(int category);
std::string elementSign(int category);
// Defence, attack, support.
std::string typeIcon(int type);

// "沈青禾 +2" in the colour of the quality.
void showName(Widget& text, const BasePartner& base, int quality);
// A picture of res/icon/, or nothing where there is none of that name.
void showIcon(Widget& widget, const std::string& file);
// The sign and the name of a realm in the widgets "iconRealm" and "imgRealmName", or those of such a name and
// an ending. The first realm has none.
void showRealm(const LayoutOwner& view, int realm, int stars, const std::string& ending = "");

// Makes a picture in the middle of a view so large that it fills it, and keeps its shape.
void fillView(Node& picture, const Node& view);

// As much of a text as stands in so many bytes, no character cut, and an ending where something is missing.
std::string beginningOf(const std::string& text, size_t bytes, std::string_view ending);

} // namespace PartnerLooks
