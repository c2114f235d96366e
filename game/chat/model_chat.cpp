#include "game/chat/model_chat.h"

#include "game/account/model_user.h"

#include <algorithm>

// So many of the earlier messages are kept.
static constexpr size_t MOST_EARLIER = 25;

// --- Messages

std::vector<ModelMsg>* ModelChat::listOf(Channel channel) {
    switch (channel) {
    case Channel::Private:
        return &privateMsgData;
    case Channel::World:
        return &worldMsgData;
    case Channel::Sect:
        return &guildMsgData;
    }
    return nullptr;
}

// What has been pushed meanwhile is newer, and may be among them.
void ModelChat::reqCacheData() {
    if (isCacheKnown) return;
    send("3.2", {}, [this](const Value& answer) {
        if (!succeeded(answer) || std::exchange(isCacheKnown, true)) return;
        std::vector<ModelMsg> world, sect;
        for (const Value& sent : answer["caches"].items()) {
            const ModelMsg message = ModelMsg::received(sent, ++chatMsgIndexId);
            auto isSame = [&](const ModelMsg& one) {
                return one.roleId == message.roleId && one.date == message.date &&
                       one.content == message.content;
            };
            if (message.msgType == Channel::World && std::ranges::none_of(worldMsgData, isSame))
                world.push_back(message);
            if (message.msgType == Channel::Sect && std::ranges::none_of(guildMsgData, isSame))
                sect.push_back(message);
        }
        worldMsgData.insert(worldMsgData.begin(), world.begin(), world.end());
        guildMsgData.insert(guildMsgData.begin(), sect.begin(), sect.end());
        if (worldMsgData.size() > MOST_EARLIER)
            worldMsgData.erase(worldMsgData.begin(), worldMsgData.end() - MOST_EARLIER);
        raise(Event::CHATMESSAGE);
    });
}

void ModelChat::onChat(const Value& push) {
    if (!succeeded(push)) return;
    ModelMsg message = ModelMsg::received(push, ++chatMsgIndexId);
    if (message.msgType == Channel::Private) filePrivate(message);
    if (auto* list = listOf(message.msgType)) list->push_back(message);
    raise(Event::CHATMESSAGE, Record{{"id", message.id}});
}

// The player's own words come back like everybody's. They lie where he said them, and whoever writes to him
// is whom he finds at the next look.
void ModelChat::filePrivate(ModelMsg& message) {
    const double self = model<ModelUser>().getId();
    if (message.roleId != self) {
        message.partner = message.roleId;
        partner = {message.roleId, message.roleName};
        return addPartner(partner);
    }
    message.isRead = true;
    message.partner = partner.role ? partner.role : self;
    if (underWay.empty()) return;
    message.partner = underWay.front().to;
    underWay.erase(underWay.begin());
}

std::vector<ModelMsg> ModelChat::getMessages(const Addressee& with) const {
    std::vector<ModelMsg> messages = *const_cast<ModelChat*>(this)->listOf(with.channel);
    if (with.channel == Channel::Private)
        std::erase_if(messages, [&](const ModelMsg& message) { return message.partner != with.role; });
    return messages;
}

const ModelMsg* ModelChat::getMessage(int id) const {
    for (auto* list : {&worldMsgData, &privateMsgData, &guildMsgData})
        if (auto found = std::ranges::find(*list, id, &ModelMsg::id); found != list->end()) return &*found;
    return nullptr;
}

void ModelChat::markRead(const std::vector<ModelMsg>& shown) {
    for (ModelMsg& message : privateMsgData)
        if (!message.isRead && std::ranges::count(shown, message.id, &ModelMsg::id)) message.isRead = true;
}

bool ModelChat::checkHasNoReadMsg() const {
    return std::ranges::count(privateMsgData, false, &ModelMsg::isRead) > 0;
}

bool ModelChat::checkRoleHasNoReadMsg(double role) const {
    return std::ranges::any_of(privateMsgData,
                               [=](auto& message) { return message.partner == role && !message.isRead; });
}

// --- Saying something

void ModelChat::sendChatMsg(const Addressee& to, const std::string& text, Done done) {
    const int number = ++lastSent;
    if (to.channel == Channel::Private) underWay.push_back({number, to.role});
    askAgain("3.0",
             Record{{"chatType", static_cast<int>(to.channel)}, {"message", text}, {"targetKey", to.role}},
             {}, [=, this, done = std::move(done)](bool succeeded) {
                 if (!succeeded)
                     std::erase_if(underWay, [=](const Sent& one) { return one.number == number; });
                 if (done) done(succeeded);
             });
}

void ModelChat::coolDown(Channel channel) {
    bool& isCooling = channel == Channel::Private ? isInPrivateCDtime : isInWorldCDtime;
    isCooling = true;
    after(COOLDOWN, [&isCooling] { isCooling = false; });
}

// --- What the chat shows

void ModelChat::choose(Channel channel) {
    chatType = channel;
    raise(CHOSEN);
}

void ModelChat::addPartner(const Partner& who) {
    if (std::ranges::find(partners, who.role, &Partner::role) == partners.end()) partners.push_back(who);
}

void ModelChat::removeRole(double role) {
    std::erase_if(partners, [=](const Partner& one) { return one.role == role; });
}

void ModelChat::talkTo(const Partner& who) {
    addPartner(who);
    partner = who;
    choose(Channel::Private);
}
