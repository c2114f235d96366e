#include "game/chat/chat_render.h"

#include "engine/base/utf8.h"
#include "engine/widgets/text.h"
#include "game/chat/voice_chat.h"
#include "game/common/head_item.h"
#include "game/common/long_text.h"
#include "game/start/app.h"
#include "game/text/texts.h"

#include <algorithm>

// The widest line, and the room around the words.
static constexpr float LONGEST_LINE = 480;
static constexpr Size AROUND{40, 22};
// A message of three seconds has the shortest bar; it grows up to fifteen.
static constexpr float LONGEST_BAR = 310, SHORTEST_BAR = LONGEST_BAR * 3 / 15;

ChatRender::ChatRender(const char* layout, const ModelMsg& given, Size room)
    : Cell(layout, room), message(given) {
    auto head = HeadItem::ofPlayer(message.roleAvatar);
    head->setLevel(message.roleLevel);
    Widget& place = getWidget("head");
    head->setScale(place.getSize().height / HeadItem::SIDE);
    place.addChild(std::move(head));
    setText("roleName", message.roleName);
    setText("timeLabel", message.getTime());
    const auto voice = message.getVoice();
    setVisible("voice", voice.has_value());
    setVisible("bubble", !voice);
    voice ? showVoice(*voice) : showText(message.content);
}

// However much somebody has sent, his message shows what has room in two lines.
static constexpr double MOST = 38;

// Lines break where the bubble ends, not where somebody's client has put a break.
static std::string inOneLine(std::string words) {
    replaceAll(words, " \n", "");
    replaceAll(words, "\n", "");
    return trimmed(words);
}

// The bubble is as large as the words.
void ChatRender::showText(const std::string& said) {
    const std::string words = inOneLine(said);
    auto& text = getWidget<Text>("msgLabel");
    text.setText(subChina(words, 0, MOST));
    const float line = text.getTextSize().height;
    if (text.getTextSize().width > LONGEST_LINE) text.setSize({LONGEST_LINE, 0});
    // Letters like W are wider than most.
    for (double width = MOST - 1; text.getTextSize().height > 2.5f * line; width--)
        text.setText(subChina(words, 0, width));
    const Size size = text.getSize();
    getWidget("bubble").setSize({size.width + AROUND.width, size.height + AROUND.height});
    text.setPosition((size.width + AROUND.width) / 2, (size.height + AROUND.height) / 2);
}

void ChatRender::showVoice(const Voice& voice) {
    Widget& bar = getWidget("imgVoice");
    const float share = std::min(1.0f, static_cast<float>(voice.seconds / (15 - 3))),
                longer = (LONGEST_BAR - SHORTEST_BAR) * share;
    bar.setSize({SHORTEST_BAR + longer, bar.getSize().height});
    // Beyond the end of the bar, which grows away from the head.
    Widget& length = getWidget("voiceTime");
    length.setText(shortNumber(voice.seconds) + "s");
    length.setPosition(length.getPosition() + Vec2{bar.getAnchor().x == 0 ? longer : -longer, 0});
    if (const std::string words = subChina(inOneLine(voice.caption), 0, MOST); !words.empty()) {
        auto caption = std::make_shared<RichText>(
            TextStyle{.size = 21,
                      .outlineWidth = 1,
                      .align = bar.getAnchor().x == 0 ? TextStyle::Align::Left : TextStyle::Align::Right});
        caption->addText(words, {});
        growWithText(*this, "caption", std::move(caption));
    }
    auto& voices = model<VoiceChat>();
    setHandle("imgVoice", [this, &voices] { voices.play(message); });
    listen(voices, VoiceChat::VOICES_CHANGED, [this] { refreshVoice(); });
    refreshVoice();
}

void ChatRender::refreshVoice() {
    const auto& voices = model<VoiceChat>();
    if (voices.isPlaying(message.id)) {
        getLayout().play("play", true);
    } else {
        getLayout().stop();
        for (const char* wave : {"voice_1", "voice_2", "voice_3"}) setVisible(wave, true);
    }
    if (findWidget("msgRed")) setVisible("msgRed", !voices.isHeard(message.id));
}

ChatLeftRender::ChatLeftRender(const ModelMsg& message, Size room)
    : ChatRender("chatLeftRender", message, room) {
    setHandle("head", [message] {
        if (auto* card = app().rooms.offered<SpeakerCard>()) card->show(message);
    });
}
