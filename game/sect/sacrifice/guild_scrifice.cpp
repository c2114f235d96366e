#include "game/sect/sacrifice/guild_scrifice.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/text.h"
#include "game/sect/model_guild.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"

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
        const std::string number = std::to_string(rite.id);
        setText("labelRite" + number, rite.name);
        setText("labelProgress" + number, progressOf(rite));
        setText("labelExps" + number, expsOf(rite));
        setText("labelContribution" + number, contributionOf(rite));
        setText("labelPrice" + number, rite.price.amount);
        setPicture("iconPrice" + number, rite.price.getIcon());
        setHandle("rite" + number, [this, rite] { offer(rite); });
        // A short price stands in the middle as well.
        const auto& price = getWidget<Text>("labelPrice" + number);
        Widget& place = getWidget("price" + number);
        const float rest = price.getSize().width - price.getTextSize().width;
        place.setPosition(place.getPosition() + Vec2{rest / 2, 0});
    }
    for (const SacrificeBox& box : sacrifice.getBoxes()) {
        setText("labelBox" + std::to_string(box.id), box.threshold);
        setHandle("btnBox" + std::to_string(box.id), [this, box] { open(box); });
        EffectMgr::playForever(getWidget("shine" + std::to_string(box.id)), "baoxiang_1");
    }
    listen(model<ModelSacrifice>(), ModelSacrifice::CHANGES, [this] { refresh(); });
    listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, [this] { refresh(); });
    refresh();
    model<ModelSacrifice>().reqScrificeData();
}

void GuildScrifice::refresh() {
    const auto& sacrifice = model<ModelSacrifice>();
    const Sect* sect = model<ModelGuild>().getSect();
    setText("scrificeProgressLabel", sacrifice.getProgress());
    setText("scrificeNumLabel",
            std::to_string(sacrifice.getCount()) + "/" + std::to_string(sect ? sect->members : 0));
    getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(sacrifice.getPercent()));
    for (const SacrificeBox& box : sacrifice.getBoxes()) {
        const std::string number = std::to_string(box.id);
        setPicture("btnBox" + number,
                   sacrifice.isClaimed(box) ? "#guildScrifice/open.png" : "#guildScrifice/closed.png");
        setVisible("shine" + number, sacrifice.shines(box));
    }
    for (const Rite& rite : sacrifice.getRites()) {
        const bool isDone = sacrifice.getTodaysRite() == rite.id;
        setVisible("price" + std::to_string(rite.id), !isDone);
        setVisible("done" + std::to_string(rite.id), isDone);
    }
}

void GuildScrifice::open(const SacrificeBox& box) {
    if (!model<ModelSacrifice>().isReached(box)) return AlertView::showMessage("祭祀进度未达到");
    model<ModelSacrifice>().reqScrificeBoxData(box, untilAnswered("btnBox" + std::to_string(box.id)));
}

void GuildScrifice::offer(const Rite& rite) {
    if (model<ModelSacrifice>().checkScrifice()) return AlertView::showMessage("今天已经祭祀过了");
    openOverMask(std::make_shared<GuildScrificeTips>(rite),
                 {.opacity = 204, .popup = true, .outsideCloses = true});
}

// --- Before it is done

// What it has brought, one line after the other.
static void tellGains(const Rite& rite) {
    constexpr double BETWEEN = 0.3;
    auto& timers = session().timers;
    AlertView::showMessage(progressOf(rite));
    timers.after(BETWEEN, [rite] { AlertView::showMessage("祭祀经验+" + std::to_string(rite.exps)); });
    timers.after(2 * BETWEEN, [rite] { AlertView::showMessage(contributionOf(rite)); });
}

GuildScrificeTips::GuildScrificeTips(const Rite& rite) : BaseView(moduleName) {
    loadLayout("guildScrificeTips");
    setText("labelRite", rite.name);
    setText("progressLabel", progressOf(rite));
    setText("expLabel", expsOf(rite));
    setText("presentLabel", contributionOf(rite));
    setText("moneyLabel", rite.price.amount);
    setPicture("resouceImg", rite.price.getIcon());
    setHandle("btnSure", [this, rite] {
        model<ModelSacrifice>().reqDoScrificeData(rite, [rite](bool hasSucceeded) {
            if (hasSucceeded) tellGains(rite);
        });
        close();
    });
}
