#include "game/raid/valley/sekkoku_attack_main_view.h"

#include "engine/widgets/scroll_view.h"
#include "game/common/keep_looking.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/red_point.h"
#include "game/raid/valley/sekkoku_attack_friends_view.h"
#include "game/raid/valley/sekkoku_attack_map.h"

SekkokuAttackMainView::SekkokuAttackMainView(Value given) : BaseView(moduleName, std::move(given)) {
    for (const char* sheet : {"SekkokuAttack0", "SekkokuAttackWindows0"}) loadSheet(sheet);
    loadLayout("SekkokuAttackMain");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnFriend",
              [] { createWithMask<SekkokuAttackFriendsView>({}, {.opacity = 220, .popup = true}); });
    setVisible("btnFriend", !isFriends());
    layOutMaps();

    // Nobody is there as long as the server doesn't tell.
    auto told = [this](bool isTold) {
        for (SekkokuAttackMap* map : maps)
            if (isTold) map->setCellsStart();
    };
    auto& friends = model<ModelRaidFriends>();
    if (isFriends()) {
        friends.lookFriends_REQ(config["friendKey"].id(), lifetime().guard(told));
        keepLooking(*this, [] { model<ModelRaidFriends>().lookAgain_REQ(); });
        return;
    }
    listen(friends, ModelRaidFriends::UPDATE_REDPOINT_FORFRIENDS,
           [this](const Value& news) { setVisible("imgRedTip", news["data"].isYes()); });
    auto& raid = model<ModelSekkokuAttack>();
    // Without an answer now they come with the next one.
    listen(raid, ModelSekkokuAttack::VALLEY_TOLD, [told] { told(true); });
    raid.search_REQ(lifetime().guard(told));
    // Who needs help, and what friends have done here.
    keepLooking(*this, [] {
        model<ModelSekkokuAttack>().reload();
        model<ModelRaidFriends>().friendDetails_REQ();
    });
}

void SekkokuAttackMainView::visit(const RaidFriend& host) {
    createWithMask<SekkokuAttackMainView>(Record{{"friendKey", host.friendKey}},
                                          {.opacity = 220, .popup = true});
}

// The valleys lie side by side, each as wide as the screen.
void SekkokuAttackMainView::layOutMaps() {
    auto& scroll = getWidget<ScrollView>("scroll");
    const Size room = scroll.getSize();
    for (const Valley& valley : RaidTables::getBaseDicList()) {
        auto* map = scroll.getContent().add<SekkokuAttackMap>(valley, isFriends(), room);
        map->setPosition(room.width * static_cast<float>(maps.size()), 0);
        maps.push_back(map);
    }
    // The first one stays flush with the left edge.
    scroll.setBounce(false);
    scroll.setScrollHandler([&scroll] { scroll.setBounce(scroll.getContent().getPosition().x < -5); });
    scroll.setContentSize({room.width * static_cast<float>(maps.size()), room.height});
}

// The player has seen how things stand; back from a friend, his own valley shows who else needs help.
void SekkokuAttackMainView::onCleanup() {
    BaseView::onCleanup();
    isFriends() ? model<ModelRaidFriends>().friendDetails_REQ() : model<RaidRedPoint>().initRedPoint(true);
}
