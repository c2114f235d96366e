/*
 * Holds what the bag opens for a stack, and two windows about a thing. Selling and using both let
 * CountChooser ask for a number, up to the size of the stack, and hand it to ModelProp. BagDetail
 * searches the quality steps of all partners for equipment made from the given piece. BagGainWay
 * lists the sources of a thing that have a point.
 */
#include "game/bag/bag_windows.h"

#include "engine/widgets/list_view.h"
#include "game/common/count_chooser.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/items/recipe.h"
#include "game/items/source_cell.h"
#include "game/partners/partner_tables.h"

#include <algorithm>
#include <map>

// --- Selling and using: the bag follows when the server has agreed.

void BagSale::open(const ModelProp::Entry& stack) {
    CountChooser::choose({.purpose = CountChooser::Purpose::Sell,
                          .thing = stack.row,
                          .count = std::to_string(stack.item.num),
                          .price = Price::of(stack.row["priceString"]),
                          .most = static_cast<double>(stack.item.num),
                          .chosen = [id = stack.item.baseId](int count, const CountChooser::Answer& answer) {
                              // The chooser gets its answer right after the request is made. It
                              // doesn't learn here whether the server agrees.
                              model<ModelProp>().saleProp(id, count);
                              answer(true);
                          }});
}

void BagUseView::open(const ModelProp::Entry& stack) {
    // Worked out now and captured by value, like the id: stack is only a reference, and the choice
    // comes later.
    const bool isBox = itemKindOf(stack.row) == ItemKind::TreasureBox;
    CountChooser::choose(
        {.purpose = CountChooser::Purpose::Use,
         .thing = stack.row,
         .count = std::to_string(stack.item.num),
         .most = static_cast<double>(stack.item.num),
         .chosen = [id = stack.item.baseId, isBox](int count, const CountChooser::Answer& answer) {
             if (isBox)
                 model<ModelProp>().useSomething2_REQ(id, count);
             else
                 model<ModelProp>().useSomething_REQ(id, count);
             answer(true);
         }});
}

// --- What equipment is for

// Whether a piece of gear is that thing, or is made of it, however many steps lie between.
static bool isMadeOf(int gear, int thing, std::map<int, bool>& known) {
    // The entry is made before the materials are looked at, so a recipe that leads back to itself
    // ends here. If 30 is made of 20 and 20 of 10, asking 30 for 10 marks all three true.
    // References into a std::map survive the insertions of the deeper calls. The answers in known
    // hold for one thing only.
    auto [answer, isNew] = known.try_emplace(gear, gear == thing);
    if (!isNew || answer->second) return answer->second;
    for (const Material& material : Material::of(TableMetaHelper::getPropData(gear)))
        if (isMadeOf(material.id, thing, known)) return answer->second = true;
    return false;
}

void BagDetail::open(const Value& row) {
    createWithMask<BagDetail>(row, {.popup = true, .outsideCloses = true});
}

BagDetail::BagDetail(Value row) : BaseView(moduleName, std::move(row)) {
    loadLayout("bagDetails");
    // Shared by all partners, so gear that several steps ask for is worked out once.
    std::map<int, bool> known;
    auto isNeeded = [&](int gear) { return isMadeOf(gear, config["id"].integer(), known); };
    std::vector<const QualityGear*> steps;
    for (const BasePartner* partner : PartnerTables::listBaseCharacters())
        for (const QualityGear* step : PartnerTables::getCharacterQualityInfo(partner->id))
            if (std::ranges::any_of(step->equips, isNeeded)) steps.push_back(step);
    // Stable, so steps of equal quality stay in the order of the partner table.
    std::ranges::stable_sort(steps, {}, &QualityGear::quality);
    fillList("listToget", steps, [](Cell& cell, const QualityGear* step) {
        const BasePartner& partner = PartnerTables::getCharacterData(step->baseId);
        cell.getWidget("partner").add<PropItem>(partner.row)->setPartnerQuality(step->quality);
        cell.setText("labelName", partner.name + PartnerQuality::getQualityNameEx(step->quality));
        cell.getWidget("labelName").setColor(PartnerQuality::getQualityColor(step->quality));
    });
    auto& list = getWidget<ListView>("listToget");
    // The strip at the top shows only once the list has been scrolled away from its start.
    list.setScrollHandler([this, &list] { setVisible("topbg", list.getPercent().y > 0); });
    setVisible("labelNobody", steps.empty());
    setHandle("btnClose", [this] { close(); });
}

// --- Where it is won

void BagGainWay::open(const Value& row) {
    createWithMask<BagGainWay>(row, {.popup = true, .outsideCloses = true});
}

BagGainWay::BagGainWay(Value row) : BaseView(moduleName, std::move(row)) {
    loadSheet("bag0");
    loadLayout("bagToget");
    std::vector<Source> points = Source::of(config);
    // Sources without a point are dropped before the list is filled.
    std::erase_if(points, [](const Source& source) { return !source.point; });
    fillList<SourceCell>("listToget", points, [](SourceCell& cell, const Source& source) {
        cell.show(source, [] {});
        cell.setPicture("icon", source.scene);
    });
    setHandle("btnClose", [this] { close(); });
}
