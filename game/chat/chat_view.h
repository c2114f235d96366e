#pragma once

#include "engine/widgets/input.h"
#include "game/chat/model_chat.h"
#include "game/common/tabs.h"
#include "game/stage/base_view.h"

// The chat: what is said to all, to one other and in the sect, and what the player says there. In private a
// plate names whom his words go to.
class ChatView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.chat.ChatView";
    explicit ChatView(Value config = {});
    // Lets the player talk with somebody in private, in the chat that is open or in a new one.
    static void talkTo(int64_t role, const std::string& name);

private:
    void changeChannel(Channel channel);
    void updateView();
    void append(const Value& news);
    void load();
    void showMessages(std::vector<ModelMsg> messages);
    // What stands where nobody has said anything yet.
    std::string invitation() const;
    void showRedPoint();
    void choosePartner();

    Input& getField(Channel channel) const;
    void tidy(Input& field);
    void sendMsg();
    void bindVoice();

    void onCleanup() override;

    Tabs tabs;
    // Whom he talks with here, which only he changes, and what he has begun to write to others.
    Addressee addressee;
    std::map<Addressee, std::string> drafts;
    // The last of the messages that are shown.
    std::vector<ModelMsg> latest;
};
