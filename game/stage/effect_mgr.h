#pragma once

#include "engine/motion/frame_animation.h"

// The game's effects, each named by its folder, which is also the name of its movement.
namespace EffectMgr {
// A new effect from res/animations/common/NAME/ that plays already, once or again and again; nothing without
// a name.
std::shared_ptr<FrameAnimation> getEffect(std::string_view name, bool loop = false);
// The same from another folder of res/animations/, which ends in "/" ("fight/comboEx/").
std::shared_ptr<FrameAnimation> getFightEffect(std::string_view folder, std::string_view name,
                                               bool loop = false);
// Plays an effect once over the middle of a node, above what is in it. It is gone afterwards; what it hands
// out may be placed elsewhere.
FrameAnimation* playOnce(Node& over, std::string_view name, std::string_view folder = "common/");
// Plays a common effect again and again in the middle of a node.
FrameAnimation* playForever(Node& in, std::string_view name);
// Reads a common effect now, so that its first showing doesn't have to wait, and keeps it until it is
// removed. Without a name both do nothing.
void addArmatureFileInfo(std::string_view name);
void removeArmatureFileInfo(std::string_view name);
} // namespace EffectMgr
