/*
 * Fills one page of the book from a chapter's row and the part it is to show. The constructor lays
 * out picture, text and notes, and hands a page with text to showControls, which works out the
 * status from the player's progress and sets up the buttons. These call onInto and onReplay, which
 * the owner has to fill once the page is built and before it can be touched.
 */
#include "game/story/story_page.h"

#include "game/account/model_user.h"
#include "game/items/fastget_view.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/interaction.h"
#include "game/story/model_story.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr const char* PICTURES = "res/img/storybook/";

static bool bringsDestinyStone(const Value& chapter) {
    const auto awards = awardSplit(chapter["outputs"]).items();
    return std::ranges::any_of(awards,
                               [](const Value& award) { return award[1] == StoryPage::DESTINY_STONE; });
}

StoryPage::StoryPage(const Content& content, bool isLeft)
    : BaseView(moduleName, Record{{"dic", content.chapter}}) {
    loadLayout("storyPage");
    getWidget("paper").setFlipped(isLeft);
    const Value& chapter = content.chapter;
    setVisible("content", !chapter.isNothing());
    // A blank page ends here: it listens to nothing, its buttons get no handlers and its status
    // stays NONE.
    if (chapter.isNothing()) return;

    // ONLY is neither FIRST nor SECOND, so it gets both the picture and the text.
    const bool hasPicture = content.part != SECOND, hasText = content.part != FIRST;
    setText("number", "第" + chapter["id"].text() + "节");
    setVisible("heading", hasPicture);
    setText("title", chapter["storyName"]);
    // A page that has both leaves each less room.
    const std::string both = content.part == ONLY ? "Both" : "";
    if (hasPicture) setPicture("picture" + both, PICTURES + chapter["jiebg"].text());
    if (hasText) setText("synopsis" + both, "　　" + chapter["story"].text());
    setText("levelNote", "本节剧情需要等级：" + chapter["power"].text());
    // Run once now and again whenever the team's level changes. With 20 needed, the note shows at
    // level 19 and goes at 20.
    auto showLevelNote = [this, isFirst = content.part == FIRST, needed = chapter["power"].integer()] {
        setVisible("levelNote", isFirst && model<ModelUser>().getLevel() < needed);
    };
    showLevelNote();
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, showLevelNote);

    setVisible("grain", content.part == SECOND);
    if (content.part == SECOND) setPicture("grain", PICTURES + chapter["jiegrain"].text());
    setVisible("destiny", content.part == SECOND && bringsDestinyStone(chapter));
    setVisible("controls", hasText);
    if (hasText) showControls(chapter);
}

void StoryPage::showControls(const Value& chapter) {
    const auto& progress = model<ModelStory>();
    const int id = chapter["id"].integer();
    // The last chapter is done as well when all are: the server would refuse its end.
    status = progress.isDone(id) ? DONE : id == progress.story ? CURRENT : AHEAD;
    setVisible("done", status == DONE);
    setVisible("replayBtn", status == DONE);
    setVisible("intoBtn", status != DONE);
    // The effect also plays on a chapter that is AHEAD. What sets that one apart is that its
    // button lets touches past.
    if (status != DONE) EffectMgr::playForever(getWidget("intoBtn"), "juqingzhangjierukou");
    // Both answer when the finger comes down. The way into a later chapter is closed.
    if (status == AHEAD) getWidget("intoBtn").letTouchesPast();
    // The level is read at the touch, so one gained while the page is open counts.
    setHandle("intoBtn", {}, [this, chapter] {
        if (model<ModelUser>().getLevel() < chapter["power"].integer())
            return FastgetView::showForLevel("等级未达到");
        onInto(chapter);
    });
    setHandle("replayBtn", {}, [this, chapter] {
        interaction::cooldown(&getWidget("replayBtn"), 4);
        onReplay(chapter);
    });
}
