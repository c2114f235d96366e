/*
 * Draws the month's days as SignItem cells, each from the state that SignDays works out, and turns
 * a tap into a sign-in or a hint about the VIP level. A cell holds the state it was drawn with, so
 * the view fills the list again after a sign-in, at midnight and when the VIP level rises.
 */
#include "game/rewards/sign.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/rewards/sign_days.h"
#include "game/rewards/sign_tips_view.h"
#include "game/stage/effect_mgr.h"
#include "game/text/texts.h"

#include <ranges>

static constexpr const char* SOUND = "res/sound/normalSound/qiandao.mp3";
static constexpr int PURPLE_LIGHT = 2;

// One day of the month.
class SignItem : public Cell {
public:
    using Cell::Cell;

    void show(int day) {
        // Only the first award of the row is shown.
        const Value row = SignDays::rowOf(day), award = awardSplit(row["signSomething"])[0];
        const SignDays::State state = SignDays::stateOf(day);
        const int vipLevel = SignDays::vipLevelOf(day);
        auto thing = PropItem::ofAward(award);
        getWidget("thing").addChild(thing);
        setText("labelDay", "第" + std::to_string(day) + "天");
        ItemQuality::showName(getWidget("labelName"), thing->config);
        setVisible("imageVip", vipLevel > 0);
        // The level is part of the picture's name: level 2 needs denglu_vip_2.png.
        if (vipLevel > 0) setPicture("imageVip", "#signin/denglu_vip_" + std::to_string(vipLevel) + ".png");
        setVisible("dimming", state == SignDays::Taken || state == SignDays::NeedsVip);
        setVisible("stamp", state == SignDays::Taken);
        setVisible("today", state == SignDays::Open || state == SignDays::OpenAgain);

        // These days get no tap handler, and their thing keeps its tips. On the others a tap
        // belongs to the day, so the tips go off.
        if (state == SignDays::Ahead || state == SignDays::Taken) return;
        thing->setTipsEnabled(false);
        thing->setClickEffectEnabled(state != SignDays::NeedsVip);
        if (state == SignDays::Open) thing->loadEffect(PURPLE_LIGHT);
        if (state == SignDays::OpenAgain) EffectMgr::playForever(getWidget("thing"), "effect_juqingwenzi");
        setHandle([this, state, vipLevel] {
            if (state == SignDays::NeedsVip) return SignTipsView::show(vipLevel);
            setVisible("dimming", true);
            // The day is dimmed while the request runs, and the answer lifts that whether it
            // succeeded or not. The guard ties the answer to the cell's lifetime, as the list may
            // be filled anew before it comes.
            model<ModelUser>().sendSign(lifetime().guard([this](bool) { setVisible("dimming", false); }));
        });
    }
};

Sign::Sign(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("signin0");
    loadLayout("signin");
    ownSound(SOUND);
    setHandle("Button_3", [this] { close(); });
    auto& list = getWidget<ListView>("containerSV");
    list.setScrollHandler([this, &list] { setVisible("topbg", list.getPercent().y > 0); });
    updateList();
    // Comes after updateList, because it reads the number of items.
    showToday();
    // Also at midnight, without a sound.
    listen(Event::DAY_SIGN_SUC, [this](const Value& news) {
        if (news.has("responseData")) engine().audio->playSound(SOUND);
        updateList();
    });
    // A new level may open today's reward once more.
    listen(Event::VIP_LEVEL_UP, [this] { updateList(); });
    listen(Event::PROSHOWCLOSE, [this] { checkVIPTips(); });
}

void Sign::updateList() {
    setText("lab_day", "已签到" + std::to_string(SignDays::getTaken()) + "天");
    // The end of iota is left out, hence the 1 added: 30 days give 1 to 30.
    fillList<SignItem>("containerSV", std::views::iota(1, SignDays::getCount() + 1));
}

// Late in the month it lies below what is in sight.
void Sign::showToday() {
    constexpr double SECONDS = 0.4;
    auto& list = getWidget<ListView>("containerSV");
    // Items count from 0, so five days taken give index 5, which is day 6. With all 30 taken the
    // last item, 29, is shown, and an empty list gives -1 and no scrolling.
    const int last = list.getItemCount() - 1, today = std::min(SignDays::getTaken(), last);
    if (today >= 0) list.showItem(today, SECONDS);
}

// Whoever has just taken today's reward hears what would double it.
void Sign::checkVIPTips() {
    // The count has moved on by now: after day 5 is taken, getTaken gives 5, the day just taken.
    const int today = SignDays::getTaken();
    if (SignDays::stateOf(today) == SignDays::NeedsVip) SignTipsView::show(SignDays::vipLevelOf(today));
}
