"""How partners grow: the experience of each level (table 3) and the price of each realm (table 4), by stars."""

from common import write_table

STARS = {3: 100, 4: 120, 5: 140}  # per cent of the three-star price and experience
LEVELS = 100
FREE_LEVELS = 7  # beyond these a partner cannot outgrow the team
RICH = range(41, 48)  # here a team finds ever more pills, in the hidden families' chests


def step(level):
    """What a level needs more than the one before it, in halves of a point."""
    if level <= 4:
        return 90
    if level <= 7:
        return 120
    more = 3200 * (level - RICH.start + 1) if level in RICH else 0
    return 135 + 15 * ((level - 8) // 3) + more


def levels():
    for stars, share in STARS.items():
        span, total = 30, 0  # in halves of a point
        for level in range(1, LEVELS + 1):
            span += step(level)
            total += span
            yield {
                "id": LEVELS * (stars - 3) + level,
                "level": level,
                "starKey": stars,
                "name": f"等级名称{level}",
                "exp": total * share // 200,
                "teamlevel": level if level > FREE_LEVELS else 0,
                "additions": "1:36#2:5#3:2#5:3#6:2#7:3#8:2",
            }


TIERS = "黄玄地天"
STEPS = ["初期", "初期巅峰", "中期", "中期巅峰", "后期", "后期巅峰"]
REALMS = [0] + [10 * tier + place for tier in range(1, 5) for place in range(1, 7)]

# The first realms: level, pills, coins in units of 325, shards. The later ones follow from the last.
FIRST_PRICES = [(3, 15, 1, 0), (10, 30, 10, 0), (13, 50, 33, 2), (17, 75, 60, 4), (21, 110, 100, 8), (25, 150, 155, 12),
                (29, 190, 227, 20)]
COIN_UNIT = 325


def prices():
    yield from FIRST_PRICES
    level, pills, units, shards = FIRST_PRICES[-1]
    rise = 72
    for _ in range(len(REALMS) - 1 - len(FIRST_PRICES)):
        rise += 18
        level, pills, units, shards = level + 4, pills + 40, units + rise, shards + 5
        yield level, pills, units, shards


def realms():
    for stars, share in STARS.items():
        costs = [None, *prices()]
        for place, (realm, cost) in enumerate(zip(REALMS, costs)):
            level, pills, units, shards = cost or (0, 0, 0, 0)
            tier, number = divmod(realm, 10)
            yield {
                "id": len(REALMS) * (stars - 3) + place + 1,
                "fKey": realm,
                "sKey": stars,
                "name": f"{TIERS[tier - 1]}阶{STEPS[number - 1]}" if realm else "凡夫俗子",
                "level": level,
                "needString": f"2:7102:{pills * share // 100}#1:2:{units * COIN_UNIT * share // 100}" if cost else None,
                "needScraps": shards,
                "nextKey": REALMS[place + 1] if place + 1 < len(REALMS) else None,
                "icon": f"realm_{realm}.png" if realm else None,
                "iconName": f"realm_{realm}_name.png" if realm else None,
            }


write_table(3, levels())
write_table(4, realms())
