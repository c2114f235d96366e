#pragma once

#include "localserver/role.h"

// Works out what an art gives to who carries it, after it has grown or come to him.
void artChanged(Role& role, Value art);
