/*
 * Maps names to functions that each put one view, window or control on the running stage, so a
 * caller can show them one by one. Those that open themselves are called directly, while bare
 * controls go through place, which centres them on the top layer.
 */
#include "tests/support/unopened.h"

#include "engine/engine.h"
#include "game/arts/xinfa_view.h"
#include "game/bag/bag_windows.h"
#include "game/battle/motion/fight_role.h"
#include "game/common/skeleton_view.h"
#include "game/data/table_meta_helper.h"
#include "game/equipment/pt_button_hor_change.h"
#include "game/exchanges/questions.h"
#include "game/exchanges/res_exchange_view.h"
#include "game/shops/questions.h"
#include "game/stage/alert_common_view.h"
#include "game/stage/views_manager.h"
#include "game/story/play_story.h"
#include "game/story/refine.h"
#include "game/story/self_dialog.h"

static void place(const std::shared_ptr<Node>& control) {
    const Size screen = engine().stage.getSize();
    control->setAnchor(0.5f, 0.5f);
    control->setPosition(screen.width / 2, screen.height / 2);
    viewsManager().addToTop(control);
}

// Built at the first call and shared afterwards; building it opens nothing, as the work waits
// inside the functions. They need an engine whose stage is ready.
const std::map<std::string, std::function<void()>>& unopened() {
    static const std::map<std::string, std::function<void()>> all = {
        {"AlertCommonView",
         [] {
             AlertCommonView::confirm("#common/common_icon_xiaoxingxing.png", 50, "购买体力", "是否购买?");
         }},
        {"BagGainWay", [] { BagGainWay::open(TableMetaHelper::getPropData(1101)); }},
        {"askToExchange", [] { askToExchange(RESOURCE_TI_LI, [] {}); }},
        {"askToExchangeGoods",
         [] {
             // The result is dereferenced at once, so this row has to yield goods at place 0.
             const Value row = TableMetaHelper::getRow(DIC_MALL_OUTFIT_CONFIG, "1", "mallType");
             askToExchangeGoods(*Goods::ofRow(row, 0), [] {});
         }},
        {"Refine", [] { place(std::make_shared<Refine>()); }},
        {"FightRole",
         [] {
             // Static, so the fighter outlives this call as the figure on the stage does; opening
             // it again reuses the same one.
             static Fighter pursuer;
             pursuer.anim = "harem_lumei";
             // Loaded before the figure is made, so that frames of this sheet can be found by
             // then.
             engine().pictures.loadSheet("ui/fight3");
             auto figure = std::make_shared<FightRole>(pursuer);
             figure->showZhuijiFlag();
             place(figure);
         }},
        {"ResExchangeView",
         [] {
             openOverMask(std::make_shared<ResExchangeView>("掌柜愿拿百两黄金换你的旧剑", [] {}),
                          {.popup = true});
         }},
        {"PTButtonHorChange", [] { place(std::make_shared<PTButtonHorChange>(1, [](int) {})); }},
        {"SelfDialog",
         [] {
             auto box = std::make_shared<SelfDialog>(SelfDialog::PORTRAIT);
             place(box);
             // Runs once the box is on the stage. The story needs at least one line, since front()
             // takes it unchecked.
             box->initialize(storyLines(OPENING_STORY).front());
         }},
        {"SkeletonView",
         [] {
             open<SkeletonView>(Record{{"anim", "harem_lumei"}});
         }},
        {"XinfaAdditionView", [] { popup<XinfaAdditionView>(); }},
    };
    return all;
}
