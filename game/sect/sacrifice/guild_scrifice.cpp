/*
 * Shows today's offerings with the chests above their bar, and asks for confirmation before an
 * offering is made. What the tables fix is built once in the constructor, and refresh and showBox
 * redraw what changes when the models raise their events. A tap on a rite passes through offer to
 * GuildScrificeTips, which sends the request and closes without waiting for the answer.
 */
#include "game/sect/sacrifice/guild_scrifice.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/text.h"
#include "game/sect/model_guild.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"

#include <algorithm>

static std::string progressOf(const Rite& rite) {
    return "祭祀进度+" + std::to_string(rite.progress);
}
static std::string expsOf(const Rite& rite) {
    return "宗门经验+" + std::to_string(rite.exps);
}
static std::string contributionOf(const Rite& rite) {
    return "宗门贡献+" + std::to_string(rite.contribution);
}

GuildScrifice::GuildScrifice(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guildScrifice");
    setHandle("btnClose", [this] { close(); });
    const auto& sacrifice = model<ModelSacrifice>();
    for (const Rite& rite : sacrifice.getRites()) {
        // The layout's widgets end in the rite's id, so each rite needs its own numbered set
        // there.
        const std::string number = std::to_string(rite.id);
        setText("labelProgress" + number, progressOf(rite));
        setText("labelExps" + number, expsOf(rite));
        setText("labelContribution" + number, contributionOf(rite));
        setText("labelPrice" + number, rite.price.amount);
        setPicture("iconPrice" + number, rite.price.getIcon());
        setHandle("rite" + number, [this, rite] { offer(rite); });
        // A short price stands in the middle as well.
        const auto& price = getWidget<Text>("labelPrice" + number);
        Widget& place = getWidget("price" + number);
        // Measured after the price has been set, since the width depends on its text. A text of 60
        // in a label of 100 leaves 40, and the place moves 20 to the right.
        const float rest = price.getSize().width - price.getTextSize().width;
        place.setPosition(place.getPosition() + Vec2{rest / 2, 0});
    }
    addBoxes();
    listen(model<ModelSacrifice>(), ModelSacrifice::CHANGES, [this] { refresh(); });
    // The number of members comes from the sect, so the count has to be redrawn when that changes
    // too.
    listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, [this] { refresh(); });
    // Shows what is already known at once; the request after it brings the present state through
    // the listeners.
    refresh();
    model<ModelSacrifice>().reqScrificeData();
}

void GuildScrifice::refresh() {
    const auto& sacrifice = model<ModelSacrifice>();
    // There is no sect until the server has described it, and the count then reads "of 0".
    const Sect* sect = model<ModelGuild>().getSect();
    setText("scrificeProgressLabel", sacrifice.getProgress());
    setText("scrificeNumLabel",
            std::to_string(sacrifice.getCount()) + "/" + std::to_string(sect ? sect->members : 0));
    getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(sacrifice.getPercent()));
    for (const Rite& rite : sacrifice.getRites()) {
        // Without an offering today the model gives 0, which is no rite's id, so every price stays
        // visible.
        const bool isDone = sacrifice.getTodaysRite() == rite.id;
        setVisible("price" + std::to_string(rite.id), !isDone);
        setVisible("done" + std::to_string(rite.id), isDone);
    }
}

// --- The chests, each where its part of the bar ends

static void openBox(Cell& cell, const SacrificeBox& box) {
    // Stopped here, so no request goes out for a chest whose threshold hasn't been reached.
    if (!model<ModelSacrifice>().isReached(box)) return AlertView::showMessage("祭祀进度未达到");
    model<ModelSacrifice>().reqScrificeBoxData(box, cell.untilAnswered("btnBox"));
}

static void showBox(const Cell& cell, const SacrificeBox& box) {
    const auto& sacrifice = model<ModelSacrifice>();
    cell.setPicture("chest", sacrifice.isClaimed(box) ? "#guildScrifice/zongmen_jisi_baoxiang1.png"
                                                      : "#guildScrifice/zongmen_jisi_baoxiang3.png");
    cell.setVisible("shine", sacrifice.shines(box));
}

void GuildScrifice::addBoxes() {
    const auto& boxes = model<ModelSacrifice>().getBoxes();
    Widget& place = getWidget("boxes");
    // Each chest gets an equal part of the width, just as getPercent gives each an equal part of
    // the bar; the two must stay alike or the bar would miss the chests. With 500 for 5 chests
    // they stand at 100, 200 and so on up to 500.
    const float part = place.getSize().width / static_cast<float>(boxes.size());
    float end = 0;
    for (const SacrificeBox& box : boxes) {
        auto* cell = place.add<Cell>("guildScrificeBox", Size());
        cell->setAnchor(0.5f, 0);
        // Only ever shrinks: a cell of 125 in a part of 100 is scaled to 0.8, while one of 80
        // keeps its size.
        cell->setScale(std::min(1.0f, part / cell->getSize().width));
        // The part is added before the position is set, so the first chest stands at the end of
        // its part and not at 0.
        cell->setPosition(end += part, 0);
        cell->setText("labelBox", box.threshold);
        cell->setHandle("btnBox", [cell, box] { openBox(*cell, box); });
        EffectMgr::playForever(cell->getWidget("shine"), "baoxiang_1");
        cell->listen(model<ModelSacrifice>(), ModelSacrifice::CHANGES, [cell, box] { showBox(*cell, box); });
        // The listener only runs at the next change, so the first state is drawn here.
        showBox(*cell, box);
    }
}

// --- The offerings

void GuildScrifice::offer(const Rite& rite) {
    // Checked before the question opens, so nobody confirms a second offering on the same day.
    if (model<ModelSacrifice>().checkScrifice()) return AlertView::showMessage("今天已经祭祀过了");
    openOverMask(std::make_shared<GuildScrificeTips>(rite),
                 {.opacity = 204, .popup = true, .outsideCloses = true});
}

// --- Before it is done

// What it has brought, one line after the other.
static void tellGains(const Rite& rite) {
    constexpr double BETWEEN = 0.3;
    // The session's timers are used because the popup is closed by the time the answer comes. The
    // lines appear at once, after 0.3 and after 0.6 seconds, so they don't cover each other.
    auto& timers = session().timers;
    AlertView::showMessage(progressOf(rite));
    timers.after(BETWEEN, [rite] { AlertView::showMessage("祭祀经验+" + std::to_string(rite.exps)); });
    timers.after(2 * BETWEEN, [rite] { AlertView::showMessage(contributionOf(rite)); });
}

GuildScrificeTips::GuildScrificeTips(const Rite& rite) : BaseView(moduleName) {
    loadLayout("guildScrificeTips");
    setPicture("title", "#guildScrifice/zongmen_jisi_biaoti" + std::to_string(rite.id) + ".png");
    setText("progressLabel", progressOf(rite));
    setText("expLabel", expsOf(rite));
    setText("presentLabel", contributionOf(rite));
    setText("moneyLabel", rite.price.amount);
    setPicture("resouceImg", rite.price.getIcon());
    setHandle("btnSure", [this, rite] {
        // The callback holds a copy of the rite and nothing of the view, which is closed right
        // after sending.
        model<ModelSacrifice>().reqDoScrificeData(rite, [rite](bool hasSucceeded) {
            if (hasSucceeded) tellGains(rite);
        });
        close();
    });
}
