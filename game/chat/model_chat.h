#pragma once

#include "game/chat/model_msg.h"
#include "game/link/model.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// What players say to each other, and with whom the player talks in private.
class ModelChat : public Model {
public:
    ModelChat();
    // Raised when another channel or another partner was chosen.
    static constexpr News CHOSEN{"CHOSEN"};

    // --- Messages, oldest first. CHATMESSAGE tells of each new one by its "id", and without one of those
    // that were written before the player came.

    void reqCacheData();
    // The server has told of the latter.
    bool isKnown() const { return isCacheKnown; }
    void onChat(const Value& push);
    // What was said in a channel; in private with that role.
    std::vector<ModelMsg> getMessages(const Addressee& with) const;
    const std::vector<ModelMsg>& getWorldMsgData() const { return messages.at(Channel::World); }
    // That one, or nothing.
    const ModelMsg* getMessage(int id) const;
    // The player has seen them.
    void markRead(const std::vector<ModelMsg>& shown);
    // Whether somebody has written to the player in private that he hasn't seen, or that role has.
    bool checkHasNoReadMsg() const;
    bool checkRoleHasNoReadMsg(int64_t role) const;

    // --- Saying something

    // The server tells it to everybody who hears it, also to the player. `done` hears whether it has taken
    // it: without an answer that isn't known, and the words may still come.
    void sendChatMsg(const Addressee& to, const std::string& text, Done done = {});
    // After what he typed the player waits for a moment. World and sect share theirs.
    static constexpr int COOLDOWN = 3;
    void coolDown(Channel channel);
    bool isInCDtime(Channel channel) const {
        return channel == Channel::Private ? isInPrivateCDtime : isInWorldCDtime;
    }

    // --- What the chat shows, also when it is opened again

    Channel getChannel() const { return chatType; }
    void choose(Channel channel);
    // Whom the player talks with in private. His number is 0 while there is nobody.
    struct Partner {
        int64_t role = 0;
        std::string name;
    };
    const Partner& getPartner() const { return partner; }
    // Everybody whom he could talk with.
    const std::vector<Partner>& getPartners() const { return partners; }
    void addPartner(const Partner& who);
    void removeRole(int64_t role);
    // Turns to somebody in private.
    void talkTo(const Partner& who);

private:
    void filePrivate(ModelMsg& message);

    Channel chatType = Channel::World;
    Partner partner;
    std::vector<Partner> partners;
    // Who was taken off that list after they had talked isn't listed again because he writes.
    std::set<int64_t> removed;
    std::map<Channel, std::vector<ModelMsg>> messages{
        {Channel::Private, {}}, {Channel::World, {}}, {Channel::Sect, {}}};
    int chatMsgIndexId = 0;
    bool isCacheKnown = false;
    bool isInWorldCDtime = false, isInPrivateCDtime = false;
    // Private words that are still to come back, which won't say whom they are for.
    struct Sent {
        int number;
        int64_t to;
        std::string text;
    };
    std::vector<Sent> underWay;
    int lastSent = 0;
};
