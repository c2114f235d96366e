/*
 * Builds frame animations whose path is a folder plus a name, and plays the movement of that same
 * name. The functions that take a node add the effect to it and return a plain pointer; the others
 * hand over an effect that the caller has still to add. Preloading holds the picture sheet of a
 * common effect until it is let go.
 */
#include "game/stage/effect_mgr.h"

#include "engine/engine.h"

static constexpr const char* COMMON = "common/";

std::shared_ptr<FrameAnimation> EffectMgr::getEffect(std::string_view name, bool loop) {
    return getFightEffect(COMMON, name, loop);
}

std::shared_ptr<FrameAnimation> EffectMgr::getFightEffect(std::string_view folder, std::string_view name,
                                                          bool loop) {
    // Callers have to check for null before they use the result.
    if (name.empty()) return nullptr;
    auto effect = std::make_shared<FrameAnimation>(std::string(folder).append(name));
    effect->play(name, loop);
    return effect;
}

static FrameAnimation* addEffect(Node& to, std::string_view name, std::string_view folder) {
    auto* effect = to.add<FrameAnimation>(std::string(folder).append(name));
    // The middle is worked out once, so the node needs its final size by now.
    effect->setPosition(to.getSize().width / 2, to.getSize().height / 2);
    return effect;
}

FrameAnimation* EffectMgr::playOnce(Node& over, std::string_view name, std::string_view folder) {
    FrameAnimation* effect = addEffect(over, name, folder);
    effect->setOrder(1);
    effect->playOnce(name);
    return effect;
}

FrameAnimation* EffectMgr::playForever(Node& in, std::string_view name) {
    FrameAnimation* effect = addEffect(in, name, COMMON);
    effect->play(name, true);
    return effect;
}

void EffectMgr::addArmatureFileInfo(std::string_view name) {
    if (name.empty()) return;
    std::string path = std::string(COMMON).append(name);
    if (engine().motions.frames(path)) engine().pictures.hold(MotionFiles::sheetOf(path));
}

void EffectMgr::removeArmatureFileInfo(std::string_view name) {
    // The path is put together as in addArmatureFileInfo, so that this names the same sheet.
    if (!name.empty()) engine().pictures.letGo(MotionFiles::sheetOf(std::string(COMMON).append(name)));
}
