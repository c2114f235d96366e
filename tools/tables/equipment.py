"""Divine equipment: its pieces (tables 109 and 108) and what refining (110) and enhancing (111) them takes.

The sets and their bonuses stand in table 112.
"""

import json

from common import DATA, write_table

SETS = {1: 2, 2: 3, 3: 3, 4: 3, 5: 4, 6: 4, 7: 4, 8: 5, 9: 5}  # and their quality

# Slot: name, attributes, growth by refining (a percentage and a plain value), growth by enhancing.
SLOTS = [
    ("盔", {3: 16, 5: 12}, {26: 0.4, 3: 4}, {3: 1, 5: 2}),
    ("衣", {1: 240, 8: 29}, {18: 0.8, 1: 16}, {1: 4, 8: 3}),
    ("裤", {1: 103, 6: 32}, {23: 1, 1: 16}, {1: 4, 6: 3}),
    ("靴", {3: 10, 7: 27}, {17: 0.8, 3: 4}, {3: 1, 7: 2}),
    ("戒", {2: 19, 7: 18}, {25: 0.6, 2: 6}, {2: 1, 7: 2}),
    ("剑", {2: 45, 5: 29}, {16: 1, 2: 6}, {2: 2, 5: 2}),
]
STRENGTH = {2: 100, 3: 156, 4: 240, 5: 360}  # per cent
RETURNED = {2: 90, 3: 80, 4: 70, 5: 60}
PIECES = {2: (10, 300), 3: (20, 800), 4: (30, 2000), 5: (50, 5000)}  # to make one, and their price
PERCENTAGES = 16  # attributes from here on are percentages, the same at every quality
REFINING_STONE = 7129
HERO_DUNGEON = "11"  # where pieces lie, as columns "source" call it


def join(values):
    return "#".join(f"{key}:{value}" for key, value in values.items())


def scaled(values, percent):
    return {key: (value * percent + 50) // 100 for key, value in values.items()}


def equipment():
    rows = json.loads((DATA / "112.json").read_text(encoding="utf-8")).values()
    names = {row["categoryKey"]: row["name"].removesuffix("套装") for row in rows}
    for key, quality in SETS.items():
        for slot, (kind, values, refined, enhanced) in enumerate(SLOTS, start=1):
            number = 1000 * key + slot
            refined = {prop: value if prop >= PERCENTAGES else value * (quality - 1) for prop, value in refined.items()}
            yield {
                "icon": f"zb_{number}.jpg",
                "id": number,
                "name": names[key] + kind,
                "categoryKey": key,
                "quality": quality,
                "position": slot,
                "attributes": join(scaled(values, STRENGTH[quality])),
                "levelString": join(refined),
                "stageString": join(scaled(enhanced, STRENGTH[quality])),
                "restoreScale": RETURNED[quality],
                "outfitKey": REFINING_STONE,
            }


def pieces(rows):
    for made in rows:
        count, price = PIECES[made["quality"]]
        yield {
            "id": 4000 + 100 * made["categoryKey"] + made["position"],
            "name": made["name"],
            "piles": 9999,
            "quality": made["quality"],
            "priceString": f"1:2:{price}",
            "fatherKey": made["id"],
            "scrapCount": count,
            "icon": made["icon"],
            "tag": 1,
            "source": HERO_DUNGEON,
            "details": f"集齐{count}个可以合成完整装备",
        }


SHARE = {2: 100, 3: 150, 4: 200, 5: 300}  # of the costs, per cent

REFINE_LEVELS = 40
REFINING = [10, 20, 30, 50, 70, 100, 140, 180, 220, 280, 330, 390, 460, 530]  # experience of the first levels


def refining():
    number = 0
    for quality, share in SHARE.items():
        total = 0
        for level in range(1, REFINE_LEVELS + 1):
            beyond = max(level - len(REFINING), 0)
            total += (REFINING[-1] if beyond else REFINING[level - 1]) + 80 * beyond
            number += 1
            yield {
                "additions": "1:10#2:10",
                "id": number,
                "levelKey": level,
                "qualityKey": quality,
                "vitality": total * share // 100,
                "teamlevel": 2 * (level - 1),
            }


ENHANCE_STAGES = 80
STEEPEST = 640


def enhancing():
    """The price rises by 40 coins a stage at first, and by twice as much after every fourth stage."""
    number = 0
    for quality, share in SHARE.items():
        coins = 100
        for stage in range(1, ENHANCE_STAGES + 1):
            if stage > 1:
                coins += min(40 * 2 ** (stage // 4), STEEPEST)
            number += 1
            yield {
                "additions": "1:10#2:10",
                "id": number,
                "stageKey": stage,
                "qualityKey": quality,
                "something": f"1:2:{coins * share // 100}",
                "teamlevel": stage,
            }


catalogue = list(equipment())
write_table(109, catalogue)
write_table(108, pieces(catalogue))
write_table(110, refining())
write_table(111, enhancing())
