/*
 * Pages a horizontal list with two arrow buttons, whose visibility is worked out once at the start
 * and again at each scroll.
 */
#include "game/raid/page_buttons.h"

#include "engine/widgets/list_view.h"

void showPageButtons(LayoutOwner& view, std::string_view name) {
    auto& list = view.getWidget<ListView>(name);
    const auto show = [&view, &list] {
        const bool scrolls = list.getContent().getSize().width > list.getSize().width;
        view.setVisible("btnLeft", scrolls && list.getPercent().x > 0);
        view.setVisible("btnRight", scrolls && list.getPercent().x < 100);
    };
    const auto turn = [&list](float pages) {
        constexpr double SECONDS = 0.35;
        // Turning right passes 1, which moves the content left by one list width: 600 wide, from x
        // 0 to -600.
        list.moveContent(list.getContent().getPosition() - Vec2{pages * list.getSize().width, 0}, SECONDS);
    };
    list.setScrollHandler(show);
    view.setHandle("btnLeft", [turn] { turn(-1); });
    view.setHandle("btnRight", [turn] { turn(1); });
    show();
}
