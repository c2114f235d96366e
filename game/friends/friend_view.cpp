/*
 * Shows the model's friends, applications, presents and blocked players behind four tabs. A change
 * of tab, the model's news and a rise in VIP level all lead to refresh(), which sets the counter
 * and the red point and then hands the chosen list to show(), together with the function that
 * fills one of its rows. The view keeps no entries of its own, only the tab; taps in the rows go
 * to the model or open the card of a friend.
 */
#include "game/friends/friend_view.h"

#include "engine/widgets/list_view.h"
#include "game/common/keep_looking.h"
#include "game/friends/add_all_friend_panel.h"
#include "game/friends/add_friend_panel.h"
#include "game/friends/friend_option_panel.h"
#include "game/stage/alert_view.h"
#include "game/stage/rich_text_ex.h"
#include "game/text/game_color.h"
#include "game/text/time_util.h"

#include <ranges>

// LISTS and EMPTY follow the order of Tab, as do the buttons given to tabs.set(). A new tab needs
// its entry at the same place in each of them.
static constexpr const char* LISTS[] = {"listFriends", "listApplys", "listDiary", "listBlack"};
static constexpr const char* EMPTY[] = {"还没有好友，去认识几位吧", "没有新的好友申请", "还没有收到礼物",
                                        "黑名单是空的"};

FriendView::FriendView(Value given) : BaseView(moduleName, std::move(given)) {
    for (const char* sheet : {"friend0", "mainScene0"}) loadSheet(sheet);
    loadLayout("friend");
    setHandle("btnClose", [this] { close(); });
    // The list itself has moved by 10 then.
    getWidget<ListView>("listFriends").setTapDistance(22);
    setHandle("btnAdd", [] { popup<AddFriendPanel>(); });
    setHandle("btnAddAll", [] { popup<AddAllFriendPanel>(); });
    tabs.set(*this, {"btnFriend", "btnApply", "btnDiary", "btnBlackList"}, [this](int) { refresh(); });
    listen(model<ModelFriend>(), ModelFriend::UPDATE_FRIEND_VIEW, [this] { refresh(); });
    // The counter shows the friend limit, which is read again once the VIP level has risen.
    listen(Event::VIP_LEVEL_UP, [this] { refresh(); });
    // Who comes and goes, or has left the player.
    keepLooking(*this, [] { model<ModelFriend>().reqFriendData(); });
}

void FriendView::refresh() {
    const auto& model = ::model<ModelFriend>();
    setText("LabelFriendNum", "好友数量：" + std::to_string(model.getFriends().size()) + "/" +
                                  std::to_string(ModelFriend::getFriendLimit()));
    // This must come before the switch, whose cases all return: the red point is to be right
    // whichever tab is chosen.
    tabs.setRedVisible(Applys, !model.getApplys().empty());
    switch (tabs.getChosen()) {
    case Friends:
        return show(model.getFriends(), showFriend);
    case Applys:
        return show(model.getApplys(), showApply);
    case Diary:
        return show(model.getDiary(), showHandsel);
    case BlackList:
        return show(model.getBlackList(), showBlack);
    }
}

// Every list stands upside down: what came last is on top.
template <class Entry>
void FriendView::show(const std::vector<Entry>& entries, void (*showEntry)(Cell&, const Entry&)) {
    // Tabs count from 1, the arrays from 0. For Diary, which is 3, chosen is 2: listDiary is shown
    // and the other three are hidden.
    const size_t chosen = static_cast<size_t>(tabs.getChosen() - 1);
    // Comparing the pointers is enough, as list is itself taken from LISTS.
    for (const char* list : LISTS) setVisible(list, list == LISTS[chosen]);
    // Before the model is known, an empty list doesn't mean that there is nobody, so the label
    // stays blank.
    setText("labelEmpty", entries.empty() && model<ModelFriend>().isKnown() ? EMPTY[chosen] : "");
    // The entries are only viewed backwards; the model's own order stays as it is. Friend and
    // Handsel both need a getKey(), which tells the rows apart.
    fillList(LISTS[chosen], entries | std::views::reverse, showEntry, &Entry::getKey);
}

// --- Rows

static void showRole(Cell& cell, const Friend& one) {
    showPerson(cell, one.getPerson());
    cell.setText("labelCombat", "战斗力：" + shortNumber(one.combat));
    // Friends, applications and blocked players share this function, but a row may lack these two
    // labels, so they are looked for first.
    if (cell.findWidget("labelVip")) cell.setText("labelVip", one.vip);
    if (cell.findWidget("labelOrganize"))
        cell.setText("labelOrganize", "宗门：" + (one.organize.empty() ? "暂无" : one.organize));
}

// Just one of the two gift buttons is seen: btnGive until the model has 1 for this friend, then
// btnGiven, which only answers with a message.
void FriendView::showFriend(Cell& cell, const Friend& one) {
    showRole(cell, one);
    auto& friends = model<ModelFriend>();
    const int64_t key = one.roleKey;
    const bool isGiven = friends.findGiveData(key) == 1;
    cell.setVisible("btnGive", !isGiven);
    cell.setVisible("btnGiven", isGiven);
    cell.setHandle("btnGive", [&friends, key] { friends.givePresent(key); });
    // The test goes by key, so only the row whose present is under way rests.
    cell.restWhile({"btnGive"}, friends, [&friends, key] { return friends.isGiving(key); });
    cell.setHandle("btnGiven", [] { AlertView::showMessage("已赠送过了"); });
    // By the time of the tap the model's list may have changed, so the handler keeps a copy of the
    // entry.
    cell.setHandle([one] { FriendOptionPanel::show(one, FriendOptionPanel::From::Friends); });
}

void FriendView::showApply(Cell& cell, const Friend& one) {
    showRole(cell, one);
    // Nobody tells whether he is here.
    cell.setVisible("labelOnline", false);
    auto& friends = model<ModelFriend>();
    const int64_t key = one.roleKey;
    cell.setHandle("btnAccept", [&friends, key] { friends.handlerApply(key, true); });
    cell.setHandle("btnRefuse", [&friends, key] { friends.handlerApply(key, false); });
    // Both buttons rest together, so that somebody who is just being accepted can't be refused as
    // well.
    cell.restWhile({"btnAccept", "btnRefuse"}, friends, [&friends, key] { return friends.isDeciding(key); });
}

void FriendView::showHandsel(Cell& cell, const Handsel& gift) {
    // From milliseconds to seconds: 90000 becomes 90.
    cell.setText("labelTime", TimeUtil::getComNameTime(gift.handselTime / 1000));
    // The giver, the fixed words and the present each have their own colour, which takes a
    // RichText of three parts.
    auto line = std::make_shared<RichText>(TextStyle{.size = 24, .outlineWidth = 1});
    line->addText(gift.fromName, HEX2RGB(color::_1ae032));
    line->addText("赠送给你", HEX2RGB(color::_e5d996));
    line->addText(gift.getThing(), HEX2RGB(color::_f9970a));
    showLine(cell.getWidget("line"), std::move(line));
}

void FriendView::showBlack(Cell& cell, const Friend& one) {
    showRole(cell, one);
    auto& friends = model<ModelFriend>();
    const int64_t key = one.roleKey;
    cell.setHandle("btnRemove", [&friends, key] { friends.removeBlackFriend(key); });
    cell.restWhile({"btnRemove"}, friends, [&friends, key] { return friends.isPardoning(key); });
}
