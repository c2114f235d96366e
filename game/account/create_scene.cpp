/*
 * Lets a player name his first role and sends that name to the server. The name field starts with
 * a random proposal; what he writes himself goes through the word filter and is cut to length when
 * he stops writing, and the enter button takes the field as it then stands. The button is off from
 * the request until ROLES_TOLD comes, which hides the form if there are roles by then. A film runs
 * first, and a short text over a dark veil follows its end or stands in for it.
 */
#include "game/account/create_scene.h"

#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/host/host.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input.h"
#include "game/account/entrance.h"
#include "game/account/model_login.h"
#include "game/account/title_landscape.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/skeleton_manager.h"
#include "game/text/forbidden_word.h"
#include "game/text/texts.h"

// A name's width counts 1 for a Chinese character and this for a letter.
static constexpr double LETTER = 2.0 / 3, LONGEST_NAME = 6;
// Bounds of the two random draws in onBtnName. The rows of the name table are keyed by the drawn
// number written as text.
static constexpr int FAMILY_NAMES = 77, GIVEN_NAMES = 102;
static constexpr int MAN = 1;

static constexpr const char* HERO = "npc_yunqi";
static constexpr float HERO_SCALE = 0.66f;
// Where he stands in the painting.
static constexpr Vec2 CLIFF{325, 262};

static constexpr const char* OPENING_FILM = "res/video/piantou.mp4";
static constexpr const char* INTRO = "发家致富偷小姐，奉旨泡妞偷小姐，牛X闪闪的人生即将开启";
// An opacity out of 255: the scene stays faintly visible behind the text.
static constexpr float VEILED = 200;
// In seconds. INTRO_ENDS counts from the start and includes the first fade, so the delay between
// the fades is 2 - 0.5 = 1.5.
static constexpr double FADING = 0.5, INTRO_ENDS = 2;

CreateScene::CreateScene(Value given)
    : BaseScene("CreateScene", "game.scenes.CreateScene", std::move(given)) {
    loadSheet("login0");
    auto* landscape = add<TitleLandscape>("scene/scene_create.jpg");
    loadLayout("create");
    landscape->setPosition(0, getLayout().getPosition().y);
    // He is a child of the painting, so CLIFF is measured in the painting and he keeps his place
    // when the landscape is moved.
    auto* hero = landscape->getPainting().add<Skeleton>(HERO);
    hero->setPosition(CLIFF);
    hero->setScale(HERO_SCALE);
    hero->play("npc_daiji", true);

    setHandle("btnEnter", [this] { onCreate(); });
    setHandle("btnName", [this] { onBtnName(); });
    getWidget<Input>("inputName").setEndHandler([this] { onNameWritten(); });
    model<ModelLogin>().events.bind(ModelLogin::ROLES_TOLD, lifetime().guard([this](const Value& roles) {
        display::setBtnEnabled(getWidget("btnEnter"), true);
        getWidget("root").setVisible(roles.empty());
    }));
    onBtnName();
    // Set before the film starts, so that its end finds a handler. If the film doesn't start at
    // all, the intro is shown directly.
    engine().host->callbacks["videoEnded"] = lifetime().guard([this](const Value&) { showIntro(); });
    if (!engine().host->playVideo(OPENING_FILM)) showIntro();
}

void CreateScene::showIntro() {
    const Size screen = getSize();
    auto* veil = add<ColorLayer>(Color{0, 0, 0, 255}, screen);
    veil->listenToTouches({});
    // The veil begins fully black and lightens to 200, while the text below rises from 0 to 255.
    // Both take the same steps, so they vanish together after 2.5 seconds and remove themselves.
    veil->run(sequence(fadeTo(FADING, VEILED), delay(INTRO_ENDS - FADING), fadeTo(FADING, 0), removeSelf()));

    auto* intro = add<Text>(INTRO);
    TextStyle style = Text::PLAIN;
    style.size = 30;
    intro->setStyle(style);
    intro->setPosition(screen.width / 2, screen.height / 2);
    intro->setOpacity(0);
    intro->run(sequence(fadeTo(FADING, 255), delay(INTRO_ENDS - FADING), fadeTo(FADING, 0), removeSelf()));
}

void CreateScene::onBtnName() {
    const Value names = TableMetaHelper::getData(DIC_NAME_RANDOM);
    // Family and given name are drawn separately, so they usually come from different rows.
    const Value family = names[std::to_string(randomWhole(1, FAMILY_NAMES))]["surName"];
    const Value given = names[std::to_string(randomWhole(1, GIVEN_NAMES))]["manName"];
    getWidget<Input>("inputName").setText(family.text() + given.text());
}

void CreateScene::onNameWritten() {
    auto& input = getWidget<Input>("inputName");
    const std::string written = input.getText();
    std::string name = ForbiddenWord(written);
    // Measured after the filter, because the filtered text is what stays. Four Chinese characters
    // and two letters come to 5.33 and fit; ten letters come to 6.67 and are cut.
    if (findStrLen(name, LETTER) > LONGEST_NAME) {
        AlertView::showMessage("不能超过6个汉字");
        name = subChina(name, 0, LONGEST_NAME, LETTER);
    }
    input.setText(name);
    // He sees it before it is his for good.
    if (name != written) input.letPlayerLook();
}

void CreateScene::onCreate() {
    // Trimmed first, so that a name of nothing but spaces counts as empty.
    const std::string name = trimmed(getWidget<Input>("inputName").getText());
    if (name.empty()) return AlertView::showMessage("昵称不能为空");

    // Turned off before the request leaves, so that a second tap can't ask for a second role.
    display::setBtnEnabled(getWidget("btnEnter"), false);
    // Has to come before the request: the entrance must know that the next role is new when the
    // answer arrives.
    entrance().expectNewRole();
    model<ModelLogin>().createRole(name, MAN);
}
