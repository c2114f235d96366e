#include "game/partners/list/character_list_view.h"

#include "engine/widgets/list_view.h"
#include "game/partners/list/character_item.h"
#include "game/partners/model_role.h"

// The tabs from the top, and what each shows.
static const std::vector<std::string> TABS = {"tab_1", "tab_5", "tab_2", "tab_3", "tab_4"};
static constexpr PartnerList::Tab SHOWN[] = {PartnerList::All, PartnerList::Shards, PartnerList::Defence,
                                             PartnerList::Attack, PartnerList::Support};
static constexpr size_t COLUMNS = 2, FIRST_ROWS = 2;
// Not in the same frame.
static constexpr double SOON = 0.05;
// How far a finger that taps may move.
static constexpr float TAP_MOVES = 99.9f;
// As much as lies between two rows lies above the first: each partner grows there when he is touched.
static constexpr float ROW_GAP = 12;

CharacterListView::CharacterListView(Value config) : BaseView(moduleName, std::move(config)) {
    loadLayout("partnerList");
    setHandle("btnClose", [this] { close(); });
    auto& scroll = getWidget<ListView>("layerScroll");
    scroll.setTapDistance(TAP_MOVES);
    scroll.setSpacing(ROW_GAP, ROW_GAP);
    scroll.setScrollHandler([this, &scroll] { setVisible("maskTop", scroll.getPercent().y > 0); });
    tabs.set(*this, TABS, [this](int) { showList(true); });

    // Whoever has come stands among all, and so does he whom shards can make from now on.
    listen(model<ModelRole>(), ModelRole::CHARACTER_LIST_DATA_READY,
           [this](const Value& news) { news["isSecondLook"].isYes() ? listChanges() : showAll(); });
    listen(Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE, [this](const Value& news) {
        showNewPieces();
        const int id = news["baseId"].integer();
        if (model<ModelRole>().canCompound(id) && incomplete.erase(id)) showAll();
    });
    showNewPieces();
    if (model<ModelRole>().listCharacters().empty()) model<ModelRole>().getListMercenary_REQ();
}

void CharacterListView::onCleanup() {
    model<PartnerList>().listClosed();
    BaseView::onCleanup();
}

void CharacterListView::showAll() {
    changing.stop();
    changing = after(SOON, [this] { tabs.getChosen() == 1 ? showList(true) : tabs.choose(1); });
}

void CharacterListView::listChanges() {
    changing.stop();
    changing = after(SOON, [this] { showList(false); });
}

void CharacterListView::showList(bool fromTop) {
    const PartnerList::Tab tab = SHOWN[tabs.getChosen() - 1];
    const PartnerList::Sides sides = model<PartnerList>().filterCharacterList(tab);
    // A row holds two partners. One without any is the line above those who are missing.
    using Row = std::vector<PartnerEntry>;
    std::vector<Row> rows;
    auto add = [&](const std::vector<PartnerEntry>& side) {
        for (size_t i = 0; i < side.size(); i += COLUMNS)
            rows.emplace_back(side.begin() + static_cast<long>(i),
                              side.begin() + static_cast<long>(std::min(i + COLUMNS, side.size())));
    };
    add(sides.a);
    if (!sides.a.empty() || !sides.b.empty()) rows.emplace_back();
    add(sides.b);
    incomplete.clear();
    for (const PartnerEntry& entry : sides.b)
        if (!model<ModelRole>().canCompound(entry.id)) incomplete.insert(entry.id);
    // A window that opens shows its first rows at once and the others a moment later, so that nothing stands
    // still.
    if (!isRunning() && rows.size() > FIRST_ROWS) {
        rows.resize(FIRST_ROWS);
        listChanges();
    }

    auto& list = fillList("layerScroll", rows, [](Cell& cell, const Row& row) {
        cell.setVisible("title", row.empty());
        if (row.empty())
            return cell.setSize({cell.getSize().width, cell.getWidget("title").getSize().height});
        Widget& pair = cell.getWidget("pair");
        float x = 0;
        for (const PartnerEntry& entry : row) {
            auto* item = pair.add<CharacterItem>(entry);
            item->setAnchor(0, 0);
            item->setPosition(x, 0);
            x = pair.getSize().width - item->getSize().width;
        }
    });
    if (fromTop) list.scrollTo(0);
    setVisible("labelNobody", rows.empty());
    showNewPieces();
}

// Who looks at the shards sees what has come.
void CharacterListView::showNewPieces() {
    bool& isNew = model<ModelRole>().hasNewPiece;
    if (SHOWN[tabs.getChosen() - 1] == PartnerList::Shards) isNew = false;
    setVisible("badgeNew", isNew);
}
