/*
 * Draws one income of a stronghold from the models and sends the player's claim or help back
 * through them. News and entering lead to refresh(), which looks the capture up anew, shows its
 * notes and leaves the rest to the derived panel's showCapture(). That one reports its next moment
 * to showNext(), which may ask the server for newer data, and the news of it leads to refresh()
 * again. askedFor keeps this circle from repeating a request for the same moment.
 */
#include "game/raid/income/income_panel.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/countdown.h"
#include "game/common/long_text.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/model_award_type.h"
#include "game/items/prop_item.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/text/texts.h"

// A tip without an entry in the client table shows nothing.
static void tell(std::string_view tip) {
    if (const Value text = TableMetaHelper::getClientByKey(tip); !text.isNothing())
        AlertView::showMessage(text.text());
}

IncomePanel::IncomePanel(std::string moduleName, const Kind& kind, const Stronghold& stronghold,
                         bool isFriends, std::function<void()> leave)
    : BaseView(std::move(moduleName)),
      stronghold(stronghold),
      isFriends(isFriends),
      kind(kind),
      leave(std::move(leave)) {
    loadLayout(kind.layout);
    setText("labelTitle", kind.title);
    setHandle("btnGet", [this] { claim(); });
    setHandle("btnHelp", [this] { help(); });
    getWidget("btnHelp").run(forever(sequence(scaleTo(1, 0.7f), scaleTo(1, 1))));
    using Raid = ModelSekkokuAttack;
    using Friends = ModelRaidFriends;
    const auto refreshed = [this] { refresh(); };
    listen(model<Raid>(), {Raid::VALLEY_TOLD, Raid::CAPTURE_TOLD, Raid::SEKKOKU_XB_SUCC}, refreshed);
    listen(model<ModelRaidTeams>(), ModelRaidTeams::SEKKOKU_FORMATIONSUCC_CAPTURE, refreshed);
    listen(model<Friends>(), {Friends::VALLEY_TOLD, Friends::UPDATE_CAPTURN_HELPED}, refreshed);
}

void IncomePanel::onEnter() {
    BaseView::onEnter();
    // With both forgotten, the first refresh() draws the notes even if they are unchanged, and a
    // moment that is due may be asked for again.
    askedFor.reset();
    notesShown.reset();
    refresh();
}

void IncomePanel::refresh() {
    const Capture* capture = isFriends
                                 ? model<ModelRaidFriends>().getOtherCapturesByBassId(stronghold.id)
                                 : model<ModelSekkokuAttack>().getStrongHoldSocketDataById(stronghold.id);
    // Without a capture the panel keeps what it showed last; closing is left to the window around
    // it.
    if (!capture) return;
    setVisible("btnHelp", isFriends && capture->negative != Capture::None);
    showNotes(getSocketRewardByType(capture->captureNotes, kind.income));
    showCapture(*capture);
}

// --- When

void IncomePanel::countTo(std::string_view label, const std::string& words, double moment) {
    // The moment is in server time. When the count runs out refresh() is called, and that is how
    // showNext() comes to see that its moment is due.
    const bool isAhead = moment > model<ModelUser>().getServerTime();
    countDown(
        getWidget(label), isAhead ? moment : 0,
        [=](double left) { return words + TimeUtil::formatHourTime(left); }, [this] { refresh(); });
    // Comes after countDown(), so the label ends up empty for a past moment. Callers who want
    // other words there must set them after this call.
    if (!isAhead) setText(label, "");
}

void IncomePanel::showNext(const std::string& words, double moment, bool isMoreToCome) {
    countTo("labelNext", words, moment);
    if (!isMoreToCome || moment > model<ModelUser>().getServerTime()) return;
    // One request for one moment: if 5000 is due and the news still says 5000, nothing more is
    // sent; once it says 8000, that moment is waited for and then asked for in turn. It is noted
    // before sending, because news may bring refresh() back here before the request reports its
    // end.
    if (askedFor == moment) return;
    askedFor = moment;
    // Where the server doesn't tell, it is asked once more with the next news of the valley.
    auto told = lifetime().guard([this](bool isTold) {
        if (!isTold) askedFor.reset();
    });
    byTheWay([&] {
        quietly([&] {
            isFriends ? model<ModelRaidFriends>().lookAgain_REQ(told)
                      : model<ModelSekkokuAttack>().refreshCapture_REQ(stronghold.id, told);
        });
    });
}

// --- What

// "[09:05:30]在老松下歇脚，松鼠抖落一包前人藏的干粮，拆开竟是金币×600"
static std::shared_ptr<RichText> lineOf(const RaidNote& note) {
    auto line = std::make_shared<RichText>(TextStyle{.size = 22, .outlineWidth = 2});
    const std::string moment = TimeUtil::getComNameTime(note.noteTime / 1000),
                      story = note.getEventDicBuyId();
    const size_t gap = story.find("{0}");
    // Just the part after the last space of the moment is kept; without a space, npos + 1 is 0 and
    // all of it stays. Likewise a story without "{0}" is written whole, and the awards follow at
    // its end.
    line->addText("[" + moment.substr(moment.rfind(' ') + 1) + "]" + story.substr(0, gap), {});
    std::string before;
    // Entries are split by '#', their fields by ':', so "1:5:600#1:6:3" holds two awards with the
    // counts 600 and 3. Entries that are too short or have no award row are skipped. The comma is
    // written before an award and is empty for the first one shown, so a skipped entry leaves no
    // stray comma.
    for (const Value& entry : splitText(note.something, '#').items()) {
        const Value award = splitText(entry, ':');
        const Value row = award.size() < 3 ? Value() : ModelAwardType::getAward(award[0], award[1]);
        if (row.isNothing()) continue;
        line->addText(std::exchange(before, ","), {});
        line->addText(row["name"].text() + "×" + award[2].text(), ItemQuality::inSentence(row["quality"]));
    }
    if (gap != std::string::npos) line->addText(story.substr(gap + 3), {});
    return line;
}

void IncomePanel::showNotes(const std::vector<RaidNote>& notes) {
    // Unchanged notes are left alone, which spares the rebuilding and keeps the player's scroll
    // position. An unset notesShown differs even from an empty list, so the first call goes
    // through.
    if (notesShown == notes) return;
    notesShown = notes;
    setVisible("labelNothing", notes.empty());
    std::vector<Value> awards = getStatisticsReward(notes).items();
    std::erase_if(
        awards, [](const Value& award) { return ModelAwardType::getAward(award[0], award[1]).isNothing(); });
    fillList("scrollReward", awards, [](const Value& award) { return PropItem::ofAward(award); });
    const Size room = getWidget("notes").getSize();
    // The list gets the full room before it is filled and measured; below it shrinks to the rows
    // that fit.
    getWidget("scrollTips").setSize(room);
    auto& list = fillList("scrollTips", notes,
                          [](Cell& cell, const RaidNote& note) { growWithText(cell, "note", lineOf(note)); });
    // As many of the last ones as have room stand whole, at the bottom of their box. How high they are is
    // known once they have been in sight.
    list.scrollTo(100);
    // Goes upwards from the last row, adding up the height from its bottom edge. With rows of 40
    // and a room of 100 it finds 40, then 80, and stops at 120, so the list becomes 80 high. A
    // last row taller than the room is still taken, cut to the room's height. Without notes the
    // height stays 0.
    float height = 0;
    for (int i = list.getItemCount(); i-- > 0;) {
        const Rect last = list.placeOf(list.getItemCount() - 1), note = list.placeOf(i);
        const float all = note.y + note.height - last.y;
        if (height > 0 && all > room.height) break;
        height = std::min(all, room.height);
    }
    list.setSize({room.width, height});
    list.setPosition(room.width / 2, height / 2);
    list.scrollTo(100);
}

// --- The buttons

void IncomePanel::setClaimable(bool on) {
    // A derived panel may ask for the button on every refresh: at a friend's, or while a claim is
    // under way, it stays off.
    display::setBtnEnabled(getWidget("btnGet"), on && !isFriends && !isClaiming);
}

void IncomePanel::claim() {
    // Set before the request, so that news arriving in between can't switch the button on again.
    // The answer clears it before refresh(), which then decides about the button afresh.
    isClaiming = true;
    setClaimable(false);
    model<ModelSekkokuAttack>().receive_REQ(stronghold.id, kind.income,
                                            lifetime().guard([this](RaidReply reply) {
                                                isClaiming = false;
                                                if (reply == RaidReply::Refused) tell("Sekkoku_Receive_Fail");
                                                if (reply == RaidReply::Agreed) claimed();
                                                refresh();
                                            }));
}

void IncomePanel::help() {
    auto& model = ::model<ModelRaidFriends>();
    if (model.getCanHelpingCount() <= 0) return tell("Sekkoku_HelpingCount_Over");
    // Begun after the check of the remaining helps, so that a refusal on the spot doesn't leave
    // the button waiting for an answer.
    const auto answered = untilAnswered("btnHelp");
    model.helpSomething_REQ(stronghold.id, lifetime().guard([=, this](RaidReply reply) {
        answered(reply == RaidReply::Agreed);
        if (reply == RaidReply::Refused) tell(kind.helpFailed);
        // Somebody else has helped already. leave() comes last, since it closes the window that
        // holds this panel.
        if (reply != RaidReply::Late) return;
        tell("Sekkoku_Helped_Fail");
        leave();
    }));
}
