"""Table 7, the elixirs that partners take, and table 6, the six that each partner wants at each quality.

Elixirs come in four grades. White and green ones are found in dungeons, better ones are made from them.
Each kind of partner (defence, attack, support) has a line of its own; at the top quality the lines meet
in six masterpieces.
"""

import json

from common import DATA, write_table

DEFENCE, ATTACK, SUPPORT = 1, 2, 3
PILL, DEW, PASTE, POWDER, BEADS, BREW = range(6)

# Number within its grade: line, kind, attributes of the white one, and what they are called from white to purple.
ELIXIRS = {
    1: (ATTACK, PILL, {2: 8, 8: 23}, """
        辣椒丹 辣得人只想找谁比划比划。
        鹰眼丹 服下之后，连对面的针脚都数得清。
        流火丹 入口像流星，落肚像烤红薯。
        照夜丹 亮得很，睡前服用请拉上窗帘。"""),
    4: (ATTACK, DEW, {1: 60, 5: 12}, """
        薄荷露 一口下去，瞌睡虫全跑了。
        逍遥露 喝完想去哪里便去哪里，记得回来吃饭。
        惊雷露 喝的时候，请捂住耳朵。
        凌云露 采自云顶，采露的人到现在还没有下来。"""),
    8: (ATTACK, PASTE, {1: 90, 7: 14}, """
        枇杷膏 润嗓子的。喊打喊杀之前，先来一勺。
        泥鳅膏 服下之后滑不留手。放心，里面没有泥鳅。
        轻云膏 一勺下肚，走路都轻了三两。
        御风膏 服用之后，请抓紧身边的人。"""),
    10: (ATTACK, POWDER, {2: 5, 5: 14}, """
        胡椒散 一个喷嚏，也能把人吓退三步。
        牛劲散 牛闻了，都想借一点。
        爆竹散 嚼起来噼啪响，其实是炒米。
        霹雳散 雷雨天请勿服用，免得认错亲戚。"""),
    20: (ATTACK, BEADS, {7: 16, 8: 16}, """
        蹦豆丸 刚放进嘴里，人已经跳起来了。
        赶路丸 串在竹签上，边走边吃，两不耽误。
        踏雪丸 踩雪不留脚印，所以回来时容易迷路。
        乘风丸 顺风吃一颗，逆风吃两颗。"""),
    24: (ATTACK, BREW, {2: 6, 5: 16}, """
        壮胆酿 喝完敢跟师父顶嘴，醒了再去赔不是。
        虎步酿 走路带风，猫见了都让道。
        烽火酿 坛口一开，三里外的人都赶来了。
        赤焰酿 喝一碗暖三天，冬天最抢手。"""),
    2: (DEFENCE, PILL, {2: 6, 6: 20}, """
        锅巴丹 炼丹时忘了看火，没想到更结实了。
        铁胆丹 胆子大一圈，嗓门也大一圈。
        镇岳丹 服下之后往那里一站，山都觉得踏实。
        断浪丹 渡口的船家人手一颗，都说能治晕船。"""),
    9: (DEFENCE, DEW, {3: 5, 6: 22}, """
        苦瓜露 喝过这个，挨打都不算苦。
        松针露 一百根松针泡一壶，提神，有点扎嘴。
        磐石露 倒出来的时候，要用凿子。
        玄武露 喝得越慢越管用，乌龟说的。"""),
    7: (DEFENCE, PASTE, {1: 110, 3: 5}, """
        龟苓膏 凉凉的，滑滑的，挨打也不慌不忙。
        厚皮膏 脸皮也会跟着厚一点，不必惊慌。
        金刚膏 舀断了三把勺子，才装满这一罐。
        玄铁膏 补铁。一罐顶一副铠甲。"""),
    12: (DEFENCE, POWDER, {1: 80, 6: 18}, """
        糙米散 煮开就是粥，管饱，也管用。
        核桃散 核桃是用额头敲开的，药效加倍。
        铁骨散 服下之后摔一跤，疼的是地。
        盘龙散 龙盘着腿，慢慢磨出来的，所以特别细。"""),
    13: (DEFENCE, BEADS, {3: 4, 7: 12}, """
        芝麻丸 圆滚滚的，掉在地上要追半条街。
        不倒丸 推一下，晃三晃，就是不倒。
        山影丸 看着在这里，其实在那里。
        岿然丸 服下之后稳如泰山，要挪窝得喊人帮忙。"""),
    23: (DEFENCE, BREW, {1: 90, 3: 4}, """
        安神酿 喝一口心平气和，喝两口呼呼大睡。
        护心酿 喝完心里暖暖的，不怕别人泼冷水。
        镇海酿 海浪喝了，也要歇一会儿。
        山河酿 一坛装得下山河，就是有点沉。"""),
    3: (SUPPORT, PILL, {1: 60, 2: 6}, """
        红枣丹 补气养血。核已经去掉了，放心嚼。
        檀香丹 闻着心静，吃了手痒。
        白玉丹 又白又圆，常常被人当成棋子。
        听泉丹 服下之后，肚子里叮叮咚咚的。"""),
    11: (SUPPORT, DEW, {1: 70, 8: 18}, """
        菊花露 清肝明目，看得清对手，也看得清账单。
        决明露 喝完再看地图，终于找到北了。
        秋水露 喝完眼睛水汪汪的，对手不忍心还手。
        星月露 夜里摆在院子中间接的，里面有三颗星星。"""),
    14: (SUPPORT, PASTE, {1: 100, 7: 12}, """
        秋梨膏 冲水喝最好，抱着罐子吃也行。
        茯苓膏 吃起来像点心，难怪总是不够。
        月华膏 只在满月时熬，熬膏的人白天补觉。
        天青膏 等了一整季的烟雨，才熬成这一罐。"""),
    15: (SUPPORT, POWDER, {1: 80, 3: 3}, """
        藕粉散 用开水冲，记得一直搅。
        百草散 尝过九十九种草，最后一种是香菜。
        珍珠散 磨的时候，蚌一直在旁边看着。
        百宝散 什么都放了一点，包括掌柜的算盘珠。"""),
    5: (SUPPORT, BEADS, {6: 16, 7: 14}, """
        糯米丸 又软又韧，粘牙，也粘人。
        柳絮丸 轻得拿不稳，吃的时候先别呼气。
        凌波丸 能在水面上走。鞋还是会湿的。
        步虚丸 一步踩空，步步踩空，习惯就好。"""),
    16: (SUPPORT, BREW, {1: 50, 2: 5}, """
        红豆酿 甜的。想念谁的时候，喝一口。
        梅子酿 酸得人眯起一只眼，正好瞄准。
        沉香酿 埋了二十年才挖出来，埋的人忘了地方。
        菩提酿 喝完忽然想通了，过一会儿又忘了。"""),
}

# The masterpieces: name, description, attributes, and what is melted into them.
MASTERPIECES = {
    1329: ("龙吟玉露", "拔开瓶塞便有龙吟，不是漏气。", {1: 520, 3: 36, 6: 160}, [1304, 1309, 1311]),
    1333: ("凤鸣散", "凤凰歇过的梧桐叶，连叫声一起磨了进去。", {1: 480, 2: 40, 5: 120}, [1310, 1312, 1315]),
    1406: ("问天丹", "服下之后抬头问天，天说：再来一颗。", {2: 90, 8: 260}, [1401, 1402, 1403]),
    1430: ("千山暮雪膏", "一千座山的雪，熬到最后就剩这一小罐。", {1: 1100, 3: 50}, [1407, 1408, 1414]),
    1435: ("雁过无痕丸", "大雁还没有看清楚，你已经到了。", {7: 170, 8: 170}, [1405, 1413, 1420]),
    1442: ("故人酿", "配了两只杯子，一只给你，一只给老朋友。", {1: 700, 2: 60}, [1416, 1423, 1424]),
}

GRADES = 4
STRENGTH = [1, 2, 4, 7]  # of a grade, against white
NEEDED_LEVEL = [2, 12, 28, 45]
PRICE = [300, 800, 2000, 5000]
FEE = [None, None, 3000, 12000]
MATERIALS = {1301, 1302, 1303, 1401, 1402, 1403, 1409, 1410, 1411}  # each has a recipe, numbered 7000 higher


def attributes(values, times=1):
    return "#".join(f"{key}:{value * times}" for key, value in sorted(values.items()))


# The order in which the dungeon hands them out: a whole line first, so that one friend soon has all six.
DROPS = [8, 10, 1, 4, 20, 24, 2, 9, 7, 12, 13, 23, 3, 11, 14, 15, 5, 16]
GREEN_DROPS = [4, 7, 1, 8, 10, 20, 24, 2, 9, 12, 13, 23, 3, 11, 14, 15, 5, 16]
FIGHTS = [(point // 8 + 1, point + 1) for point in range(64) if point % 4 != 3]  # chapter and point; the rest are chests


def sources():
    """Elixir -> the dungeon points that drop it. Two white ones a fight at first, two green ones from chapter 2."""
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


def elixir_row(key, name, details, grade, additions, materials, drops):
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
        "level": NEEDED_LEVEL[grade],
        "icon": f"equip_{key}.jpg",
        "source": "1:" + ",".join(points) if points else None,
        "bag_type": 9,
        "details": details,
    }


def elixirs():
    drops = sources()
    for number, (_, _, values, words) in ELIXIRS.items():
        for grade, (name, details) in enumerate(line.split() for line in words.strip().splitlines()):
            key = 1100 + 100 * grade + number
            additions = attributes(values, STRENGTH[grade])
            yield elixir_row(key, name, details, grade, additions, recipe(key, grade, number), drops)
    for key, (name, details, values, parts) in MASTERPIECES.items():
        materials = "#".join(f"{part}:1" for part in parts)
        yield elixir_row(key, name, details, key // 100 - 11, attributes(values), materials, drops)


# The first sets of the attack line are mixed by hand, so that beginners find each of them early on.
FIRST_SETS = {1: [1101, 1104, 1120, 1124, 1110, 1108], 2: [1204, 1207, 1123, 1101, 1110, 1105]}
TOP_SET = [1442, 1430, 1435, 1406, 1333, 1329]

UPGRADE_ORDER = [DEW, PASTE, BEADS, BREW, PILL, POWDER]  # two kinds reach the next grade with each quality
TOP_QUALITY = 10


def wanted(line, quality):
    if line == ATTACK and quality in FIRST_SETS:
        return FIRST_SETS[quality]
    numbers = {kind: number for number, (owner, kind, _, _) in ELIXIRS.items() if owner == line}
    if quality == TOP_QUALITY:
        own = [1400 + numbers[BREW], 1400 + numbers[PILL]]
        return TOP_SET if line == ATTACK else own + [1430, 1435, 1333, 1329]
    grade, upgraded = divmod(2 * (quality - 1), 6)
    better = UPGRADE_ORDER[:upgraded]
    return [1100 + 100 * (grade + (kind in better)) + number for kind, number in numbers.items()]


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


write_table(7, elixirs())
write_table(6, sets())
