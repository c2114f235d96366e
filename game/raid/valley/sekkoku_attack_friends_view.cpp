/*
 * Lists the friends in a window over the valley and redraws when their model raises its news. The
 * constructor listens before it asks, so that an answer can't be missed. Choosing a friend opens
 * his valley and closes this window.
 */
#include "game/raid/valley/sekkoku_attack_friends_view.h"

#include "game/raid/model_raid_friends.h"
#include "game/raid/valley/sekkoku_attack_main_view.h"

SekkokuAttackFriendsView::SekkokuAttackFriendsView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("SekkokuAttackFriends");
    setHandle("btnClose", [this] { close(); });
    auto& friends = model<ModelRaidFriends>();
    listen(friends, ModelRaidFriends::UPDATE_REDPOINT_FORFRIENDS, [this] { showFriends(); });
    // The valley below goes on asking.
    friends.friendDetails_REQ();
}

void SekkokuAttackFriendsView::showFriends() {
    const auto& friends = model<ModelRaidFriends>();
    setText("labelHelps", "今日还可帮好友镇压此次数:" + std::to_string(friends.getCanHelpingCount()));
    // The count above is renewed at each news, the rows only when something about the friends
    // differs. At first `shown` holds no value, which differs even from an empty list, so
    // labelEmpty is set then too.
    if (shown == friends.getFriends()) return;
    shown = friends.getFriends();
    setVisible("labelEmpty", shown->empty());
    fillList("scroll", *shown, [this](Cell& row, const RaidFriend& one) { showFriend(row, one); });
}

void SekkokuAttackFriendsView::showFriend(Cell& row, const RaidFriend& one) {
    showPerson(row, one.person);
    for (auto [name, count] : {std::pair{"haves", one.haves},
                               {"explores", one.explores},
                               {"defends", one.defends},
                               {"onece", one.onece},
                               {"twoce", one.twoce}})
        row.setText(name, count);
    row.setVisible("robbed", one.onece > 0);
    row.setVisible("disheartened", one.twoce > 0);
    // A single sign stands at the edge.
    if (one.onece == 0) row.getWidget("disheartened").setPosition(row.getWidget("robbed").getPosition());
    // `one` is captured as a copy, because the list that it refers to is replaced when the friends
    // change.
    row.setHandle("btnVisit", [this, one] {
        SekkokuAttackMainView::visit(one);
        close();
    });
}
