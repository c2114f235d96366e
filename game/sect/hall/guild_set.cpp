/*
 * Lets an officer set how the sect admits players, and opens a second window for renaming it.
 * GuildSet keeps two sets of terms, those on show and those the model told last. The arrows change
 * only the first and refresh draws it again; nothing is sent before btnSure. GuildChange sends a
 * trimmed name and closes once the sect's data carry it.
 */
#include "game/sect/hall/guild_set.h"

#include "game/common/price.h"
#include "game/common/written.h"
#include "game/sect/model_guild.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr int LOWEST = 1, HIGHEST = 100;
// Among the prices of a sect.
static constexpr int RENAMING = 3;

GuildSet::GuildSet(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("guildSet");
    auto change = [this](const char* button, auto how) {
        setHandle(button, [this, how] {
            how();
            refresh();
        });
    };
    // There are just two choices, so left and right both flip to the other one.
    for (const char* button : {"btnLeftUp", "btnRightUp"})
        change(button, [this] { terms.needsReview = !terms.needsReview; });
    // The limit stops at the ends: from 1 the left arrow leads to 1, and from 100 the right one to
    // 100.
    change("btnLeftDown", [this] { terms.enterLimit = std::max(LOWEST, terms.enterLimit - 1); });
    change("btnRightDown", [this] { terms.enterLimit = std::min(HIGHEST, terms.enterLimit + 1); });
    setHandle("btnChange", [] { popup<GuildChange>(); });
    setHandle("btnCancel", [this] { close(); });
    setHandle("btnSure", [this] {
        model<ModelGuild>().reqSetChangeData(terms.needsReview, terms.enterLimit);
        close();
    });
    listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, [this] { refresh(); });
    // Both sets of terms start out equal, so this first call takes over what the sect has.
    refresh();
}

// What he hasn't touched follows what another officer has settled.
template <class T>
static void follow(T& shown, T& told, T now) {
    // The exchange stores the new value in told and returns the old one to compare. With 10 told
    // and 10 shown, a new 20 is shown; with 10 told and 15 shown, the 15 stays and 20 is
    // remembered as told.
    if (shown == std::exchange(told, now)) shown = now;
}

void GuildSet::refresh() {
    const Sect* sect = model<ModelGuild>().getSect();
    // Another office, and these aren't his to change.
    if (!sect || !sect->isOfficer()) return closeWithWindows();
    follow(terms.needsReview, told.needsReview, sect->needsReview);
    // Clamped before the comparison, so a sect's limit of 0 counts as 1 and stays within reach of
    // the arrows.
    follow(terms.enterLimit, told.enterLimit, std::clamp(sect->enterLimit, LOWEST, HIGHEST));
    setText("Label_1_2_3", sect->name);
    setText("Label_57", terms.needsReview ? "需要审核" : "直接加入");
    setText("Label_57_0", terms.enterLimit);
}

GuildChange::GuildChange(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("guildChange");
    const Price price = Price::inParameter("ORGANIZE_CONFIG", RENAMING, '|');
    setPicture("priceIcon", price.getIcon());
    setText("PayLabel", price.amount);
    auto& input = getWidget<Input>("Image_8");
    input.setEndHandler([&input] { tidyName(input); });
    setHandle("btnCancel", [this] { close(); });
    setHandle("btnSure", [this] { rename(); });
    // The sect is called that now, also when the answer was lost.
    listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, [this, &input] {
        const Sect* sect = model<ModelGuild>().getSect();
        // Trimmed just as rename does it, so that spaces around the name don't keep the window
        // open.
        if (!sect || sect->name == trimmed(input.getText())) close();
    });
}

void GuildChange::rename() {
    const std::string name = trimmed(getWidget<Input>("Image_8").getText());
    // A name of nothing but spaces ends here too, as it has been trimmed.
    if (name.empty()) return AlertView::showMessage("名称不能为空");
    model<ModelGuild>().reqChangeNoticeData(SectText::Name, name, untilAnswered("btnSure"));
}
