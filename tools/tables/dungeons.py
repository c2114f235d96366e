"""Chapters and points of the three dungeons: tables 13, 14, 83, 95 and 96.

Drops follow the items themselves: an item whose `source` names a point may drop there.
Portraits, and the names of the elite points, are those of the team's leader. So run this after
the items (7, 9, 108) and the fighters (12, 19) have changed.
"""

import json

from common import DATA, write_table

# name, battle scene, story section that opens it
CHAPTERS = [
    ("青石镇", "fight_menghuancunluo.jpg", 2),
    ("落霞渡", "fight_luoxiadu.jpg", 4),
    ("听雨竹海", "fight_tingyuzhuhai.jpg", 6),
    ("断剑谷", "fight_duanjiangu.jpg", 8),
    ("流沙古道", "fight_liushagudao.jpg", 10),
    ("雪谷", "fight_xuegu.jpg", 12),
    ("天机城", "fight_tianjicheng.jpg", 14),
    ("云顶宫", "fight_yundinggong.jpg", 16),
]
MAPS = 8  # the chapters take turns on these
POINTS = 8  # a normal chapter: three fights, a box, three fights, a box
FIGHTS = 6  # in every chapter of any dungeon
BOX_FRIENDS = [205, 116, 102, 6]  # four chests each
PILLS = [5, 2, 1]  # in a chest, from the third best to the best
NORMAL_TEAM, ELITE_TEAM = 40010, 20010  # team of the first point; 10 more for each further one

# The road winds from left to right, clear of the chapter's title and the buttons below.
ROADS = [
    [(150, 250), (310, 400), (480, 300), (640, 440), (800, 330), (970, 230), (1130, 360), (1300, 470)],
    [(150, 430), (320, 310), (490, 220), (650, 340), (820, 450), (980, 350), (1150, 250), (1310, 370)],
]

ELITE_CHAPTERS = [("黑风寨旧部", "fight_menghuancunluo.jpg"), ("水上漂", "fight_luoxiadu.jpg"),
                  ("断剑群英", "fight_duanjiangu.jpg"), ("无相四影", "fight_yundinggong.jpg")]
HERO_CHAPTERS = [("英雄谱·上卷", "fight_luoxiadu.jpg"), ("英雄谱·中卷", "fight_liushagudao.jpg"),
                 ("英雄谱·下卷", "fight_yundinggong.jpg")]
# Those of the others stay clear of the page's sides, which a narrow screen cuts off.
SIX = [(290, 260), (445, 400), (600, 280), (755, 430), (910, 290), (1065, 410)]

# Units of difficulty 1, 2 and 3, by hero chapter: the id of the first of six, 10 apart.
HERO_UNITS = [(84010, 84130, 84310), (84070, 84250, 84430), (84190, 84370, 84490)]
# Chances are in ten-thousandths.
GEAR_CHANCE, SHARD_CHANCE = 6500, 3000
PIECE_CHANCE = {2: 8000, 3: 4500, 4: 2500, 5: 1500}  # by quality


def rows_of(number):
    return list(json.loads((DATA / f"{number}.json").read_text(encoding="utf-8")).values())


def drops_by_point():
    """Which items name a point as a source: {point id: [item id, ...]}."""
    drops = {}
    for item in rows_of(7) + rows_of(9):
        for way in str(item.get("source", "")).split("#"):
            if way.startswith("1:"):
                for pair in way[2:].split(","):
                    drops.setdefault(int(pair.split("-")[1]), []).append(item["id"])
    return drops


TEAMS = {team["id"]: team for team in rows_of(19)}
FIGHTERS = {npc["id"]: npc for npc in rows_of(12)}


def leader(team, column):
    return FIGHTERS[int(TEAMS[team]["leader"].split(":")[0])].get(column)


def chapters():
    rows = []

    def add(first, names, width, reward):
        for i, (name, scene) in enumerate(names):
            rows.append({"id": first + i, "duplicateType": 1, "name": name, "fulls": reward(i),
                         "maxStart": 3 * FIGHTS, "map": f"map{i % MAPS + 1}", "mapWidth": width,
                         "fightScene": scene})

    add(1, [(name, scene) for name, scene, _ in CHAPTERS], 1465,
        lambda i: f"1:2:{6000 + 2000 * i}#2:7107:1#1:1:100")
    add(500, ELITE_CHAPTERS, 1440,
        lambda i: f"1:2:{12000 + 4000 * i}#2:7102:{30 + 10 * i}#1:1:150")
    add(1001, HERO_CHAPTERS, 1440,
        lambda i: f"1:2:{20000 + 5000 * i}#2:7127:{10 + 5 * i}#1:1:200")
    return rows


def normal_points():
    drops = drops_by_point()
    rows = []
    for c, (_, _, story) in enumerate(CHAPTERS):
        fight = 0
        for p in range(POINTS):
            point = c * POINTS + p + 1
            x, y = ROADS[c % 2][p]
            row = {"id": point, "duplicate": c + 1, "beforeKey": point - 1, "story": story, "starts": 3,
                   "viplv": 5, "doloopString": "2:7125:1", "x": x, "y": y, "resetPrice": "20:5"}
            if p % 4 == 3:
                row |= {"copyType": 2, "power": 0, "limits": 1, "flag": "flag1.png", "imgType": 1,
                        "outputs": box(point)}
            else:
                fight += 1
                team = NORMAL_TEAM + 10 * (point - 1)
                boss = fight % 3 == 0
                row |= {"name": f"{c + 1}-{fight}", "copyType": 1, "power": 6, "limits": 5 if boss else 0,
                        "npcTeam": team, "imgType": 2 if boss else 1,
                        "flag": ("flag4.png" if fight == 6 else "flag3.png") if boss else "flag2.png",
                        "img": leader(team, "icon").replace(".", "_small.") if boss else None,
                        "extraouts": "2:7000:1:10000" if boss else "2:7000:1:1"}
                items = "".join(f"2:{item}:1:{SHARD_CHANCE if item > 5000 else GEAR_CHANCE}#"
                                for item in drops.get(point, []))
                # Later skills and realms cost ever more, and those of the last chapters grow dear.
                coins = 300 + 10 * point + point * point // 4 + 60 * max(0, point - 48)
                row["outputs"] = f"{items}1:2:{coins}#1:3:{20 + 2 * c}#1:10:6"
                row["wipeouts"] = row["outputs"]
                if fight == 5:  # one game of flowers a chapter, right after this point is first won
                    row |= {"flowerOutputs": f"1:1:{6 + c}#1:5:4#2:{3000 + c}:2", "zhaDan": 2 + c // 3}
            rows.append(order(row, POINT_COLUMNS))
    return rows


def box(point):
    """What stands in a chest: diamonds, quality stones, shards of a friend and coins; behind the first one also tickets
    for sweeps and pills of experience.

    Four chests in a row hold the shards that bring one friend along, the first by point 16.
    """
    chest = point // 4 - 1
    friend = BOX_FRIENDS[chest // 4]
    needed = next(item["needCount"] for item in rows_of(9) if item["peopleId"] == friend)
    shards = 5 if chest % 4 == 0 else (needed - 5) // 3 + (chest % 4 > 3 - (needed - 5) % 3)
    more = f"#2:7125:10#2:{7001 + chest // 6}:{PILLS[chest // 6]}" if chest else ""
    return f"1:1:50#2:7102:{10 + 2 * chest}#2:{5000 + friend}:{shards}{more}#1:2:{10000 + 500 * chest}"


def elite_points():
    rows = []
    for c in range(len(ELITE_CHAPTERS)):
        for p, (x, y) in enumerate(SIX):
            n = c * 6 + p
            coins, stones = 1320 + 60 * n, 24 + 2 * n
            pool = "$".join(f"2:7102:{stones + k}:2000" for k in range(5))
            outputs = f"1:2:{coins}#1:10:6#{pool}"
            rows.append(order({
                "id": 5000 + n, "name": leader(ELITE_TEAM + 10 * n, "name"), "duplicate": 500 + c, "beforeKey": 4999 + n if n else 0,
                "copyType": 1, "power": 12, "resetPrice": "5000:5000", "limits": 1, "outputs": outputs,
                "firstString": "1:1:100", "wipeouts": outputs, "extraouts": "2:7000:1:10000",
                "story": 2, "starts": 3, "viplv": 4, "npcTeam": ELITE_TEAM + 10 * n,
                "img": leader(ELITE_TEAM + 10 * n, "icon").replace(".", "_elite."), "x": x, "y": y, "flag": "flag4.png", "imgType": 2,
            }, ELITE_COLUMNS))
    return rows


def hero_points():
    rows = []
    for c, units in enumerate(HERO_UNITS):
        for p, (x, y) in enumerate(SIX):
            n = c * 6 + p
            first, second, third = (unit + 10 * p for unit in units)
            rows.append({"id": 10001 + n, "name": f"{c + 1}-{p + 1}", "duplicate": 1001 + c,
                         "beforeKey": 10000 + n if n else 0, "power": 6, "resetPrice": "20:10", "limits": 5,
                         "story": 2, "viplv": 5, "firstKey": first, "secondKey": second, "thirdKey": third,
                         "x": x, "y": y, "flag": ["flag1.png", "flag2.png", "flag4.png"][p % 3], "imgType": 2})
    return rows


def hero_units():
    """Each chapter drops pieces of a set of its own at each difficulty; the better the set, the rarer they are."""
    quality = {piece["id"]: piece["quality"] for piece in rows_of(108)}
    rows = []
    for c, units in enumerate(HERO_UNITS):
        for difficulty, first in enumerate(units):
            for p in range(6):
                point = c * 6 + p
                piece = 4000 + 100 * (len(HERO_UNITS) * difficulty + c + 1) + p + 1
                purse = f"1:2:{2000 + 150 * point + 600 * difficulty}#1:10:6" if difficulty else f"1:2:{600 + 95 * point}"
                pills_or_stones = "2:7127:2" if difficulty else "2:7000:1"
                outputs = f"{purse}#2:{piece}:1:{PIECE_CHANCE[quality[piece]]}#{pills_or_stones}"
                unit = first + 10 * p
                rows.append({"id": unit, "npcTeamKey": unit, "outputs": outputs, "wipeouts": outputs,
                             "extraouts": "2:7000:1:1500"})
    return rows


POINT_COLUMNS = ["id", "name", "duplicate", "beforeKey", "copyType", "power", "resetPrice", "limits", "outputs",
                 "wipeouts", "extraouts", "story", "starts", "viplv", "doloopString", "npcTeam", "img", "x", "y",
                 "flag", "imgType", "flowerOutputs", "zhaDan"]
ELITE_COLUMNS = [*POINT_COLUMNS[:9], "firstString", *POINT_COLUMNS[9:21]]


def order(row, columns):
    assert set(row) <= set(columns), set(row) - set(columns)
    return {column: row.get(column) for column in columns}


write_table(13, chapters())
write_table(14, normal_points())
write_table(83, elite_points())
write_table(95, hero_points())
write_table(96, hero_units())
