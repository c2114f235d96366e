"""Table 75: the stars of the nine constellations, lit one after another.

A constellation's bonuses and costs grow with its place in the sky; its last star gives shards of a partner.
"""

from common import write_table

STONE = 7106  # the item that lights a star

# Attribute id, its name in the tip, and the bonus of one star in the first constellation.
ATTACK = (2, "攻击", 10)
DEFENCE = (3, "防御", 8)
HEALTH = (1, "生命", 36)

# The bonuses follow each other in this order on every page.
BONUSES = [ATTACK, ATTACK, DEFENCE, HEALTH, HEALTH, DEFENCE, ATTACK, HEALTH, DEFENCE]

# Per constellation: the partners whose shards its last star gives, and the stars' centres on the page. What the last
# one gives always stands over it, beside the other stars and the arrow at the page's edge.
CONSTELLATIONS = [
    ([(111, "谢沉舟")],
     [(135, 271), (216, 510), (420, 345), (657, 293), (810, 396), (905, 215)]),
    ([(4, "萧望舒")],
     [(88, 235), (244, 400), (395, 300), (540, 440), (668, 300), (800, 420), (905, 220)]),
    ([(10, "白砚")],
     [(120, 480), (150, 320), (290, 220), (450, 300), (590, 420), (750, 360), (900, 190)]),
    ([(12, "程素心")],
     [(100, 300), (230, 420), (380, 480), (480, 340), (410, 200), (580, 190), (740, 270), (900, 370)]),
    ([(5, "苏晚晴")],
     [(110, 200), (240, 310), (170, 450), (340, 500), (470, 380), (620, 450), (760, 340), (890, 430)]),
    ([(22, "江逐流")],
     [(90, 490), (220, 350), (120, 190), (330, 180), (460, 290), (600, 200), (740, 310), (880, 420)]),
    ([(8, "云中鹤")],
     [(100, 240), (200, 370), (330, 490), (430, 350), (360, 210), (540, 230), (650, 380), (790, 450), (910, 235)]),
    ([(2, "陆惊鸿")],
     [(110, 500), (240, 410), (130, 290), (270, 190), (430, 260), (530, 400), (680, 330), (780, 200), (905, 370)]),
    ([(3, "叶知秋"), (9, "秦观月")],
     [(90, 280), (220, 210), (350, 320), (250, 460), (420, 490), (560, 380), (620, 220), (770, 300), (900, 420)]),
]


def bonus_star(place, bonus):
    attribute, name, first = bonus
    value = first * place
    return {"fateType": 1, "something": f"{attribute}:{value}", "isShow": 1, "rewardTips": f"全体{name}+{value}"}


def partner_star(partners):
    """40 shards of the partner, whose head shows in the star, or of one of several with equal chance."""
    chance = 10000 // len(partners)
    return {
        "fateType": 2,
        "something": "$".join(f"2:{5000 + partner}:40:{chance}" for partner, _ in partners),
        "isShow": 0,
        "avatar": 1 if len(partners) == 1 else None,
        "rewardTips": "或".join(name for _, name in partners) + "的星墨石×40",
    }


def stars():
    number = 0
    for place, (partners, centres) in enumerate(CONSTELLATIONS, start=1):
        for position, (x, y) in enumerate(centres):
            number += 1
            last = position == len(centres) - 1
            star = partner_star(partners) if last else bonus_star(place, BONUSES[position])
            yield {
                "id": number,
                "nextKey": number + 1,
                "fateType": star["fateType"],
                "something": star["something"],
                "depleteString": f"2:{STONE}:{place}",
                "isShow": star["isShow"],
                "location": f"{x} , {y}",
                "destinyKey": place,
                "rewardTips": star["rewardTips"],
                "avatar": star.get("avatar"),
            }


rows = list(stars())
rows[-1]["nextKey"] = None
write_table(75, rows)
