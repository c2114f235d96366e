/*
 * Lists the players whom the server recommends and sends applications to one of them or to all.
 * The constructor listens for the model's news before it asks for the first batch, and refresh()
 * then draws whatever the model holds.
 */
#include "game/friends/add_all_friend_panel.h"

#include "game/friends/model_friend.h"
#include "game/stage/interaction.h"

#include <algorithm>

// How long btnExChange rests after a tap, so that quick taps don't ask for batch after batch.
static constexpr double BETWEEN_BATCHES = 0.8;

AddAllFriendPanel::AddAllFriendPanel(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("addAllFriend");
    auto& friends = model<ModelFriend>();
    setHandle("btnClose", [this] { close(); });
    setHandle("btnApplyAll", [this, &friends] {
        friends.applyAll();
        close();
    });
    setHandle("btnExChange", [this, &friends] {
        interaction::cooldown(&getWidget("btnExChange"), BETWEEN_BATCHES);
        friends.reqRecommendData();
    });
    listen(model<ModelFriend>(), ModelFriend::UPDATE_RECOMMEND_FRIEND_VIEW, [this] { refresh(); });
    friends.reqRecommendData();
}

// Rows stand upside down. In whole ones the earlier is on the left; one that is left over ends the last row.
void AddAllFriendPanel::refresh() {
    std::vector<Friend> shown = model<ModelFriend>().getRecommends();
    std::ranges::reverse(shown);
    // Four players A B C D are reversed to D C B A, and swapping the pairs makes C D A B. The even
    // count also keeps i + 1 inside the list.
    if (shown.size() % 2 == 0)
        for (size_t i = 0; i < shown.size(); i += 2) std::swap(shown[i], shown[i + 1]);
    fillList(
        "renderPanel", shown,
        [](Cell& cell, const Friend& one) {
            showPerson(cell, one.getPerson());
            // Nobody tells whether he is here.
            cell.setVisible("labelOnline", false);
            cell.setText("labelVip", one.vip);
            auto& friends = model<ModelFriend>();
            // The handlers outlive this call and the local list behind one, so they keep a copy of
            // the key.
            const int64_t key = one.roleKey;
            cell.setHandle("btnApply", [&friends, key] { friends.applyFriend(key); });
            cell.restWhile({"btnApply"}, friends, [&friends, key] { return friends.isApplying(key); });
        },
        &Friend::roleKey);
    setVisible("labelNobody", shown.empty());
}
