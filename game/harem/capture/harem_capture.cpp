/*
 * Redraws its pages from ModelCapture and ModelHarem whenever they report news: the constructor
 * subscribes to their events, fills the rivals and the log at once, and sets up a repeated request
 * for fresh data. Buttons mostly send requests, and the lists change when the answers come back as
 * events. Winning a challenge and visiting a guest both end in enter(), which plays the journey,
 * closes this view and hands the visit to the callback given at construction. The pause between
 * challenges is kept on the model as coolEnd and isCooling, and showCoolTime() turns it into
 * buttons and a running clock.
 */
#include "game/harem/capture/harem_capture.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/countdown.h"
#include "game/common/keep_looking.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/backdrop.h"
#include "game/harem/harem_rules.h"
#include "game/harem/home/journey.h"
#include "game/harem/model_harem.h"
#include "game/harem/questions.h"
#include "game/stage/alert_view.h"
#include "game/stage/interaction.h"
#include "game/text/game_color.h"

#include <optional>
#include <ranges>

// The order must match enum Page, which counts from 1: the first button opens RIVALS, the second
// GUESTS, the third LOG.
static const std::vector<std::string> TABS = {"btnCapture", "btnOtherHarem", "btnFightInfo"};
static constexpr double BETWEEN_TAPS = 0.5;
// What the row of rivals is wide at most, one of them, and what lies between two.
static constexpr float ROOM = 920, CARD = 280, GAP = 20;

HaremCapture::HaremCapture(std::function<void(const ModelCapture::Visit& visit)> arrived)
    : BaseView(moduleName), arrived(std::move(arrived)) {
    loadSheet("harem0");
    loadLayout("haremCapture");
    showBackdrop(getWidget("bg"), "res/img/harem/hougongduoai_dikuang4.png");
    setText("Label_payTiLi", "每次切磋消耗精力" + std::to_string(HaremRules::challengeCost()));
    setHandle("btnBack", [this] { close(); });
    setHandle("btnUpdate", [this] {
        model<ModelCapture>().reqUpdateCaptureData(untilAnswered(
            "btnUpdate", [this](bool) { interaction::cooldown(&getWidget("btnUpdate"), BETWEEN_TAPS); }));
    });
    // Ending the pause is asked about first, and the request goes out from the answer. The end is
    // compared with the server's time, not the device's.
    setHandle("btnClearTime", [this] {
        askToEndCapturePause(lifetime().guard([this] {
            auto& capture = model<ModelCapture>();
            // It may have ended while he was thinking.
            if (capture.coolEnd > model<ModelUser>().getServerTime())
                capture.reqClearCdTime(untilAnswered("btnClearTime"));
        }));
    });
    setHandle("btnLeft", [this] { getWidget<ListView>("guests").scrollTo(0, 0.3); });
    setHandle("btnRight", [this] { getWidget<ListView>("guests").scrollTo(100, 0.3); });
    // The guests are redrawn here only while their page is open, as showPage() fills them anew
    // when it is opened. The rivals are redrawn whatever the page.
    listen(model<ModelCapture>(), ModelCapture::CAPTURE_DATA_BACK, [this] {
        showRivals();
        if (tabs.getChosen() == GUESTS) showGuests();
    });
    listen(model<ModelHarem>(), ModelHarem::REQHAREMDATABACK, [this] { showLog(); });
    // By then a guest may have gone, too.
    listen(model<ModelCapture>(), ModelCapture::HAREM_CD_BACK, [this] {
        showCoolTime();
        showRed();
    });
    listen(Event::NOTIFY_RESOURCE_UPDATE, [this] { showRed(); });
    tabs.set(*this, TABS, [this](int page) { showPage(page); });
    showRivals();
    showLog();
    // Who is out, and who was fetched home.
    keepLooking(*this, [] { model<ModelCapture>().reqCaptureData(); });
}

void HaremCapture::showPage(int page) {
    // The panels stand in page order, so index 0 belongs to page 1. With page 2, just
    // "otherharemPanel" stays visible.
    const char* panels[] = {"rivalPanel", "otherharemPanel", "fightPanel"};
    for (int i = 0; i < 3; i++) setVisible(panels[i], i + 1 == page);
    if (page == GUESTS) showGuests();
    showRed();
}

void HaremCapture::showRed() {
    tabs.setRedVisible(RIVALS, model<ModelCapture>().checkJIliRed());
    tabs.setRedVisible(GUESTS, model<ModelCapture>().checkIntimateSceneRed());
}

// --- Whom to challenge

// What a companion's card shows on both pages.
static void showGirl(Cell& cell, int fatherKey, const std::string& owner, int level) {
    const Value girl = TableMetaHelper::getRow(DIC_HAREM, fatherKey);
    cell.setPicture("half", "res/head/" + girl["half"].text());
    cell.setText("girlName", girl["name"]);
    cell.setText("ownerName", owner);
    cell.setText("level", level);
}

void HaremCapture::showRivals() {
    showRed();
    showCoolTime();
    const auto& rivals = model<ModelCapture>().getRivals();
    // A few stand in the middle.
    const auto count = static_cast<float>(std::max<size_t>(1, rivals.size()));
    Widget& room = getWidget("rivals");
    // The width follows the number of cards so that a short row can be centred: one rival takes
    // 280, two take 580, three 880, and four would need 1180 but get 920 and have to scroll.
    // Counting at least one keeps an empty list from giving a width of -20.
    room.setSize({std::min(ROOM, count * CARD + (count - 1) * GAP), room.getSize().height});
    const auto show = [this](Cell& cell, const ModelCapture::Rival& rival) {
        showGirl(cell, rival.fatherKey, rival.playerName, rival.playerLevel);
        cell.setText("note", "战力：" + shortNumber(rival.playerCombat));
        cell.setVisible("free", false);
        cell.setVisible("enemyImg", rival.enemys > 0);
        cell.setVisible("intimateImg", false);
        cell.setText("btnFight", "切磋");
        // The rival is captured by value, because the model's list can be replaced before the
        // button is tapped.
        cell.setHandle("btnFight", [this, &cell, rival] { challenge(cell, rival); });
    };
    // Others may come while a finger goes to one of them.
    fillList("rivals", rivals, show, &ModelCapture::Rival::beautyKey);
}

void HaremCapture::challenge(Cell& cell, const ModelCapture::Rival& rival) {
    // One after the other: each costs energy, and leads into a home.
    if (std::exchange(isChallenging, true)) return;
    // The first callback receives the visit and leads on into the home; the second hears whether
    // the request succeeded. The flag is cleared in the second, on failure too, or no further
    // challenge could be started from this view.
    model<ModelCapture>().reqCaptureFight(
        rival, lifetime().guard([this](const ModelCapture::Visit& visit, bool wasGuarded) {
            if (!wasGuarded) AlertView::showMessage("对方无人防守，直接胜利");
            enter(visit);
        }),
        lifetime().guard([this, rested = cell.untilAnswered("btnFight")](bool succeeded) {
            isChallenging = false;
            rested(succeeded);
        }));
}

// While the time runs the list can still be changed, until there were too many changes.
void HaremCapture::showCoolTime() {
    const auto& capture = model<ModelCapture>();
    // Three states come out of this. Without a pause the list can be updated and no time shows.
    // With a pause but no isCooling the time runs and updating still works. With both, the update
    // button gives way to the one that ends the pause, and the time turns to the other colour.
    const bool isRunning = capture.coolEnd > model<ModelUser>().getServerTime(),
               mustClear = isRunning && capture.isCooling;
    setVisible("btnUpdate", !mustClear);
    setVisible("btnClearTime", mustClear);
    Widget& time = getWidget("Label_cdTime");
    time.setVisible(isRunning);
    time.setColor(HEX2RGB(mustClear ? color::_ed1212 : color::_fffddb));
    // When the time is up this method runs again, finds the pause over, hides the clock and brings
    // the update button back.
    countDown(time, isRunning ? capture.coolEnd : 0, TimeUtil::formatHourTime, [this] { showCoolTime(); });
}

// --- Who is here

// A row of three has free places; one guest sits in its middle.
void HaremCapture::showGuests() {
    std::vector<std::optional<ModelCapture::Guest>> places;
    for (const auto& guest : model<ModelCapture>().getGuests()) places.emplace_back(guest);
    // One guest becomes free, guest, free; two become guest, guest, free; none gives three free
    // places. More than three are kept as they are, since the row is only ever lengthened.
    if (places.size() == 1) places.insert(places.begin(), std::nullopt);
    if (places.size() < 3) places.resize(3);
    fillList("guests", places, [this](Cell& cell, const std::optional<ModelCapture::Guest>& guest) {
        cell.setVisible("card", guest.has_value());
        cell.setVisible("free", !guest);
        // Everything below reads the guest through the optional, so a free place has to stop here.
        if (!guest) return;
        showGirl(cell, guest->fatherKey, guest->enemyName, guest->enemyLevel);
        auto words = [](double seconds) {
            return std::to_string(ModelCapture::Stay::toMinutes(seconds)) + "分钟后回家";
        };
        // When a stay runs out the whole row is built again from the model, not just this cell,
        // because the places of the others depend on the number of guests.
        countDown(cell.getWidget("note"), guest->stay.getEnd(), words, [this] { showGuests(); });
        cell.setVisible("enemyImg", false);
        cell.setVisible("intimateImg", HaremRules::isFirstToday(guest->eveningTime));
        cell.setText("btnFight", "进入");
        // The guest is copied into the handler, as the local list of places is gone by the time of
        // a tap.
        cell.setHandle("btnFight", [this, guest] {
            enter({guest->beautyKey, guest->fatherKey, guest->enemyName});
        });
    });
}

void HaremCapture::enter(const ModelCapture::Visit& visit) {
    travel("正在去往" + visit.ownerName + "家…", lifetime().guard([this, visit] {
        // The callback is copied before close(), since the member belongs to this view and must
        // not be needed after closing. Closing comes first so that whatever the callback opens
        // isn't laid over this page.
        const auto arrive = arrived;
        close();
        arrive(visit);
    }));
}

// --- Who has called

void HaremCapture::showLog() {
    const auto& log = model<ModelCapture>().getLog();
    setVisible("noLog", log.empty());
    // The log is walked backwards, so its last entry stands at the top.
    fillList("log", std::views::reverse(log), [](Cell& cell, const ModelCapture::Absence& absence) {
        // The stay's start is in milliseconds and the server's time in seconds: a start of 90500
        // becomes 90, and at second 150 the line speaks of 60 seconds ago.
        const double seconds = model<ModelUser>().getServerTime() - std::floor(absence.stay.since / 1000);
        const Value girl = TableMetaHelper::getRow(DIC_HAREM, absence.fatherKey);
        cell.setText("line", TimeUtil::formatWordTime(seconds) + "前，" + absence.complyName +
                                 "登门拜访，请" + girl["name"].text() + "去喝茶了");
    });
}
