"""Table 82: the strongholds of the snow valley, what holding and exploring them costs and yields."""

from common import write_table

VALLEY = 1
FIRST_TEAM = 80010
STAR_STONE = 7106  # lights the stars of destiny; the valley is where it never runs out

# Name, the stronghold to take before it (0: an entry), the role level needed, the picture's
# place on the map, and the two partners whose shards may be found.
STRONGHOLDS = [
    ("迎客亭", 0, 20, (117, 90), (15, 5)),
    ("冰溪渡", 1, 32, (362, 127), (14, 13)),
    ("寒梅驿", 2, 36, (610, 76), (12, 10)),
    ("听雪崖", 3, 40, (795, 94), (9, 8)),
    ("望星台", 4, 46, (835, 392), (4, 3)),
    ("温泉谷", 3, 43, (570, 372), (7, 6)),
    ("断云栈", 6, 49, (290, 424), (11, 2)),
    ("玄冰洞", 7, 55, (80, 388), (22, 1)),
]

# The pills that a stronghold holds for whoever takes it.
TAKEN = ["2:7001:20", "2:7001:30", "2:7002:8#2:7000:30", "2:7002:10#2:7000:40", "2:7002:12#2:7000:50", "2:7003:3",
         "2:7003:4", "2:7003:5"]

# The pills beside 大还丹 that exploring and defending bring now and then: their sources lead here.
RARE = {3: ("2:7000", 10), 4: ("2:7002", 1), 5: ("2:7002", 1), 6: ("2:7003", 1), 7: ("2:7003", 1), 8: ("2:7003", 1)}
RARELY = 200


def pool(awards):
    """One of the awards, drawn by its chance in ten-thousandths."""
    assert sum(chance for _, chance in awards) == 10000
    return "$".join(f"{award}:{chance}" for award, chance in awards)


def stronghold(number, name, before, level, place, partners):
    shards = [f"2:{5000 + partner}:1" for partner in partners]
    coins = 2000 + 400 * number
    pills = 4 + number
    rare, count = RARE.get(number, ("", 0))

    def with_rare(award, chance):
        return [(award, chance - RARELY), (f"{rare}:{count}", RARELY)] if rare else [(award, chance)]

    def found(hours):
        """Longer walks find more of everything but the shards."""
        times = hours // 4
        return "#".join(shards + [f"2:7001:{pills * times}"] + [f"{rare}:{count * times}"] * bool(rare)
                        + [f"2:7102:{4 * times}", f"2:{STAR_STONE}:{times}", f"1:2:{coins * times}"])

    return {
        "id": number,
        "name": name,
        "baseId": VALLEY,
        "beforeKey": before,
        "npcTeamKey": FIRST_TEAM + 10 * (number - 1),
        "depletes": "1:11:2",
        "occupyouts": f"1:1:100#{TAKEN[number - 1]}#2:7107:2",
        "exploratouts": pool(
            [(shard, 1) for shard in shards]
            + with_rare(f"2:7001:{pills // 2}", 3000)
            + [("2:7102:2", 2498), (f"2:{STAR_STONE}:1", 500), (f"1:2:{coins // 4}", 4000)]),
        "defenseouts": pool(
            [(f"1:2:{coins // 10 * share}", 1250) for share in (5, 6, 7, 8, 9, 10)]
            + [(f"2:7001:{few}", 625) for few in (1, 2, 3)] + with_rare("2:7001:4", 625)),
        "helpedouts": pool([(f"1:2:{coins // 10 * share}", 2000) for share in (2, 3, 4, 5, 6)]),
        "helpouts": f"2:7001:2#1:2:{coins - 400}",
        "lvLimit": f"5:{level}",
        "attackCycle": 60,
        "harmfulCycle": 30,
        "imgIcon": f"xuegufagong_jianzhu{(number - 1) % 4 + 1}.png",
        "x": place[0],
        "y": place[1],
        "offx": 22,
        "offy": -4,
        "out4": found(4),
        "out8": found(8),
        "out12": found(12),
    }


write_table(82, [stronghold(number, *row) for number, row in enumerate(STRONGHOLDS, start=1)])
