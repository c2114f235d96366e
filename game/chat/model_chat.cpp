/*
 * Keeps the messages of the three channels and decides to whom each private one belongs. Messages
 * come in through onChat one by one, or through reqCacheData, which merges the server's memory
 * with what is already here. sendChatMsg adds nothing to the lists: the player's words appear when
 * the server pushes them back, and filePrivate then uses underWay to find their addressee. Views
 * learn of changes through CHATMESSAGE and CHOSEN, and the state is set before these are raised.
 */
#include "game/chat/model_chat.h"

#include "game/account/model_user.h"

#include <algorithm>
#include <ranges>
#include <string_view>
#include <tuple>
#include <unordered_set>

// So many of the earlier messages are kept.
static constexpr size_t MOST_EARLIER = 25;

// Who is out of his sect doesn't read on there, nor in the next one.
ModelChat::ModelChat() {
    listen(Event::GUILD_EXIT_GUILD, [this] {
        // This is emptied before another channel is chosen, so that whoever hears CHOSEN no longer
        // finds the old messages.
        messages[Channel::Sect].clear();
        if (chatType == Channel::Sect) choose(Channel::World);
    });
}

// --- Messages

// Who has said something, when and what, which tells a message again.
using Words = std::tuple<int64_t, std::string_view, std::string_view>;
// The key only points into the message's own strings, so it holds no longer than they stay
// unchanged.
static Words wordsOf(const ModelMsg& message) {
    return {message.roleId, message.date, message.content};
}

// After a lost line it fills the gap. What is pushed meanwhile is newer, and may be among them.
void ModelChat::reqCacheData() {
    // Messages numbered above this arrived while the request was under way. At the first load it
    // is 0, so all that is already here counts as newer than the cache.
    const int last = isCacheKnown ? chatMsgIndexId : 0;
    send("3.2", {}, [this, last](const Value& answer) {
        if (!succeeded(answer)) return;
        isCacheKnown = true;
        for (const Channel channel : {Channel::World, Channel::Sect}) {
            std::vector<ModelMsg> remembered, &said = messages[channel];
            for (const Value& sent : answer["caches"].items()) {
                // The caches are gone through once for each channel, and each pass uses up
                // numbers, so they rise with gaps.
                ModelMsg message = ModelMsg::received(sent, ++chatMsgIndexId);
                if (message.msgType == channel) remembered.push_back(std::move(message));
            }
            // A multimap, because somebody may say the same thing twice within one second: each
            // known message then takes just one of the equal entries.
            std::multimap<Words, size_t> wanted;
            for (size_t i = 0; i < remembered.size(); i++) wanted.emplace(wordsOf(remembered[i]), i);
            std::erase_if(said, [&](const ModelMsg& known) {
                const auto found = wanted.lower_bound(wordsOf(known));
                if (found == wanted.end() || found->first != wordsOf(known)) return false;
                const size_t at = found->second;
                // The entry has to go before the next line overwrites the strings its key points
                // to.
                wanted.erase(found);
                // The known one replaces the server's copy, so its number, isRead and partner
                // survive.
                remembered[at] = known;
                return true;
            });
            // With last = 40 and 39, 40 and 43 left unmatched, the cached ones go in between 40
            // and 43.
            auto newer = std::ranges::find_if(said, [=](const ModelMsg& one) { return one.id > last; });
            said.insert(newer, remembered.begin(), remembered.end());
        }
        auto& world = messages[Channel::World];
        // Only the world channel is cut, and only here: of 30 messages the first 5 go. Pushes may
        // let it grow beyond that again.
        if (world.size() > MOST_EARLIER) world.erase(world.begin(), world.end() - MOST_EARLIER);
        raise(Event::CHATMESSAGE);
    });
}

void ModelChat::onChat(const Value& push) {
    if (!succeeded(push)) return;
    ModelMsg message = ModelMsg::received(push, ++chatMsgIndexId);
    // Filing comes first, since the list gets a copy and would miss the partner and isRead set
    // there.
    if (message.msgType == Channel::Private) filePrivate(message);
    if (auto said = messages.find(message.msgType); said != messages.end()) said->second.push_back(message);
    raise(Event::CHATMESSAGE, Record{{"id", message.id}});
}

// The player's own words come back like everybody's. They lie where he said them, and whoever writes to him
// is whom he finds at the next look.
void ModelChat::filePrivate(ModelMsg& message) {
    const int64_t self = model<ModelUser>().getId();
    if (message.roleId != self) {
        message.partner = message.roleId;
        partner = {message.roleId, message.roleName};
        if (!removed.contains(partner.role)) addPartner(partner);
        return;
    }
    message.isRead = true;
    // Unless a waiting entry says otherwise, they belong to the present partner, or to the player
    // himself while there is none.
    message.partner = partner.role ? partner.role : self;
    // If "hi" to 7 and "ok" to 9 are waiting and "ok" comes back, it is filed under 9 and "hi"
    // goes on waiting.
    if (underWay.empty()) return;
    // Some may never come, so the words themselves say which these are.
    auto sent = std::ranges::find(underWay, message.content, &Sent::text);
    // No waiting text is the same, so the oldest entry is taken.
    if (sent == underWay.end()) sent = underWay.begin();
    message.partner = sent->to;
    underWay.erase(sent);
}

std::vector<ModelMsg> ModelChat::getMessages(const Addressee& with) const {
    const std::vector<ModelMsg>& all = messages.at(with.channel);
    if (with.channel != Channel::Private) return all;
    std::vector<ModelMsg> said;
    std::ranges::copy_if(all, std::back_inserter(said),
                         [&](const ModelMsg& message) { return message.partner == with.role; });
    return said;
}

// The pointer leads into the channel's list, so it must not be kept: the next message or a merge
// may move what it points to.
const ModelMsg* ModelChat::getMessage(int id) const {
    // Mostly it is the latest.
    for (auto& [channel, said] : messages)
        for (const ModelMsg& message : said | std::views::reverse)
            if (message.id == id) return &message;
    return nullptr;
}

void ModelChat::markRead(const std::vector<ModelMsg>& shown) {
    // The check is true while something is unread, so this leaves early when there is nothing to
    // mark.
    if (!checkHasNoReadMsg()) return;
    // What is shown are copies, so the numbers lead back to the kept messages.
    std::unordered_set<int> seen;
    for (const ModelMsg& message : shown) seen.insert(message.id);
    for (ModelMsg& message : messages[Channel::Private])
        if (seen.contains(message.id)) message.isRead = true;
}

bool ModelChat::checkHasNoReadMsg() const {
    return std::ranges::count(messages.at(Channel::Private), false, &ModelMsg::isRead) > 0;
}

bool ModelChat::checkRoleHasNoReadMsg(int64_t role) const {
    return std::ranges::any_of(messages.at(Channel::Private), [=](const ModelMsg& message) {
        return message.partner == role && !message.isRead;
    });
}

// --- Saying something

void ModelChat::sendChatMsg(const Addressee& to, const std::string& text, Done done) {
    const int number = ++lastSent;
    const bool isPrivate = to.channel == Channel::Private;
    if (isPrivate) {
        // Noted before it is sent, so that the words find their entry even if they come back ahead
        // of the answer.
        underWay.push_back({number, to.role, text});
        // Somebody else may have written meanwhile.
        if (auto who = std::ranges::find(partners, to.role, &Partner::role); who != partners.end())
            partner = *who;
    }
    auto tell = [done = std::move(done)](bool isSaid) {
        if (done) done(isSaid);
    };
    sendOnce(
        "3.0",
        Record{{"chatType", static_cast<int>(to.channel)},
               {"message", text},
               {"targetKey", isPrivate ? to.role : partner.role}},
        [=, this](const Value& answer) {
            // Refused words won't come back, and their entry could claim later ones. It is found
            // by number, as the same text may be waiting twice. The last callback leaves the entry
            // alone.
            if (!succeeded(answer))
                std::erase_if(underWay, [=](const Sent& one) { return one.number == number; });
            tell(succeeded(answer));
        },
        [tell] { tell(false); });
}

void ModelChat::coolDown(Channel channel) {
    bool& isCooling = channel == Channel::Private ? isInPrivateCDtime : isInWorldCDtime;
    isCooling = true;
    // The reference is bound to the member itself, not to a local, so it still holds when the time
    // is up.
    after(COOLDOWN, [&isCooling] { isCooling = false; });
}

// --- What the chat shows

void ModelChat::choose(Channel channel) {
    chatType = channel;
    raise(CHOSEN);
    // The town's line catches up.
    if (channel == Channel::World) raise(Event::CHATMESSAGE);
}

void ModelChat::addPartner(const Partner& who) {
    // Adding somebody on purpose lifts the earlier removal, so he is listed again when he writes.
    removed.erase(who.role);
    if (std::ranges::find(partners, who.role, &Partner::role) == partners.end()) partners.push_back(who);
}

void ModelChat::removeRole(int64_t role) {
    // Somebody with no messages here isn't remembered as removed, and is listed as soon as he
    // writes.
    if (!getMessages({Channel::Private, role}).empty()) removed.insert(role);
    std::erase_if(partners, [=](const Partner& one) { return one.role == role; });
}

void ModelChat::talkTo(const Partner& who) {
    addPartner(who);
    // Set before the channel, because choose raises CHOSEN and its listeners may ask for the
    // partner.
    partner = who;
    choose(Channel::Private);
}
