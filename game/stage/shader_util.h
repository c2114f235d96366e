#pragma once

#include "engine/scene/drawable.h"

// Effects on pictures: a node carries one at a time, and every undo takes off whichever it is. The forms with
// an "s" reach the node and everything below it.
namespace ShaderUtil {

// Grey; the weights say how much each colour counts.
void doGray(Drawable& sprite, float grayR = 0.299f, float grayG = 0.587f, float grayB = 0.114f);
void doGrays(Node& node, float grayR = 0.299f, float grayG = 0.587f, float grayB = 0.114f);
// From -1, black, over 0 to 1, white.
void doBright(Drawable& sprite, float bValue);
void doBrights(Node& node, float bValue);

// The radius is in units of `resolution`, by default the node's size. More samples are smoother and slower.
void doGaussianBlur(Drawable& sprite, Size resolution = {}, float blurRadius = 5, float sampleNum = 2.5f);
// The same in one direction, as what flies past looks: sideways, or up and down.
void doGaussianBlurX(Drawable& sprite, Size resolution = {}, float blurRadius = 5, float sampleNum = 2.5f);
void doGaussianBlurY(Drawable& sprite, Size resolution = {}, float blurRadius = 5, float sampleNum = 2.5f);
// A glow around the picture: how far it reaches, and how strong it is.
void doGlow(Drawable& sprite, Color glowColor = {0, 255, 0}, float glowRange = 2, float glowExpand = 2);

void undoGray(Drawable& sprite);
void undoGrays(Node& node);
void undoBright(Drawable& sprite);
void undoBrights(Node& node);
void undoGaussianBlur(Drawable& sprite);
void undoGlow(Drawable& sprite);

} // namespace ShaderUtil
