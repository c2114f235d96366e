/*
 * Shows one chat channel at a time and sends what the player writes or speaks there. The chosen
 * channel and private partner live in ModelChat; on CHOSEN, updateView copies them into addressee,
 * exchanges the drafts and loads the messages. News arrives in append, which either shows the
 * message or just refreshes the red point. Sending and recording go to addressee, so it has to
 * match what is on the screen.
 */
#include "game/chat/chat_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/chat/chat_render.h"
#include "game/chat/voice_chat.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"
#include "game/stage/views_manager.h"
#include "game/text/forbidden_word.h"
#include "game/text/texts.h"

#include <algorithm>
#include <ranges>

// In the order of their tabs.
static constexpr Channel CHANNELS[] = {Channel::World, Channel::Private, Channel::Sect};
static constexpr const char *FIELD = "writeLabel", *PRIVATE_FIELD = "privateWriteLabel";
// How many messages stay when new ones come.
static constexpr int MOST_SHOWN = 25;
// A text's width, as findStrLen counts it, and where a line of the world channel breaks.
static constexpr double LONGEST = 30, LINE = 15;

// Tabs count from 1: World is 1, Private 2 and Sect 3.
static int tabOf(Channel channel) {
    return static_cast<int>(std::ranges::find(CHANNELS, channel) - CHANNELS) + 1;
}

static ModelChat& chat() {
    return model<ModelChat>();
}

ChatView::ChatView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("chat0");
    loadLayout("chat");
    setHandle("Button_Back", [this] { close(); });
    setHandle("btnSend", [this] { sendMsg(); });
    for (Channel channel : {Channel::World, Channel::Private}) {
        getField(channel).setEndHandler([this, channel] { tidy(getField(channel)); });
        getField(channel).setReturnHandler([this] { sendMsg(); });
        getField(channel).setSender(getWidget("btnSend"));
    }
    for (const char* way : {"Button_Choose", "rolePanelbg"}) setHandle(way, [this] { choosePartner(); });
    bindVoice();

    listen(chat(), ModelChat::CHOSEN, [this] { updateView(); });
    tabs.set(
        *this, {"Button_world", "Button_private", "Button_guild"},
        [this](int tab) { changeChannel(CHANNELS[tab - 1]); }, tabOf(chat().getChannel()));
    listen(Event::CHATMESSAGE, [this](const Value& news) { append(news); });
    updateView();
    // The window is usable before the earlier messages are there; append loads them when news
    // without an id comes.
    if (!chat().isKnown()) chat().reqCacheData();
}

void ChatView::talkTo(int64_t role, const std::string& name) {
    // The partner is chosen before the window opens, so that a new window finds him in its first
    // updateView; one that is already open follows through CHOSEN.
    chat().talkTo({role, name});
    if (!viewsManager().isOpen(moduleName)) open<ChatView>();
}

void ChatView::onCleanup() {
    BaseView::onCleanup();
    model<VoiceChat>().leave();
}

// --- Channels

void ChatView::changeChannel(Channel channel) {
    if (channel == Channel::Sect && !model<ModelUser>().getSect()) {
        AlertView::showMessage("您还没有宗门");
        // He may have left it since he was here last.
        return channel == chat().getChannel() ? chat().choose(Channel::World) : updateView();
    }
    // updateView chooses a tab itself; should that lead back here, the channels are equal and
    // nothing is started again.
    if (channel != chat().getChannel()) chat().choose(channel);
}

void ChatView::updateView() {
    const ModelChat::Partner& partner = chat().getPartner();
    const bool isPrivate = chat().getChannel() == Channel::Private;
    // The old text is stored before addressee changes, then the new one's draft is fetched. Words
    // written to role 7 stay under 7 when the player turns to role 8, whose field shows its own
    // draft or nothing. World and Sect share one field, so without this a text would wander from
    // one to the other.
    drafts[addressee] = getField(addressee.channel).getText();
    // Outside the private channel the role is 0, so that the draft there doesn't depend on the
    // partner last chosen.
    addressee = {chat().getChannel(), isPrivate ? partner.role : 0};
    getField(addressee.channel).setText(drafts[addressee]);
    if (const int tab = tabOf(addressee.channel); tabs.getChosen() != tab) tabs.choose(tab);

    setVisible(FIELD, !isPrivate);
    setVisible(PRIVATE_FIELD, isPrivate);
    setVisible("rolePanelbg", isPrivate && partner.role);
    setText("roleNameLabel", partner.name);
    setVisible("Button_Choose", isPrivate && !partner.role);
    // Without partners the button only looks faint; it keeps its handler, and choosePartner
    // explains why there is no list.
    getWidget("Button_Choose").setOpacity(chat().getPartners().empty() ? 150 : 255);
    setVisible("partnerPanel", false);
    load();
}

// --- Messages

void ChatView::load() {
    showMessages(chat().getMessages(addressee));
}

// In private everybody's words are seen at once; whose they are stands above them. His own to somebody else
// would look as if they had been said here.
void ChatView::append(const Value& news) {
    const bool isPrivate = addressee.channel == Channel::Private;
    // Earlier messages have come, which are never private.
    if (news["id"].isNothing()) return isPrivate ? showRedPoint() : load();
    // The news carries just an id; the message itself comes from the model, and one that isn't
    // found there is passed over.
    const ModelMsg* message = chat().getMessage(news["id"].integer());
    if (!message) return;
    const bool isOwn = message->roleId == model<ModelUser>().getId();
    // While the player writes to role 7, a private message from role 9 is shown, but his own to
    // role 9 is not.
    if (message->msgType != addressee.channel || (isPrivate && isOwn && message->partner != addressee.role))
        return showRedPoint();
    std::vector<ModelMsg> messages = latest;
    messages.push_back(*message);
    if (std::ssize(messages) > MOST_SHOWN) messages.erase(messages.begin());
    showMessages(std::move(messages));
}

void ChatView::showMessages(std::vector<ModelMsg> messages) {
    // Marking comes before the red point is computed, or the messages now on the screen would
    // still count as unread.
    chat().markRead(messages);
    showRedPoint();
    setText("labelEmpty", messages.empty() ? invitation() : "");
    // Taken before the messages are moved into the list below. Given 40 messages, the list shows
    // them all while latest keeps the last 25; the next message then makes a list of 24 old ones
    // and itself.
    latest.assign(messages.end() - std::min<ptrdiff_t>(MOST_SHOWN, std::ssize(messages)), messages.end());
    const int64_t self = model<ModelUser>().getId();
    auto& list = getWidget<ListView>("ScrollView");
    fillList("ScrollView", std::move(messages),
             [=, room = list.getLaneSize()](const ModelMsg& message) -> std::shared_ptr<Node> {
                 if (message.roleId == self) return std::make_shared<ChatRightRender>(message, room);
                 return std::make_shared<ChatLeftRender>(message, room);
             });
    list.scrollTo(100);
}

std::string ChatView::invitation() const {
    switch (addressee.channel) {
    case Channel::World:
        return "江湖正安静，说句话热闹热闹吧";
    case Channel::Sect:
        return "同门都在练功，先打个招呼吧";
    case Channel::Private:
        // The name is read from the label, which updateView sets before it loads.
        return addressee.role ? "和" + getWidget<Text>("roleNameLabel").getText() + "打个招呼吧"
                              : "选一位朋友，说几句悄悄话吧";
    }
    return {};
}

void ChatView::showRedPoint() {
    tabs.setRedVisible(tabOf(Channel::Private), chat().checkHasNoReadMsg());
}

// --- Whom the player talks with

void ChatView::choosePartner() {
    const auto& partners = chat().getPartners();
    if (partners.empty()) return AlertView::showMessage("您还没有任何私对象");
    // As high as it needs to be; the first stands lowest, next to the plate.
    constexpr float A_ROW = 49, AROUND = 16;
    constexpr size_t MOST_ROWS = 6;
    Widget &panel = getWidget("partnerPanel"), &list = getWidget("partners");
    // Three partners make a list 147 high in a panel of 163; from six on it stays at 294 and 310,
    // and the others are reached by scrolling.
    const float height = A_ROW * static_cast<float>(std::min(partners.size(), MOST_ROWS));
    panel.setSize({panel.getSize().width, height + AROUND});
    list.setSize({list.getSize().width, height});
    // A second tap closes the list again.
    panel.setVisible(!panel.isVisible());
    fillList("partners", partners | std::views::reverse, [](Cell& cell, const ModelChat::Partner& partner) {
        cell.setText("labelName", partner.name);
        cell.setVisible("red", chat().checkRoleHasNoReadMsg(partner.role));
        cell.setHandle([partner] { chat().talkTo(partner); });
    }).scrollTo(100);
}

// --- Saying something

Input& ChatView::getField(Channel channel) const {
    // Sect has no field of its own and uses that of World.
    return getWidget<Input>(channel == Channel::Private ? PRIVATE_FIELD : FIELD);
}

// What has been written, as others will read it.
void ChatView::tidy(Input& field) {
    std::string text = field.getText();
    // Words are replaced before the length is measured, so the limit applies to the text that
    // stays in the field.
    if (::config().SDK_NAME != "nosdk") text = ForbiddenWord(text);
    if (findStrLen(text) >= LONGEST) {
        text = subChina(text, 0, LONGEST);
        AlertView::showMessage("最多输入30个字符");
    }
    field.setText(text);
}

void ChatView::sendMsg() {
    const bool isPrivate = addressee.channel == Channel::Private;
    auto& field = getField(addressee.channel);
    const std::string text = field.getText();
    if (chat().isInCDtime(addressee.channel))
        return AlertView::showMessage("发言过快，间隔" + std::to_string(ModelChat::COOLDOWN) + "秒哦！");
    if (isPrivate && !addressee.role)
        return AlertView::showMessage("请在世界频道点击玩家头像选择私聊对象,或选择好友");
    if (trimmed(text).empty()) return AlertView::showMessage("请输入消息");
    field.setText("");
    // The field is emptied and the pause begins before the answer is known, so a second tap can't
    // send the same text again.
    chat().coolDown(addressee.channel);
    // World and Sect messages of at least 15 get a break put in, private ones don't. ChatRender
    // takes such breaks out again and lets the bubble's width decide.
    const bool isLong = !isPrivate && findStrLen(text) >= LINE;
    // What didn't get through needn't be written again.
    chat().sendChatMsg(addressee, isLong ? insertWord(text, LINE, " \n") : text,
                       lifetime().guard([this, &field, to = addressee, text](bool isSaid) {
                           // A failed text goes back to where it was written: into the draft if
                           // the player has moved on to another addressee, otherwise into the
                           // field. Either is filled only while empty, so that newer words are not
                           // overwritten. It is the text without the inserted breaks.
                           if (isSaid) return;
                           if (to != addressee && drafts[to].empty()) drafts[to] = text;
                           if (to == addressee && field.getText().empty()) field.setText(text);
                       }));
}

void ChatView::bindVoice() {
    auto& voices = model<VoiceChat>();
    setVisible("btnSound", VoiceChat::isOffered());
    // addressee is read when the button is pressed, so the handler needn't be set anew when the
    // channel changes.
    setHandle(
        "btnSound", [&] { voices.release(true); }, [this, &voices] { voices.press(addressee); }, {},
        [&] { voices.release(false); });
    listen(voices, VoiceChat::VOICES_CHANGED, [this, &voices] {
        setVisible("voicePanel", voices.isRecording());
        voices.isRecording() ? getLayout().play("level", true) : getLayout().stop();
    });
}
