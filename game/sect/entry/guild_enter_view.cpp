/*
 * Lets a player without a sect join, found or look for one, on three tabs of which one panel is
 * visible at a time. The window asks ModelGuild for the list repeatedly, and the same request with
 * a name makes it a search; the news that follows says which of the two lists to draw. Applying
 * and founding are also sent through the model, and the window reacts to its news. Once the player
 * has been taken in, GuildIntoScene leads on to the sect's grounds.
 */
#include "game/sect/entry/guild_enter_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/keep_looking.h"
#include "game/common/price.h"
#include "game/common/written.h"
#include "game/data/table_meta_helper.h"
#include "game/sect/grounds/guild_into_scene.h"
#include "game/stage/alert_view.h"
#include "game/text/forbidden_word.h"
#include "game/text/texts.h"

static constexpr int DECLARATION = 20;
// Where a declaration breaks, in bytes.
static constexpr int LINE = 51;

GuildEnterView::GuildEnterView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guildEnterView");
    setHandle("btnClose", [this] { close(); });
    setHandle("createBtn", [this] { create(); });
    const auto search = [this] {
        model<ModelGuild>().reqGuildListData(getWidget<Input>("findLabel").getText());
    };
    getWidget<Input>("findLabel").setReturnHandler(search);
    setHandle("btnFind", search);
    auto tidy = [this](const char* name, auto how) {
        auto& input = getWidget<Input>(name);
        // The text is tidied when the player ends his input, not at each letter. The handler sits
        // on the very input that it refers to.
        input.setEndHandler([&input, how] { how(input); });
    };
    tidy("guildNameInput", tidyName);
    tidy("guildNoticeInput", [](Input& input) { tidyText(input, DECLARATION); });
    tidy("findLabel", [](Input& input) { input.setText(ForbiddenWord(input.getText())); });

    // The entry is split at '|': the level comes first and the price second. Here they are only
    // displayed.
    const Value conditions = splitText(TableMetaHelper::getSystemByKey("ORGANIZE_CONFIG"), '|');
    const Price price = Price::of(conditions[1]);
    setText("needLevleLabel", "等级达到" + conditions[0].text());
    setText("needMoneyLabel", price.amount);
    setPicture("priceIcon", price.getIcon());

    tabs.set(*this, {"btnJoin", "btnCreate", "btnSearch"}, [this](int tab) {
        setVisible("joinPanel", tab == 1);
        setVisible("createPanel", tab == 2);
        setVisible("findPanel", tab == 3);
    });
    listen(model<ModelGuild>(), ModelGuild::GUILD_REFERSH_GUILDLIST,
           [this](const Value& news) { news["isSearch"].isYes() ? showFound() : showSects(); });
    // The state of an application shows in both lists. The search list is redrawn only after a
    // search, because showFound() hides the hint and would report that nothing was found.
    listen(model<ModelGuild>(), ModelGuild::GUILD_APPLY_BACK, [this] {
        showSects();
        if (hasSearched) showFound();
    });
    listen(model<ModelGuild>(), ModelGuild::JOINED, [this] { GuildIntoScene::enter(*this); });
    // How many each has, and who has refused him.
    keepLooking(*this, [] { model<ModelGuild>().reqGuildListData(); });
}

// --- Lists

void GuildEnterView::showSects() {
    const auto& sects = model<ModelGuild>().getSects();
    // An unchanged list isn't filled again, so the repeated answers don't disturb scrolling. The
    // optional starts without a value and so differs even from an empty list, which lets
    // noGuildLabel appear after the first answer.
    if (shown == sects) return;
    shown = sects;
    setVisible("noGuildLabel", sects.empty());
    fillList("addScrollView", sects, showSect, &SectEntry::key);
}

void GuildEnterView::showFound() {
    hasSearched = true;
    const auto& found = model<ModelGuild>().getFound();
    setVisible("findHint", false);
    setVisible("noThisguild", found.empty());
    fillList("findScrollView", found, showSect, &SectEntry::key);
}

void GuildEnterView::showSect(Cell& cell, const SectEntry& sect) {
    constexpr Color APPLIED{26, 224, 50}, TOO_LOW{0xe8, 0x7a, 0x5a};
    cell.setText("labelLevel", "Lv." + std::to_string(sect.level));
    cell.setText("labelName", sect.name);
    cell.setText("labelLeader", "门主：" + sect.leader);
    cell.setText("labelMembers", "人数：" + sect.getMembers());
    cell.setText("labelNotice", "宗门公告：" + sect.notice);

    const bool isAllowed = model<ModelUser>().getLevel() >= sect.enterLimit;
    // Either the button or the label is visible, not both. At level 12 with a limit of 15 the
    // label names level 15; at level 15 the button shows until the player has applied. The level
    // text takes precedence over that of an application.
    cell.setVisible("btnApply", isAllowed && !sect.hasApplied);
    cell.setVisible("labelState", !isAllowed || sect.hasApplied);
    cell.setText("labelState",
                 isAllowed ? "已申请" : "等级" + std::to_string(sect.enterLimit) + "以上可申请");
    cell.getWidget("labelState").setColor(isAllowed ? APPLIED : TOO_LOW);
    // The key is copied into the handler because the entry belongs to a list that a later answer
    // may replace before the tap.
    cell.setHandle("btnApply", [&cell, key = sect.key] {
        model<ModelGuild>().reqApplyGuildData(key, cell.untilAnswered("btnApply"));
    });
}

// --- A new one

void GuildEnterView::create() {
    const std::string name = trimmed(getWidget<Input>("guildNameInput").getText());
    // Trimming comes first, so a name of nothing but spaces is refused here as well. The
    // declaration has no such check and may be empty.
    if (name.empty()) return AlertView::showMessage("请输入宗门名称!");
    const std::string declaration = trimmed(getWidget<Input>("guildNoticeInput").getText());
    // In UTF-8 a Chinese character takes three bytes, so a line of 51 bytes has room for 17 of
    // them.
    model<ModelGuild>().reqCreateData(name, formatStringFixWidth(declaration, LINE),
                                      untilAnswered("createBtn"));
}
