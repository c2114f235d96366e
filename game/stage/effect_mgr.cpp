#include "game/stage/effect_mgr.h"

#include "engine/engine.h"

static constexpr const char* COMMON = "common/";

std::shared_ptr<FrameAnimation> EffectMgr::getEffect(std::string_view name, bool loop) {
    return getFightEffect(COMMON, name, loop);
}

std::shared_ptr<FrameAnimation> EffectMgr::getFightEffect(std::string_view folder, std::string_view name,
                                                          bool loop) {
    if (name.empty()) return nullptr;
    auto effect = std::make_shared<FrameAnimation>(std::string(folder).append(name));
    effect->play(name, loop);
    return effect;
}

void EffectMgr::addArmatureFileInfo(std::string_view name) {
    if (name.empty()) return;
    std::string path = std::string(COMMON).append(name);
    if (engine().motions.frames(path)) engine().pictures.hold(MotionFiles::sheetOf(path));
}

void EffectMgr::removeArmatureFileInfo(std::string_view name) {
    if (!name.empty()) engine().pictures.letGo(MotionFiles::sheetOf(std::string(COMMON).append(name)));
}
