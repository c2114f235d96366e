/*
 * Shows one player with the buttons to chat, fight, befriend, leave or block him. Where the card
 * was opened from decides which of them are seen. Opened from the friends, it follows the model's
 * news, describes him anew and closes once he is no longer among them; opened from the chat, it
 * keeps what it was given.
 */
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
    for (const char* sheet : {"friend0", "mainScene0"}) loadSheet(sheet);
    loadLayout("friendOption");
    describe(who);
    auto& friends = model<ModelFriend>();
    // The handlers run long after the constructor, when the reference who may be gone, so they
    // copy the key or the whole entry.
    const int64_t key = who.roleKey;
    const bool isFromChat = from == From::Chat;
    // He may leave the player just now, or only go.
    listen(friends, ModelFriend::UPDATE_FRIEND_VIEW, [=, this, &friends] {
        // Somebody from the chat need not be a friend: getFriend() would find nothing, and the
        // card would close at the next news.
        if (isFromChat) return;
        const Friend* now = friends.getFriend(key);
        now ? describe(*now) : closeWithWindows();
    });
    // The chat tells neither the VIP level nor the organize of a speaker, so these labels would
    // show mere defaults.
    setVisible("labelOnline", !isFromChat);
    setVisible("vip", !isFromChat);
    setVisible("labelOrganize", !isFromChat);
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
            // Two quick taps bring two answers; the second finds the preview open and is dropped.
            if (succeeded(answer) && !viewsManager().isOpen(CompetitionRoomBattlePreView::moduleName))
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

// The constructor calls this before it hides labels for the chat, so those are filled all the
// same. Later calls come from the news about friends.
void FriendOptionPanel::describe(const Friend& who) {
    showPerson(*this, who.getPerson());
    setVisible("imgGift", model<ModelFriend>().findBGiveData(who.roleKey) == 1);
    setText("labelVip", who.vip);
    setText("labelCombat", "战斗力：" + shortNumber(who.combat));
    setText("labelOrganize", "宗门：" + (who.organize.empty() ? "暂无" : who.organize));
}
