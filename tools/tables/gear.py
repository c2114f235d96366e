#!/usr/bin/env python3
"""Table 7, the gear that partners wear, and table 6, the six pieces each partner wants at each quality.

Gear comes in four grades. White and green pieces are found in dungeons, better ones are made from them.
Each kind of partner (defence, attack, support) has a line of its own; at the top quality the lines meet
in six heirlooms.
"""

import json

from common import DATA, write_table

DEFENCE, ATTACK, SUPPORT = 1, 2, 3
WEAPON, HAT, COAT, BELT, BOOTS, CHARM = range(6)

# Number within its grade: line, slot, attributes of the white piece, names from white to purple.
PIECES = {
    1: (ATTACK, WEAPON, {2: 8, 8: 23}, "竹剑 青锋剑 流云剑 照夜剑"),
    4: (ATTACK, HAT, {1: 60, 5: 12}, "布头巾 逍遥巾 银丝冠 凌云冠"),
    8: (ATTACK, COAT, {1: 90, 7: 14}, "粗布短衫 利落劲装 云纹劲装 追风锦袍"),
    10: (ATTACK, BELT, {2: 5, 5: 14}, "麻绳腰带 牛皮腰带 银扣腰带 盘蛇玉带"),
    20: (ATTACK, BOOTS, {7: 16, 8: 16}, "编花草鞋 赶路快靴 踏雪靴 乘风靴"),
    24: (ATTACK, CHARM, {2: 6, 5: 16}, "木剑坠 铜虎符 银狼牙 赤焰玦"),
    2: (DEFENCE, WEAPON, {2: 6, 6: 20}, "烧火棍 厚背刀 镇岳刀 断浪重刀"),
    9: (DEFENCE, HAT, {3: 5, 6: 22}, "藤盔 铁锅盔 狮首盔 玄武盔"),
    7: (DEFENCE, COAT, {1: 110, 3: 5}, "藤甲 铁甲 鱼鳞甲 玄铁重甲"),
    12: (DEFENCE, BELT, {1: 80, 6: 18}, "宽布束腰 铜扣束腰 铁环束腰 盘龙束腰"),
    13: (DEFENCE, BOOTS, {3: 4, 7: 12}, "厚底布鞋 铁头靴 山纹靴 不动靴"),
    23: (DEFENCE, CHARM, {1: 90, 3: 4}, "平安符 护心镜 磐石佩 山河印"),
    3: (SUPPORT, WEAPON, {1: 60, 2: 6}, "竹笛 檀木扇 白玉箫 听泉琴"),
    11: (SUPPORT, HAT, {1: 70, 8: 18}, "木簪 银簪 青玉簪 星月簪"),
    14: (SUPPORT, COAT, {1: 100, 7: 12}, "棉布长衫 素纱长衣 月白长衣 天青羽衣"),
    15: (SUPPORT, BELT, {1: 80, 3: 3}, "香囊带 药囊带 锦囊带 百宝带"),
    5: (SUPPORT, BOOTS, {6: 16, 7: 14}, "软底布鞋 绣云履 凌波履 步虚履"),
    16: (SUPPORT, CHARM, {1: 50, 2: 5}, "红豆手串 玛瑙手串 沉香手串 菩提手串"),
}

# The heirlooms: name, attributes, and the pieces melted into them.
HEIRLOOMS = {
    1329: ("龙吟冠", {1: 520, 3: 36, 6: 160}, [1304, 1309, 1311]),
    1333: ("凤鸣玉带", {1: 480, 2: 40, 5: 120}, [1310, 1312, 1315]),
    1406: ("问天剑", {2: 90, 8: 260}, [1401, 1402, 1403]),
    1430: ("千山暮雪袍", {1: 1100, 3: 50}, [1407, 1408, 1414]),
    1435: ("不留痕靴", {7: 170, 8: 170}, [1405, 1413, 1420]),
    1442: ("故人玉", {1: 700, 2: 60}, [1416, 1423, 1424]),
}

GRADES = 4
STRENGTH = [1, 2, 4, 7]  # of a grade, against white
WEAR_LEVEL = [2, 12, 28, 45]
PRICE = [300, 800, 2000, 5000]
FEE = [None, None, 3000, 12000]
MATERIALS = {1301, 1302, 1303, 1401, 1402, 1403, 1409, 1410, 1411}  # each has a design, numbered 7000 higher


def attributes(values, times=1):
    return "#".join(f"{key}:{value * times}" for key, value in sorted(values.items()))


# The order in which the dungeon hands out the pieces: a whole line first, so that one friend is soon well dressed.
DROPS = [8, 10, 1, 4, 20, 24, 2, 9, 7, 12, 13, 23, 3, 11, 14, 15, 5, 16]
GREEN_DROPS = [4, 7, 1, 8, 10, 20, 24, 2, 9, 12, 13, 23, 3, 11, 14, 15, 5, 16]
FIGHTS = [(point // 8 + 1, point + 1) for point in range(64) if point % 4 != 3]  # chapter and point; the rest are chests


def sources():
    """Gear id -> the dungeon points that drop it. Two white pieces a fight at first, two green ones from chapter 2."""
    found = {}
    for fights, grade, order in ((FIGHTS[:18], 0, DROPS), (FIGHTS[6:], 1, GREEN_DROPS)):
        for turn, (chapter, point) in enumerate(fights):
            for place in (2 * turn, 2 * turn + 1):
                found.setdefault(1100 + 100 * grade + order[place % 18], []).append(f"{chapter}-{point}")
    return found


def recipe(key, grade, number):
    if grade < 2:
        return None
    parts = [(key - 100, 2)]
    parts.append((key + 7000, 5) if key in MATERIALS else (key - 200, 3))
    return "#".join(f"{part}:{count}" for part, count in parts)


def gear_row(key, name, grade, additions, materials, drops):
    points = drops.get(key)
    return {
        "id": key,
        "name": name,
        "piles": 999,
        "quality": grade + 1,
        "priceString": f"1:2:{PRICE[grade]}",
        "additions": additions,
        "fuses": FEE[grade] if materials else None,
        "materials": materials,
        "wears": 0,
        "level": WEAR_LEVEL[grade],
        "icon": f"equip_{key}.png",
        "source": "1:" + ",".join(points) if points else None,
        "bag_type": 9,
    }


def gear():
    drops = sources()
    for number, (_, _, values, names) in PIECES.items():
        for grade, name in enumerate(names.split()):
            key = 1100 + 100 * grade + number
            yield gear_row(key, name, grade, attributes(values, STRENGTH[grade]), recipe(key, grade, number), drops)
    for key, (name, values, parts) in HEIRLOOMS.items():
        yield gear_row(key, name, key // 100 - 11, attributes(values), "#".join(f"{part}:1" for part in parts), drops)


# The first sets of the attack line are mixed by hand, so that beginners find every piece early on.
FIRST_SETS = {1: [1101, 1104, 1120, 1124, 1110, 1108], 2: [1204, 1207, 1123, 1101, 1110, 1105]}
TOP_SET = [1442, 1430, 1435, 1406, 1333, 1329]

UPGRADE_ORDER = [HAT, COAT, BOOTS, CHARM, WEAPON, BELT]  # two slots reach the next grade with each quality
TOP_QUALITY = 10


def wanted(line, quality):
    if line == ATTACK and quality in FIRST_SETS:
        return FIRST_SETS[quality]
    numbers = {slot: number for number, (owner, slot, _, _) in PIECES.items() if owner == line}
    if quality == TOP_QUALITY:
        own = [1400 + numbers[CHARM], 1400 + numbers[WEAPON]]
        return TOP_SET if line == ATTACK else own + [1430, 1435, 1333, 1329]
    grade, upgraded = divmod(2 * (quality - 1), 6)
    better = UPGRADE_ORDER[:upgraded]
    return [1100 + 100 * (grade + (slot in better)) + number for slot, number in numbers.items()]


# What a rise of quality adds, for the qualities written down; between them it grows evenly.
RISES = {
    1: {1: 31, 2: 22, 3: 7, 5: 19, 6: 44, 7: 25, 8: 63},
    2: {1: 149, 2: 37, 3: 20, 5: 37, 6: 92, 7: 56, 8: 136},
    10: {1: 384, 2: 199, 3: 33, 5: 116, 6: 242, 7: 78, 8: 722},
}
SHARE = {ATTACK: {}, DEFENCE: {1: 140, 2: 60, 3: 160}, SUPPORT: {1: 120, 2: 80, 3: 120}}  # per cent


def rise(line, quality):
    low, high = RISES[2], RISES[10]
    values = RISES.get(quality) or {key: low[key] + (high[key] - low[key]) * (quality - 2) // 8 for key in low}
    return attributes({key: value * SHARE[line].get(key, 100) // 100 for key, value in values.items()})


def sets():
    partners = json.loads((DATA / "2.json").read_text(encoding="utf-8")).values()
    owners = [(0, ATTACK)] + [(partner["id"], partner["type"]) for partner in partners]
    for place, (owner, line) in enumerate(owners):
        for quality in range(1, TOP_QUALITY + 1):
            yield {
                "id": TOP_QUALITY * place + quality,
                "baseId": owner,
                "quality": quality,
                "equips": "#".join(map(str, wanted(line, quality))),
                "additions": rise(line, quality),
                "nextQuality": quality + 1,
            }


write_table(7, gear())
write_table(6, sets())
