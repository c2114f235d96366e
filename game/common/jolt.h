#pragma once

#include "engine/scene/node.h"

// Something heavy has landed: everything jumps and comes to rest where it was.
void jolt(Node& view);
// Two things have hit each other: everything trembles for a moment.
void shake(Node& view);
