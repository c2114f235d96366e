#pragma once

#include "game/battle/motion/battlefield.h"

// How the actions of a battle go, step by step. Each play stands in the file that is named here. They are
// called by Battlefield::play() and by each other, and end when what they show is over.

// entrance.cpp: the fighters come on stage, those of the last action who aren't needed leave it, and somebody
// may have something to say.
Script enter(Battlefield& field, const FightAction& action);
// The same for two alone, or for one. When nobody was there before, the ground may rebound under them.
Script enterPair(Battlefield& field, Fighter& attacker, Fighter* target, bool rebounds = true);
// Lets a figure come out of the corner of its side.
void come(Battlefield& field, FightRole& figure);
// Everybody leaves but these two, who stay in their new roles if they are there.
void clearStage(Battlefield& field, const Fighter* attacker, const Fighter* target);

// five_elements.cpp: an element overcomes another, before the action itself.
Script overcome(Battlefield& field, const FightAction& action);

// attack.cpp: the ordinary attack, from the dash to the hit; and the hit itself, whoever brought it about.
Script attack(Battlefield& field, const FightAction& action);
Script land(Battlefield& field, const FightAction& action);
// Who has fallen goes.
Script checkFightDead(Battlefield& field);

// combo.cpp: a run of hits on one target, with what bursts on him afterwards.
Script combo(Battlefield& field, const FightAction& action);
// states.cpp: a combo leaves its target frozen, petrified, burning or in torn clothes.
Script befall(Battlefield& field, FightRole& target, BuffType state);

// pursuit.cpp: somebody else goes on where the last action stopped.
Script pursue(Battlefield& field, const FightAction& action);

// ultimate.cpp: a close-up fills the screen, and the target is driven through the land.
Script closeUp(Battlefield& field, const FightAction& action);
// The flash with which the other great blows begin.
void castFlash(Battlefield& field, Vec2 at);

// healing.cpp: a team is healed in its formation.
Script heal(Battlefield& field, const FightAction& action);
