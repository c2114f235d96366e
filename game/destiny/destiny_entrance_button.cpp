/*
 * Shows the entrance to the star map as locked or open and reacts to a tap. updateUI sets
 * everything from the current state of the models, once at the start and again at each event
 * listened to. conditionIn words the opening condition for both the label and the message that a
 * tap on the locked entrance brings.
 */
#include "game/destiny/destiny_entrance_button.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/destiny/destiny_main_view.h"
#include "game/destiny/model_destiny.h"
#include "game/session/def_modules.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"
#include "game/text/texts.h"

static constexpr int BY_STORY = 1, BY_LEVEL = 5;

DestinyEntranceButton::DestinyEntranceButton() : BaseView(moduleName) {
    loadLayout("destinyEntrance");
    EffectMgr::playForever(getWidget("light"), "effect_tianming_tianming");
    setHandle("star", [this] { open(); });
    listen({Event::STORY_RESULTBACK, Event::NOTIFY_PROP_UPDATE, Event::NOTIFY_MODULE_OPEN},
           [this] { updateUI(); });
    listen(model<ModelDestiny>(), ModelDestiny::DESTINY_ENTERRED_UPDATE, [this] { updateUI(); });
    updateUI();
}

// The conditions column holds a kind and a number: "5:30" with "{0}级开放" gives "30级开放". Any other
// kind has no words, so the label stays empty and open shows no message.
static std::string conditionIn(const char* byStory, const char* byLevel) {
    const Value condition =
        splitText(TableMetaHelper::getRow(DIC_MODULES, MODULE_DESTINY)["conditions"], ':');
    const char* words = condition[0] == BY_STORY ? byStory : condition[0] == BY_LEVEL ? byLevel : "";
    return formatWithParamsEx(words, condition[1]);
}

void DestinyEntranceButton::updateUI() {
    const bool isOpen = model<ModelUser>().isModuleOpen(MODULE_DESTINY);
    setVisible("light", isOpen);
    setVisible("locked", !isOpen);
    setText("labelCondition", isOpen ? "" : conditionIn("剧情达到第{0}节开放", "{0}级开放"));
    setVisible("red", model<ModelDestiny>().isPromptRedPoint());
}

void DestinyEntranceButton::open() const {
    if (model<ModelUser>().isModuleOpen(MODULE_DESTINY)) {
        DestinyMainView::show();
    } else if (const std::string condition = conditionIn("剧情达到第{0}节开放", "角色等级达到{0}开放");
               !condition.empty()) {
        AlertView::showMessage(condition);
    }
}
