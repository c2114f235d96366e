/*
 * Handles the gift button and the intimacy display of one companion's home. A press starts a
 * repeating timer, and each gift at once lowers the local stock, adds points and may raise the
 * level. When the press ends, finish sends the number of gifts in a single request. The counters
 * held, intimacyLv and intimacyValue run ahead of the models in between, and are read from them
 * again once it is known how the request went.
 */
#include "game/harem/home/gift_panel.h"

#include "engine/engine.h"
#include "engine/scene/label.h"
#include "engine/sound/audio.h"
#include "engine/widgets/bar.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/model_harem.h"
#include "game/items/model_prop.h"
#include "game/stage/alert_view.h"
#include "game/stage/digit_pictures.h"
#include "game/text/texts.h"

static constexpr double GIFT_EVERY = 0.1;
static constexpr const char *SOUND = "res/sound/normalSound/keyao.mp3",
                            *DIGITS = "res/ui/common/number/common-shuzi-7.png";

static Value levelRow(int level) {
    return TableMetaHelper::getRow(DIC_INTIMACY, level);
}

// All points with which a level ends.
static int endOf(int level) {
    return levelRow(level)["intimate"].integer();
}

GiftPanel::GiftPanel(BaseView& home, int beautyKey, std::function<void()> began,
                     std::function<void()> changed)
    : home(home),
      beautyKey(beautyKey),
      item(model<ModelHarem>().girlAt(beautyKey).row["intyId"].integer()),
      began(std::move(began)),
      changed(std::move(changed)) {
    home.setPicture("Image_15",
                    "res/icon/" + TableMetaHelper::getRow(DIC_HAREM_PROP, item)["noBgIcon"].text());
    home.getWidget("intyPanelImg").setOpacity(0);
    home.setHandle(
        "upIntymacyBtn", [this] { onupTouchEnd(); }, [this] { onupTouchBegin(); }, {},
        [this] { onupTouchEnd(); });
    home.listen(Event::NOTIFY_PROP_UPDATE, [this] { showCount(); });
    showCount();
    readIntimacy();
}

bool GiftPanel::isComplete() const {
    // There is no row after the last level: if the table ends with level 5, level 5 is complete
    // because row 6 is nothing.
    return levelRow(intimacyLv + 1).isNothing();
}

// The bag is behind while gifts are under way.
void GiftPanel::showCount() {
    // Reading the bag too early would bring spent gifts back: with 10 in it and 3 just given, the
    // label would jump from 7 to 10.
    if (!isPressed && !underWay) held = model<ModelProp>().getPropNum(item);
    home.setText("intymacyLabel", numStringFormat(held));
}

// --- Giving

void GiftPanel::onupTouchBegin() {
    intyNum = 0;
    if (held <= 0) return AlertView::showMessage("道具不足!");
    isPressed = true;
    began();
    giving.stop();
    // When the stock runs out only the timer stops. isPressed stays set, so the gifts are still
    // sent when the finger is lifted.
    giving = home.every(GIFT_EVERY, [this] { held > 0 ? give() : giving.stop(); });
}

void GiftPanel::onupTouchEnd() {
    if (!isPressed) return;
    // A short tap gives one.
    if (intyNum == 0) give();
    // The gift of a short tap must be counted before this, as finish sends nothing while intyNum
    // is 0.
    finish();
}

void GiftPanel::finish() {
    giving.stop();
    if (Node* rising = std::exchange(heart, nullptr))
        rising->run(
            sequence(together(moveBy(0.3, {0, 50}), sequence(delay(0.3), fadeOut(0.3))), removeSelf()));
    // Clearing isPressed here makes a second call harmless, so the same gifts can't be sent twice.
    if (std::exchange(isPressed, false) && intyNum > 0) send();
}

void GiftPanel::send() {
    // This is a count and no flag, because a new press may be sent before the last is answered.
    // With two under way, the first answer leaves 1 and the local stock stays in force.
    underWay++;
    model<ModelHarem>().reqAddIntymacy(beautyKey, item, intyNum,
                                       home.lifetime().guard([this](bool succeeded) {
                                           // This has to come before showCount, which ignores the
                                           // bag as long as anything is under way.
                                           underWay--;
                                           showCount();
                                           if (!succeeded) readIntimacy();
                                       }));
}

void GiftPanel::give() {
    // newAIntymacy multiplies by intyNum, so the gift is counted first.
    intyNum++;
    held--;
    engine().audio->playSound(SOUND);
    newAIntymacy();
    showCount();
    if (!isComplete()) addIntimacy();
}

void GiftPanel::addIntimacy() {
    intimacyValue += TableMetaHelper::getRow(DIC_HAREM_PROP, item)["intimate"].integer();
    // Points are totals and aren't reset by a new level. If a level ends at 100, a gift of 10 at
    // 95 makes 105 and the next level.
    if (intimacyValue >= endOf(intimacyLv)) {
        intimacyLv++;
        showIntyUp();
    }
    updateIntimacy();
    changed();
}

// --- What the player sees of it

// As the server has it.
void GiftPanel::readIntimacy() {
    const Girl& girl = model<ModelHarem>().girlAt(beautyKey);
    intimacyLv = girl.intimateLv;
    intimacyValue = girl.intimate;
    updateIntimacy();
}

void GiftPanel::updateIntimacy() {
    // Level 1 ending at 100 and level 2 at 300, 150 points show as 50/200 and fill a quarter of
    // the bar.
    const int begins = intimacyLv > 1 ? endOf(intimacyLv - 1) : 0, range = endOf(intimacyLv) - begins,
              reached = intimacyValue - begins;
    home.setText("upLabel", levelRow(intimacyLv)["name"]);
    home.setText("nextLabel", levelRow(intimacyLv + 1)["name"]);
    home.setVisible("intimacyLabel", !isComplete());
    home.setText("intimacyLabel", std::to_string(reached) + "/" + std::to_string(range));
    home.getWidget<Bar>("ProgressBar")
        .setPercent(isComplete() ? 100 : static_cast<float>(reached) * 100 / static_cast<float>(range));
}

void GiftPanel::showIntyUp() {
    const auto pictureOf = [](int level) {
        return "res/img/relationship/" + levelRow(level)["img"].text() + ".png";
    };
    // The level has already been raised by addIntimacy, so the former one is one less.
    home.setPicture("beforImg", pictureOf(intimacyLv - 1));
    home.setPicture("laterImg", pictureOf(intimacyLv));
    Widget& panel = home.getWidget("intyPanelImg");
    panel.stopActions();
    panel.run(sequence(fadeIn(0.3), delay(1.3), fadeOut(0.3)));
}

// A heart comes with the first gift of a press, counts the others, and rises when the finger is lifted.
void GiftPanel::newAIntymacy() {
    if (heart) heart->remove();
    heart = home.getWidget("hearts").add<Sprite>("#harem/juqinghougong_icon_aixin.png");
    auto* word =
        heart->add<Label>("情谊+", TextStyle{.size = 30, .color = {255, 217, 226}, .outlineWidth = 2});
    word->setAnchor(0, 0);
    word->setPosition(heart->getSize().width + 6, 0);
    auto number =
        getFontNum(DIGITS, intyNum * TableMetaHelper::getRow(DIC_HAREM_PROP, item)["intimate"].integer(), -8);
    number->setPosition(word->getPosition().x + word->getSize().width + 4, 0);
    heart->addChild(std::move(number));
}
