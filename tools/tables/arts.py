"""The arts (table 104), their effects (102) and pieces (103), and what their levels (97) and stages (98) cost.

Each quality has ten arts, one to attack and one to defend for each element.
"""

from common import write_table

ELEMENTS = "金木水火土"
ANY, COMMON, POWER, PASSIVE = range(4)  # the skill that an art serves
ATTACK_EFFECT, GUARD_EFFECT = 131, 141  # of metal; the other elements follow

# Quality: the first art, the skill its attack arts serve, the initial values of attack and defence,
# pieces to an art, their price, the share of the basic costs in per cent.
QUALITIES = {
    2: (1001, ANY, 50, 30, 10, 700, 100),
    3: (2001, COMMON, 80, 48, 20, 1500, 150),
    4: (3001, POWER, 120, 72, 30, 3000, 200),
    5: (4001, ANY, 180, 108, 50, 6000, 300),
}

# By quality, in the order of the elements: five to attack, five to defend.
NAMES = {
    2: "磨刀诀 伐柴诀 挑水诀 烧火诀 搬砖诀 铁布衫 藤萝步 踩水步 暖身功 扎马功",
    3: "碎金掌 折梅手 分水刺 燎原指 裂石拳 金钟罩 青竹势 流云袖 辟火诀 稳如山",
    4: "万剑归鞘 落叶归根 百川到海 星火燎原 五岳压顶 金城汤池 草木皆兵 细水长流 浴火重生 厚德载物",
    5: "庚金斩月经 长春不老经 沧海龙吟经 赤日焚天经 大地无疆经 不坏金身录 枯荣自在录 玄冰映雪录 离火护心录 山河永固录",
}
# What people who couldn't read their pages have used them for.
USES = {2: "包过烧饼，至今有股芝麻香", 3: "糊过窗户，破洞正好在口诀上", 4: "记过客栈的账，赊账的越来越能打",
        5: "夹过鞋样，绣娘如今走路没有声音"}


def arts():
    for quality, (first, serves, attack, guard, *_) in QUALITIES.items():
        for place, name in enumerate(NAMES[quality].split()):
            guards, element = divmod(place, len(ELEMENTS))
            sign = ELEMENTS[element]
            yield {
                "id": first + place,
                "name": name,
                "type": PASSIVE if guards else serves,
                "quality": quality,
                "five": element + 1,
                "restoreScale": 90,
                "icon": f"xf_{first + place}.jpg",
                "details": f"{sign}属性防御+{{0}}" if guards else f"使技能额外提升{{0}}点{sign}属性攻击",
                "stepDetails": f"提升{sign}属性{'防御' if guards else '攻击'}{{0}}%",
                "isXinfa": 1,
            }


def effects(rows):
    for number, art in enumerate(rows):
        _, _, attack, guard, *_ = QUALITIES[art["quality"]]
        guards = art["id"] % 1000 > len(ELEMENTS)
        value = guard if guards else attack
        yield {
            "id": 2000 + number,
            "fatherKey": art["id"],
            "comment": art["details"],
            "effectType": (GUARD_EFFECT if guards else ATTACK_EFFECT) + art["five"] - 1,
            "targetType": 4,
            "scopeType": 0,
            "actionCount": 1,
            "probability": 10000,
            "initValue": value,
            "levelUp": 4 * value,  # in tenths
            "reteType": 1,
            "showIcon": 0,
            "restraint": 100,
            "sameScale": 20,
            "show": 1,
            "icon": "item_8.jpg",
        }


def pieces(rows):
    for art in rows:
        quality = art["quality"]
        _, _, _, _, count, price, _ = QUALITIES[quality]
        yield {
            "id": 5900 + 100 * quality + art["id"] % 1000,
            "name": f"{art['name']}残卷",
            "piles": 9999,
            "quality": quality,
            "priceString": f"1:2:{price}",
            "fatherKey": art["id"],
            "scrapCount": count,
            "icon": art["icon"],
            "tag": 1,
            "details": f"《{art['name']}》散落在江湖里的几页，有的{USES[quality]}。外出探险时留心脚下，便能捡到。",
            "source": f"收集{count}个心法残卷可以合成完整心法",
        }


LEVELS = 40
# True qi of each of the first levels, and coins in units of 260; after them both rise evenly.
QI = [60, 70, 90, 120, 140, 190, 240, 280, 330, 380, 430, 480, 520, 570]
COINS = [10, 11, 12, 13, 15, 17, 19, 23, 27, 31, 35, 39, 43, 47]
COIN_UNIT = 260


def levels():
    number = 0
    for quality, (*_, share) in QUALITIES.items():
        total = 0
        for level in range(1, LEVELS + 1):
            beyond = max(level - len(QI), 0)
            total += (QI[-1] if beyond else QI[level - 1]) + 50 * beyond
            coins = (COINS[-1] if beyond else COINS[level - 1]) + 4 * beyond
            number += 1
            yield {
                "id": number,
                "levelKey": level,
                "qualityKey": quality,
                "vitality": total * share // 100,
                "something": f"1:2:{coins * COIN_UNIT * share // 100}",
                "teamlevel": 2 * level,
            }


TEAM_LEVELS = [0, 10, 20, 30, 35, 40, 45, 50, 55, 60, 65]
PIECES = [0, 10, 20, 40, 60, 80, 100, 120, 140, 160, 180]
BONUS = {
    2: [0, 5, 9, 13, 17, 21, 25, 29, 33, 37, 41],
    3: [0, 6, 10, 14, 18, 22, 26, 30, 34, 38, 42],
    4: [0, 7, 12, 17, 22, 27, 32, 37, 42, 47, 52],
    5: [0, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55],
}
TEA = {
    2: [30, 50, 90, 130, 210, 290, 450, 610, 930, 1250, 1250],
    3: [40, 70, 130, 190, 310, 430, 670, 910, 1390, 1870, 1870],
    4: [50, 90, 170, 250, 410, 570, 890, 1210, 1850, 2490, 2490],
    5: [60, 110, 210, 310, 510, 710, 1110, 1510, 2310, 3110, 3110],
}


def stages():
    """The top stage was added last, so its rows come last."""
    top = len(PIECES)
    order = [(quality, stage) for quality in BONUS for stage in range(1, top)] + [(quality, top) for quality in BONUS]
    for number, (quality, stage) in enumerate(order, start=1):
        yield {
            "id": number,
            "stageKey": stage,
            "qualityKey": quality,
            "percentage": BONUS[quality][stage - 1],
            "scrapCount": PIECES[stage - 1],
            "something": f"2:7126:{TEA[quality][stage - 1]}",
            "teamlevel": TEAM_LEVELS[stage - 1],
        }


catalogue = list(arts())
write_table(104, catalogue)
write_table(102, effects(catalogue))
write_table(103, pieces(catalogue))
write_table(97, levels())
write_table(98, stages())
