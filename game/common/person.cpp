#include "game/common/person.h"

#include "game/common/head_item.h"
#include "game/text/time_util.h"

#include <algorithm>

std::string presenceOf(const Person& person) {
    return person.away ? "离线" + TimeUtil::formatWordShortTime(std::max(0.0, *person.away)) : "在线";
}

bool Person::operator==(const Person& other) const {
    return avatar == other.avatar && name == other.name && level == other.level &&
           presenceOf(*this) == presenceOf(other);
}

void showPerson(const LayoutOwner& row, const Person& person) {
    constexpr Color HERE{26, 224, 50}, AWAY{0xa0, 0x98, 0x88};
    if (Node* place = row.findWidget("head")) {
        place->removeChildren();
        auto* head = place->addChild(HeadItem::ofPlayer(person.avatar));
        head->setScale(place->getSize().height / HeadItem::SIDE);
    }
    auto write = [&](const char* name, const std::string& text) {
        if (row.findWidget(name)) row.setText(name, text);
    };
    write("labelName", person.name);
    write("labelLevel", "Lv." + std::to_string(person.level));
    write("labelOnline", presenceOf(person));
    if (row.findWidget("labelOnline")) row.getWidget("labelOnline").setColor(person.away ? AWAY : HERE);
}
