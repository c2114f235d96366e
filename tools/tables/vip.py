"""Tables 33, 71, 85 and 99: VIP levels, recharge offers, gift packs and the daily counts.

The privilege texts of table 33 are written from the steps of table 99 and of the exchanges (52), so that they always
agree."""

import json

from common import DATA, write_table

LEVELS = range(13)

# What each daily count is called and, from which VIP level on, how high it is; then its first row id.
RIGHTS = {
    1: ("日常挑战购买次数", {0: 1, 3: 2, 6: 3, 9: 4, 12: 6}, 1),
    2: ("竞技场免费挑战次数", {0: 10, 5: 11, 6: 12, 7: 13, 8: 14, 10: 15, 11: 16}, 11),
    3: ("购买基金次数", {2: 1}, 43),
    4: ("副本重置次数", {0: 1, 1: 2, 3: 3, 5: 4, 7: 5, 9: 6, 11: 7}, 31),
    5: ("每日精英副本挑战次数", {0: 5}, 44),
    6: ("每日宗门boss挑战次数", {0: 6}, 45),
    7: ("隐藏世家每日重置次数", {0: 3, 3: 4, 6: 5, 10: 6}, 46),
    8: ("后宫探险每日重置次数", {0: 2, 1: 3, 3: 4, 5: 5, 7: 6, 9: 7, 11: 8}, 50),
}

# The families' road begins anew as often for everybody.
UNTOLD = {7}

# Privileges that come from system parameters and other tables, or that the battle knows.
FURTHER = {
    2: ["金币可以连续兑换"],
    3: ["可以开启第6个训练位"],
    4: ["满10级即可开启战斗3倍速", "好友上限提升到25人", "切磋取胜后可以用VIP4专属留名", "雪谷开启中级探索"],
    5: ["普通副本可以一次扫荡5次", "可以开启第7个训练位"],
    6: ["可以开启第8个训练位"],
    8: ["不用剧情跳过卷也能跳过剧情", "切磋取胜后可以用VIP8专属留名", "可以开启第9个训练位"],
    9: ["雪谷开启高级探索"],
    10: ["可以跳过所有战斗", "可以开启第10个训练位"],
    12: ["好友上限提升到30人"],
}

EXPERIENCE = [60, 300, 1000, 2000, 5000, 10000, 20000, 35000, 50000, 80000, 150000, 300000, 500000]
MONEY = [0, 48, 98, 248, 398, 598, 798, 998, 1498, 1998, 2998, 2998, 2998]


def exchanges(level):
    """How often a day each resource can be exchanged from that level on, where that is more than before."""
    offers = json.loads((DATA / "52.json").read_text(encoding="utf-8")).values()
    raised = {}
    for name, key in {"金币": 2, "体力": 5, "精力": 11, "技能点": 8}.items():
        times = [offer["times"] for offer in offers if offer["someKey"] == key and offer["viplv"] == level]
        if times:
            raised.setdefault(max(times), []).append(name)
    return [f"{'、'.join(names)}每日兑换次数提升到{count}次" for count, names in raised.items()]


def privileges(level):
    if level == 0:
        return None
    lines = [f"{name}提升到{steps[level]}次" for kind, (name, steps, _) in RIGHTS.items()
             if level in steps and len(steps) > 1 and kind not in UNTOLD]
    lines += exchanges(level)
    if level in RIGHTS[3][1]:
        lines.append("可以购买开服基金")
    lines += FURTHER.get(level, [])
    lines.append(f"可以购买VIP{level}超值礼包")
    if level > 1:
        lines.append(f"包含VIP{level - 1}的所有特权")
    return "\n".join(f"{number}.{line}" for number, line in enumerate(lines, 1))


write_table(33, [
    {"id": level, "exp": EXPERIENCE[level], "something": "1:1:20:10000", "money": MONEY[level], "des": privileges(level)}
    for level in LEVELS
])

DIAMONDS_PER_YUAN = 10
OFFERS = [(6, 1), (30, 1), (50, 1), (128, 2), (288, 2), (548, 3), (648, 3), (2298, 3)]
write_table(71, [
    {
        "id": number,
        "money": money,
        "zuanShi": money * DIAMONDS_PER_YUAN,
        "shouchong": money * DIAMONDS_PER_YUAN,
        "icon": f"chongzhi_{picture}.jpg",
        "des": f"首次充值额外赠送\n{money * DIAMONDS_PER_YUAN}钻",
    }
    for number, (money, picture) in enumerate(OFFERS, 1)
])

# Price, price before the discount, contents.
PACKS = [
    (58, 688, "1:2:100000#2:5110:6#2:7001:50#2:7108:1"),
    (168, 1980, "1:2:200000#2:5110:10#2:7001:80#2:7102:20"),
    (198, 2380, "1:2:250000#2:5109:6#2:7001:100#2:7103:5"),
    (228, 2680, "1:2:300000#2:5109:10#2:7002:30#2:7102:30"),
    (268, 3180, "1:2:350000#2:5109:14#2:7002:40#2:7103:8"),
    (328, 3880, "1:2:400000#2:5111:10#2:7002:50#2:7102:40"),
    (388, 8880, "1:2:600000#2:5111:20#2:7002:80#2:7126:60"),
    (488, 11880, "1:2:800000#2:5116:20#2:7003:20#2:7102:80"),
    (688, 13880, "1:2:1000000#2:5116:30#2:7003:30#2:7126:100"),
    (788, 15880, "1:2:1200000#2:5022:20#2:7003:40#2:7129:20"),
    (988, 21880, "1:2:1600000#2:5010:30#2:7003:60#2:7126:160"),
    (1088, 23880, "1:2:1800000#2:5008:30#2:7003:70#2:7130:20"),
    (1288, 26880, "1:2:2000000#2:5013:50#2:7003:100#2:7130:40"),
]
write_table(85, [
    {
        "id": level + 1,
        "viplv": level,
        "something": contents,
        "priceBefore": before,
        "price": price,
        "des": f"VIP{level}超值礼包",
        "icon": "chongzhi_1.jpg",
    }
    for level, (price, before, contents) in enumerate(PACKS)
])

write_table(99, [
    {"id": first + step, "type": kind, "level": level, "num": count, "vipDes": name}
    for kind, (name, steps, first) in RIGHTS.items()
    for step, (level, count) in enumerate(steps.items())
])
