#include "game/friends/friend_option_panel.h"

#include "game/account/model_user.h"
#include "game/chat/chat_view.h"
#include "game/friends/questions.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/stage/views_manager.h"

void FriendOptionPanel::show(const Friend& who, From from) {
    openOverMask(std::make_shared<FriendOptionPanel>(who, from), {.popup = true, .outsideCloses = true});
}

FriendOptionPanel::FriendOptionPanel(const Friend& who, From from) : BaseView(moduleName) {
    loadSheet("friend0");
    loadLayout("friendOption");
    showPerson(*this, who.getPerson());
    auto& friends = model<ModelFriend>();
    const double key = who.roleKey;
    const bool isFromChat = from == From::Chat;
    setVisible("imgGift", friends.findBGiveData(key) == 1);
    // He may leave the player just now.
    listen(friends, ModelFriend::UPDATE_FRIEND_VIEW, [=, this, &friends] {
        if (!isFromChat && !friends.isFriend(key)) closeWithWindows();
    });
    setVisible("labelOnline", !isFromChat);
    setVisible("vip", !isFromChat);
    setText("labelVip", "VIP" + std::to_string(who.vip));
    setText("labelCombat", "战斗力：" + shortNumber(who.combat));
    setVisible("labelOrganize", !isFromChat);
    setText("labelOrganize", "宗门：" + (who.organize.empty() ? "暂无" : who.organize));
    setVisible("btnDelete", !isFromChat);
    setVisible("btnApply", isFromChat);

    // A tap beside the buttons closes, too.
    addWidgetTouchEventListener(getLayout(), [this] { close(); });
    setHandle("btnChat", [this, who] {
        close();
        ChatView::talkTo(who.roleKey, who.name);
    });
    setHandle("btnLineUp", [this, key] {
        model<ModelUser>().serchRoleBattle(key, lifetime().guard([](const Value& answer) {
            if (answer["message"] == 1 && !viewsManager().isOpen(CompetitionRoomBattlePreView::moduleName))
                CompetitionRoomBattlePreView::show(answer);
        }));
    });
    setHandle("btnDelete", [this, &friends, who] {
        askToRemoveFriend(who.name, lifetime().guard([this, &friends, key = who.roleKey] {
            friends.deleteFriend(key);
            close();
        }));
    });
    setHandle("btnApply", [this, &friends, key] {
        friends.applyFriend(key);
        close();
    });
    setHandle("btnBlack", [this, &friends, key] {
        friends.addBlackFriend(key);
        close();
    });
}
