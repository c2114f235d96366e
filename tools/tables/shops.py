"""What the shops sell (table 41), and what more resources (52) and fresh goods (92) cost."""

from common import write_table

TICKET, ARENA, MERIT, TOWN, SECT = range(5)  # the shops
DIAMONDS, COINS, STAMINA, HONOUR, SKILL_POINTS, MERITS, ENERGY, CONTRIBUTION = 1, 2, 5, 7, 8, 9, 11, 13


def numbered(first, items, *others):
    """Several goods on the same terms, with numbers from `first` on."""
    return [(first + place, item, *others) for place, item in enumerate(items)]


# A good keeps its number for ever, since purchases are remembered by it: a new one takes the next that is free.
# Number, item, how many at once, currency, price; then whatever else: limit a day, badge, weight, condition.
GOODS = {
    TICKET: [(1, 7101, 1, DIAMONDS, 50, {"limitString": 1})],
    TOWN: [
        (3, 7002, 5, DIAMONDS, 25, {"stateicon": 1, "probability": 320}),
        (4, 7003, 5, DIAMONDS, 125, {"stateicon": 1, "probability": 160}),
        (5, 7102, 50, DIAMONDS, 50, {"stateicon": 1, "probability": 864}),
        (6, 7104, 1, DIAMONDS, 10, {"probability": 160}),
        (7, 7107, 1, DIAMONDS, 10, {"stateicon": 1, "probability": 80}),
        (8, 7110, 1, DIAMONDS, 30, {"stateicon": 1, "probability": 16}),
        (9, 8301, 1, DIAMONDS, 28, {"probability": 136}),
        (10, 8302, 1, DIAMONDS, 28, {"probability": 136}),
        (11, 8303, 1, DIAMONDS, 28, {"probability": 136}),
        (12, 7000, 10, COINS, 6000, {"probability": 320}),
        (13, 7001, 5, COINS, 15000, {"probability": 320}),
        (14, 7127, 10, COINS, 10000, {"probability": 200}),
        (15, 7126, 20, DIAMONDS, 40, {"probability": 120}),
        *numbered(16, (5201, 5202, 5205), 5, DIAMONDS, 60, {"limitString": 1, "probability": 240}),
        *numbered(19, (5102, 5109, 5110, 5111, 5116), 5, DIAMONDS, 120, {"limitString": 1, "probability": 160}),
        (24, 7123, 1, DIAMONDS, 20, {"probability": 60}),
        (25, 7124, 5, DIAMONDS, 20, {"probability": 60}),
        *numbered(26, range(3000, 3010), 50, COINS, 20000, {"probability": 40}),
        *numbered(36, (1201, 1202, 1203, 1209, 1210, 1211), 1, COINS, 4000, {"limitString": 1, "probability": 160}),
    ],
    MERIT: [
        (101, 7001, 5, MERITS, 40, {"probability": 400}),
        (102, 7102, 20, MERITS, 50, {"stateicon": 1, "probability": 400}),
        (103, 7110, 1, MERITS, 60, {"probability": 200}),
        (104, 7128, 5, MERITS, 80, {"probability": 200}),
        (105, 7103, 1, MERITS, 120, {"probability": 100}),
        *numbered(106, (5001, 5002, 5003, 5004, 5005, 5007, 5009, 5011, 5012, 5013, 5014, 5015, 5022), 5, MERITS, 200,
                  {"probability": 60}),
        (119, 7000, 25, MERITS, 40, {"probability": 100}),
        (120, 7002, 2, MERITS, 80, {"probability": 100}),
        (121, 7003, 1, MERITS, 160, {"probability": 100}),
    ],
    ARENA: [
        (201, 7102, 10, HONOUR, 50, {}),
        (202, 7001, 5, HONOUR, 60, {}),
        (203, 7108, 1, HONOUR, 80, {"limitString": 5}),
        (204, 7128, 5, HONOUR, 120, {"limitString": 5}),
        *numbered(205, (5102, 5109, 5110, 5111, 5116), 1, HONOUR, 100, {"limitString": 5}),
        (210, 7103, 1, HONOUR, 200, {"limitString": 1, "conditions": "5:10"}),
        (211, 7102, 100, HONOUR, 200, {"limitString": 1, "conditions": "420:1:1000"}),
        (212, 7002, 10, HONOUR, 300, {"limitString": 1, "conditions": "420:1:200"}),
        (213, 7129, 5, HONOUR, 400, {"limitString": 1, "conditions": "420:1:50"}),
        (214, 7003, 10, HONOUR, 500, {"limitString": 1, "conditions": "420:1:10"}),
        (215, 7130, 5, HONOUR, 600, {"limitString": 1, "conditions": "420:1:1"}),
        (216, 7000, 25, HONOUR, 60, {}),
    ],
    SECT: [
        (301, 7001, 5, CONTRIBUTION, 60, {}),
        (302, 7126, 10, CONTRIBUTION, 80, {"limitString": 5}),
        (303, 7102, 20, CONTRIBUTION, 100, {"limitString": 5}),
        (304, 7108, 1, CONTRIBUTION, 100, {"limitString": 2}),
        (305, 7128, 5, CONTRIBUTION, 150, {"limitString": 5}),
        (306, 7107, 5, CONTRIBUTION, 200, {"limitString": 1, "conditions": "5:30"}),
        (307, 7103, 1, CONTRIBUTION, 300, {"limitString": 1, "conditions": "600:2"}),
        (308, 7129, 5, CONTRIBUTION, 400, {"limitString": 1, "conditions": "600:4"}),
        (309, 5006, 5, CONTRIBUTION, 600, {"limitString": 1, "conditions": "600:6"}),
        (310, 7130, 5, CONTRIBUTION, 800, {"limitString": 1, "conditions": "600:8"}),
    ],
}

# Each purchase of the day: diamonds, what they buy, and the VIP level it takes.
COIN_PURCHASES = list(zip(
    [10, 10, 10, 20, 20, 20, 40, 40, 40, 40, 40, 60],
    [10000, 11000, 20000, 21000, 21500, 30000, 31000, 31500, 32000, 32500, 35000, 35500],
    [0, 0, 1, 1, 1, 2, 2, 2, 2, 2, 3, 3]))


def purchases(amount, prices):
    """The same amount each time; two for everybody, one more for each VIP level."""
    return [(price, amount, max(0, time - 1)) for time, price in enumerate(prices)]


PURCHASES = {
    COINS: COIN_PURCHASES,
    STAMINA: purchases(60, [20, 20, 40, 40, 60, 60, 80, 80, 100, 100]),
    SKILL_POINTS: purchases(10, [20, 20, 40, 40, 60, 60, 80, 80]),
    ENERGY: purchases(10, [20, 20, 40, 40, 60, 60, 80, 80]),
}

REFRESHES = {MERIT: 21, TOWN: 22}  # the ladder's length; its last price stays


def refresh_price(count):
    return 10 if count <= 2 else 15 if count <= 5 else 20 if count <= 8 else 30


def goods():
    columns = ["limitString", "limitCycle", "stateicon", "sell", "conditions", "probability"]
    return [{"id": number, "mallType": shop, "fatherKey": item, "onceCount": count,
             "priceString": f"{currency}:{price}",
             **{column: ({"limitCycle": 1, "sell": 1, "probability": 0} | more).get(column) for column in columns}}
            for shop, shelf in GOODS.items() for number, item, count, currency, price, more in shelf]


def resources():
    rows = [(key, time, *step) for key, steps in PURCHASES.items() for time, step in enumerate(steps, 1)]
    return [{"id": number, "someType": 1, "someKey": key, "priceString": f"1:1:{price}", "times": time, "viplv": vip,
             "count": count, "limitType": 1}
            for number, (key, time, price, count, vip) in enumerate(rows, 1)]


def refreshes():
    rows = [(shop, count, last) for shop, last in REFRESHES.items() for count in range(1, last + 1)]
    return [{"id": number, "mallType": shop, "counts": count, "viplv": 0, "something": f"1:1:{refresh_price(count)}",
             "limitType": 2 if count == last else 1}
            for number, (shop, count, last) in enumerate(rows, 1)]


write_table(41, goods())
write_table(52, resources())
write_table(92, refreshes())
