#pragma once

#include "engine/motion/skeleton.h"

// The companion who asks and deals: she waves, and is happy with the player when he does well.
namespace Hostess {
Skeleton* stand(Node& panel, int beautyKey);
void rejoice(Skeleton& girl);
} // namespace Hostess
