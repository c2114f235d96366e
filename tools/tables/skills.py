"""Table 23, the battle skills of partners and opponents, and table 47, what raising a partner's skills costs.

The value of a skill at level L is its base plus L times its growth; it takes the place of {0} in the words.
"""

from common import write_table
from partners import ATTACK, PARTNERS

COMMON, POWER, PASSIVE = 1, 2, 3
HARM, HEAL = 1, 2

ELEMENTS = {1: "jin", 2: "mu", 3: "shui", 4: "huo", 5: "tu"}
# How a power skill is staged: a close-up that has room for one target, a flash, blows that fall in waves.
LONG_CAST, SHORT_CAST, WAVES = "1_1", "2_1", "2_2"

# The power skills: what they do, the base value, its growth, extra hits of a combo, and the opening. Words are short: a
# partner's window shows sixteen letters, name and all.
ALL = ("攻击{0}%的全体伤害", 120, 3, 0, SHORT_CAST)
FLOOD = ("攻击{0}%的全体伤害", 120, 3, 0, WAVES)
ROW = ("攻击{0}%的前排伤害", 170, 4, 0, SHORT_CAST)
ONE = ("攻击{0}%的单体伤害", 280, 6, 0, LONG_CAST)
COMBO = ("攻击{0}%的单体连击", 80, 2, 2, WAVES)
CURE = ("攻击{0}%的全体治疗", 110, 3, 0, SHORT_CAST)

POWER_SKILLS = {
    1: FLOOD, 2: ONE, 3: CURE, 4: COMBO, 5: ALL, 6: ROW, 7: CURE, 8: COMBO, 9: FLOOD, 10: ROW, 11: ALL, 12: CURE,
    13: ONE, 14: ALL, 15: CURE, 22: ROW, 102: COMBO, 109: ONE, 110: FLOOD, 111: ONE, 116: CURE, 201: COMBO, 202: CURE,
    205: ROW,
}

# The passive skills: which property grows, its name, the base value, its growth and its unit.
LIFE = (1, "生命", 200, 60, "")
FORCE = (2, "攻击", 30, 9, "")
GUARD = (3, "防御", 20, 6, "")
AIM = (8, "命中", 40, 12, "")
DODGE = (7, "闪避", 20, 6, "")
CRITICAL = (5, "暴击", 20, 6, "")
HEALING = (13, "治疗效果", 5, 1, "%")

PASSIVE_SKILLS = {
    1: FORCE, 2: AIM, 3: HEALING, 4: DODGE, 5: CRITICAL, 6: LIFE, 7: LIFE, 8: DODGE, 9: GUARD, 10: DODGE, 11: CRITICAL,
    12: HEALING, 13: FORCE, 14: GUARD, 15: GUARD, 22: GUARD, 102: CRITICAL, 109: AIM, 110: FORCE, 111: LIFE, 116: FORCE,
    201: FORCE, 202: HEALING, 205: LIFE,
}


def skill(key, kind, base, growth, details, title, *, hits=0, harm=HARM, area=False, cast=None, name=None, element=None,
          orbs=False, prop=None):
    finish = orbs and cast == WAVES  # the extra damage comes in one blow at the end, not in orbs
    effect = f"effect_lianji_{element}" if element else "effect_guaiwugongji"
    strikes = kind != PASSIVE
    return {
        "id": key,
        "name": kind,
        "skillType": kind,
        "rate": 100,
        "comboNum": hits,
        "comboType": 1,
        "harmType": harm,
        "targetType": 2,
        "scopeType": 7,
        "chance": int(kind == POWER),
        "power": {COMMON: 50, POWER: -100, PASSIVE: 0}[kind],
        "baseValue": base,
        "growthValue": growth,
        "propertyKey": prop,
        "isAOE": int(area),
        "attEff": cast,
        "hitEff": effect if strikes and harm == HARM else None,
        "textImg": name,
        "comboEx": f"finish_{element}" if finish else f"orb_{element}" if orbs else None,
        "comboExEffect": f"orb_{element}_burst" if orbs and not finish else None,
        "comboExType": int(finish) if orbs else None,
        "details": details,
        "titleDetails": title,
        "hitEffSound": ("heal" if harm == HEAL else f"hit_{element or 'npc'}") if strikes else None,
        "comboExEffectSound": "orb_burst" if orbs and not finish else None,
    }


def opponent_skills():
    harm, title = "造成相当于攻击{0}%的伤害", "伤害{0}%"
    return [
        skill(1, COMMON, 120, 0, f"对一名敌人{harm}。", title),
        skill(2, POWER, 88000, 0, "对所有敌人造成{0}点伤害。", "伤害{0}", area=True, cast=SHORT_CAST),
        skill(3, COMMON, 140, 0, f"对一名敌人{harm}。", title),
        skill(4, POWER, 98000, 0, "对所有敌人造成{0}点伤害。", "伤害{0}", area=True, cast=SHORT_CAST),
        skill(5, PASSIVE, 50, 5, "防御提高{0}点。", "防御+{0}", prop=3),
        skill(6, PASSIVE, 500, 50, "生命提高{0}点。", "生命+{0}", prop=1),
    ]


def partner_skills():
    for key, _, _, element, _, kind, _, _, _, common, power, passive in PARTNERS:
        sign = ELEMENTS[element]
        yield skill(10 * key + 1, COMMON, 100, 2, f"【{common[0]}】攻击{{0}}%的单体伤害。", "伤害{0}%",
                    element=sign)

        shape = POWER_SKILLS[key]
        deed, base, growth, hits, cast = shape
        harm = HEAL if shape is CURE else HARM
        yield skill(10 * key + 2, POWER, base, growth, f"【{power[0]}】{deed}。",
                    "恢复{0}%" if harm == HEAL else "伤害{0}%", hits=hits, harm=harm, area=shape in (ALL, FLOOD, CURE), cast=cast,
                    name=f"skill_{10 * key + 2}.png#{len(power[0])}#{kind}", element=sign,
                    orbs=kind == ATTACK and harm == HARM)

        prop, grows, base, growth, unit = PASSIVE_SKILLS[key]
        yield skill(10 * key + 3, PASSIVE, base, growth, f"【{passive[0]}】{grows}提高{{0}}{unit or '点'}。",
                    f"{grows}+{{0}}{unit}", prop=prop)


LEVELS = 100
PRICE_BY_TYPE = {COMMON: 100, POWER: 150, PASSIVE: 120}  # per cent
PRICE_BY_STARS = {3: 100, 4: 120, 5: 150}


def coins(level):
    """Gentle for the first eleven levels, steep after them."""
    return 224 + 39 * (min(level, 11) - 1) + 390 * max(level - 11, 0)


def raises():
    number = 0
    for stars, by_stars in PRICE_BY_STARS.items():
        for kind, by_type in PRICE_BY_TYPE.items():
            for level in range(1, LEVELS + 1):
                number += 1
                yield {
                    "id": number,
                    "starKey": stars,
                    "skillType": kind,
                    "level": level,
                    "needSomething": f"1:2:{coins(level) * by_stars * by_type // 10000}",
                    "heroLevel": level,
                    "teamLevel": 0,
                }


write_table(23, [*opponent_skills(), *partner_skills()])
write_table(47, raises())
