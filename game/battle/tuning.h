#pragma once

// Every time (in seconds), distance (in units of the screen) and speed of a battle, in the order in which
// they are seen. All of it runs at the battle's own speed.

// --- The whole battle

// How fast it runs at each step of the speed button.
constexpr float speedForSteps[] = {1, 1.3f, 1.6f};
// Masks are stored this much smaller than they are shown.
constexpr float uiMaskScale = 0.35f;
constexpr double timeDelayAfterLastBout = 1;
// An action that takes longer than this is stuck: the next one follows.
constexpr double timeLongestAction = 40;

// --- Fighters come out of their formation, the map with them

constexpr double timeRoleOutFromEmbattle = 0.4, timeRoleBounceOutFromEmbattle = 0.2;
constexpr float offXRoleBounceOutFromEmbattle = 158;
constexpr double timeMapOutFromEmbattle = 0.4, timeMapBounceOutFromEmbattle = 0.3;
constexpr float offXMapBounceOutFromEmbattle = 128;
constexpr double timeRoleBackToEmbattle = 0.5;

// --- The blow of the elements

constexpr double timeShowWXAnim = 0.5, timeWXBlackBGFadeIn = 1, timeDelayAfterWXTextEffect = 1.7,
                 timeDelayAfterShowWXAnim = 0.5, timeWXDandao = 0.6;
// What other shots take across the whole screen; over a part of it they take that part.
constexpr double timeDandaoBase = 0.6;

// --- An ordinary blow

constexpr double timeDelayBeforeRoleMove = 0.2, timeRoleMoveBeforeAttack = 0.2,
                 timeDelayBeforeRoleAttack = 0.2, timeDelayAfterNormalAttack = 0.2,
                 timeRoleMoveAfterAttack = 0.2, timeDelayAfterRoleMoveback = 0.2,
                 timeDelayAfterNormalAttackToNextUnit = 0.1;
// How fast the effect of a blow and the figure that takes it move.
constexpr float timeScaleAnimationCommon = 1, timeScaleFightRoleCommon = 1;
constexpr double timeDelayCheckDead = 0.3, timeHPReduceEffect = 0.4;

// --- Combos

constexpr double timeDelayAfterCombo = 0.2;
constexpr float timeScaleAnimation = 1.1f, timeScaleFightRole = 1;
// How far the map runs past in a thirtieth of a second, and while an extra hit bursts.
constexpr float deltaComboX = 24, offsetBgDoEffectEx = 4;
// A whole combo of the beasts' strike, and the pause in its burst.
constexpr double timeDuration = 1.6, timeDurationBaodian = 0.35;

// --- Ultimates

constexpr double timeDefenderMoveoutInSpecial1 = 0.5, timeDelayAfterSpecialEffect2Start = 0.2,
                 timeDelayAfterSpecialEffect5Start = 0.2;
constexpr double timeLumeiSpecialStartMove = 0.4, timeLumeiSpecialMoveout = 0.5,
                 timeLumeiSpecialHitGap = 0.15;

// --- Pursuits

constexpr double timeDurZhuijiAnimFadeIn = 0.25, timeDurZhuijiAnimStay = 0.7, timeDurZhuijiAnimFadeOut = 0.2;
constexpr double timeDelayAfterDazhaoshifa = 0.3, timeDelayDurMaskShow = 0.35,
                 timeDelayBeforeZhuijiAttack = 0.5;

// --- Shakes: how often the screen jumps, how far, and for how long

struct Shake {
    double rate;
    float offset;
    double duration;
};
constexpr Shake fightViewShake{0.03, 6, 0.15}, multiShake{0.03, 10, 0.3}, effectExShake{0.03, 8, 0.2};

// --- Figures

// As they are dressed, and with torn clothes.
constexpr const char *normalSkin = "skin_zhengchang", *breakSkin = "skin_baoyi";

// --- The bars of the two sides

// The least sum of hit points that earns one, two, three and four layers.
constexpr double hpLayerCountConfig[] = {0, 20000, 100000, 500000};
