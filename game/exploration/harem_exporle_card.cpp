/*
 * Shows what can be won, deals the cards face down, and lets the player turn them one after
 * another: the first free, the others for a price. mayPick is set when the deal is over and
 * cleared while a request runs, and turned remembers the cards that are used up. The award comes
 * from the server, so a card gets its real face only with the answer, just before it turns.
 */
#include "game/exploration/harem_exporle_card.h"

#include "game/exploration/questions.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/items/prop_show_view.h"
#include "game/stage/rich_text_ex.h"

static constexpr double OPEN = 2.6;

static std::string part(const char* name, int card) {
    return name + std::to_string(card + 1);
}

// It is laid out before the table takes its cards.
HaremExporleCard::HaremExporleCard()
    : BaseView(moduleName),
      cards(*model<ModelExporle>().cards),
      table(*this, (loadLayout("haremExporleCard"), CardTable::find(*this, "card", "front", "back"))) {
    const Value awards = listAwards(cards.awards);
    for (int i = 0; i < CardTable::COUNT; i++) {
        showAward(i, awards[i]);
        setHandle(part("card", i), [this, i] { pick(i); });
    }
    auto* price = getWidget("price").add<RichTextEX>(
        "VIP" + vipLevelForCards(cards.event.row).text() + "花费#e5d996*" +
            Price{RESOURCE_CHONG_ZHI_BI, 0}.getIcon() + "#img*" +
            splitText(cards.event.row["pay"], ':')[2].text() + "可额外获取一次奖励#e5d996",
        26);
    price->setAnchor(0.5f, 0.5f);
    setVisible("price", false);
    setHandle("btnBack", [this] { leave(); });
    table.deal(OPEN, [this] { mayPick = true; });
}

void HaremExporleCard::onCleanup() {
    BaseView::onCleanup();
    // Closing gives up the cards. As long as the model kept them, enter would lead the player back
    // to this table.
    model<ModelExporle>().cards.reset();
}

void HaremExporleCard::showAward(int card, const Value& award) {
    Widget& place = getWidget(part("thing", card));
    place.removeChildren();
    setText(part("label", card), "");
    if (award.isNothing()) return;
    auto thing = PropItem::ofAward(award);
    setText(part("label", card), thing->config["name"]);
    getWidget(part("label", card)).setColor(ItemQuality::getQualityColor(thing->config["quality"]));
    place.addChild(std::move(thing));
}

void HaremExporleCard::pick(int card) {
    if (!mayPick || turned.contains(card)) return;
    if (model<ModelExporle>().cards->isFree) return turn(card);
    askForAnotherCard(cards.event.row, lifetime().guard([this, card] {
        // Checked again, since the question may be answered after another card has been turned or
        // while one is turning.
        if (mayPick && !turned.contains(card)) turn(card);
    }));
}

void HaremExporleCard::turn(int card) {
    mayPick = false;
    isTurning = true;
    setVisible("price", false);
    setVisible("pleaseChooseLabel", true);
    setText("pleaseChooseLabel", "正在翻牌……");
    const bool wasFree = model<ModelExporle>().cards->isFree;
    model<ModelExporle>().reqSExporle([=, this, view = Weak<HaremExporleCard>(this)](const Value& awards) {
        // Who has left sees all the same what he has won.
        if (!view) return awards.isNothing() ? void() : PropShowView::show(awards);
        mayPick = true;
        isTurning = false;
        // The free one is his also when its answer was lost.
        const bool isUnseen = awards.isNothing() && wasFree && !model<ModelExporle>().cards->isFree,
                   isTurned = isUnseen || !awards.isNothing();
        // A paid card whose request brought nothing isn't entered here, so it can be picked again.
        if (isTurned) turned.insert(card);
        setVisible("price", !turned.empty() && turned.size() < CardTable::COUNT);
        setVisible("pleaseChooseLabel", turned.empty());
        setText("pleaseChooseLabel", "请选择一张牌");
        if (!isTurned) return;
        showAward(card, awardSplit(awards)[0]);
        // It must follow showAward, which clears the label when there is no award to show.
        if (isUnseen) setText(part("label", card), "已收进背包");
        table.turn(card);
    });
}

// The free card is his chance, until he has picked it.
void HaremExporleCard::leave() {
    // With a request under way or the free card used, he leaves at once; otherwise he is asked
    // first.
    if (isTurning || !model<ModelExporle>().cards->isFree) return close();
    askToLeaveCards(lifetime().guard([this] { close(); }));
}
