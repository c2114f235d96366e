"""What the shops sell (table 41), and what more resources (52) and fresh goods (92) cost."""

from common import write_table

TICKET, ARENA, MERIT, TOWN, SECT = range(5)  # the shops
DIAMONDS, COINS, STAMINA, HONOUR, SKILL_POINTS, MERITS, ENERGY, CONTRIBUTION = 1, 2, 5, 7, 8, 9, 11, 13

# item, how many at once, currency, price; then whatever else: limit a day, badge, weight, condition
GOODS = {
    1: (TICKET, [(7101, 1, DIAMONDS, 50, {"limitString": 1})]),
    3: (TOWN, [
        (7002, 5, DIAMONDS, 25, {"stateicon": 1, "probability": 320}),
        (7003, 5, DIAMONDS, 125, {"stateicon": 1, "probability": 160}),
        (7102, 50, DIAMONDS, 50, {"stateicon": 1, "probability": 864}),
        (7104, 1, DIAMONDS, 10, {"probability": 160}),
        (7107, 1, DIAMONDS, 10, {"stateicon": 1, "probability": 80}),
        (7110, 1, DIAMONDS, 30, {"stateicon": 1, "probability": 16}),
        (8301, 1, DIAMONDS, 28, {"probability": 136}),
        (8302, 1, DIAMONDS, 28, {"probability": 136}),
        (8303, 1, DIAMONDS, 28, {"probability": 136}),
        (7000, 10, COINS, 6000, {"probability": 320}),
        (7001, 5, COINS, 15000, {"probability": 320}),
        (7127, 10, COINS, 10000, {"probability": 200}),
        (7126, 20, DIAMONDS, 40, {"probability": 120}),
        *((5200 + friend, 5, DIAMONDS, 60, {"probability": 240}) for friend in (1, 2, 5)),
        *((5100 + friend, 5, DIAMONDS, 120, {"limitString": 1, "probability": 160}) for friend in (2, 9, 10, 11, 16)),
        (7123, 1, DIAMONDS, 20, {"probability": 60}),
        (7124, 5, DIAMONDS, 20, {"probability": 60}),
        *((3000 + gift, 50, COINS, 20000, {"probability": 40}) for gift in range(10)),
        *((1200 + gear, 1, COINS, 4000, {"limitString": 1, "probability": 160}) for gear in (1, 2, 3, 9, 10, 11)),
    ]),
    101: (MERIT, [
        (7001, 5, MERITS, 40, {"probability": 400}),
        (7102, 20, MERITS, 50, {"stateicon": 1, "probability": 400}),
        (7110, 1, MERITS, 60, {"probability": 200}),
        (7128, 5, MERITS, 80, {"probability": 200}),
        (7103, 1, MERITS, 120, {"probability": 100}),
        *((5000 + friend, 5, MERITS, 200, {"probability": 60}) for friend in
          (1, 2, 3, 4, 5, 7, 9, 11, 12, 13, 14, 15, 22)),
    ]),
    201: (ARENA, [
        (7102, 10, HONOUR, 50, {}),
        (7001, 5, HONOUR, 60, {}),
        (7108, 1, HONOUR, 80, {"limitString": 5}),
        (7128, 5, HONOUR, 120, {"limitString": 5}),
        *((5100 + friend, 1, HONOUR, 100, {"limitString": 5}) for friend in (2, 9, 10, 11, 16)),
        (7103, 1, HONOUR, 200, {"limitString": 1, "conditions": "5:10"}),
        (7102, 100, HONOUR, 200, {"limitString": 1, "conditions": "420:1:1000"}),
        (7002, 10, HONOUR, 300, {"limitString": 1, "conditions": "420:1:200"}),
        (7129, 5, HONOUR, 400, {"limitString": 1, "conditions": "420:1:50"}),
        (7003, 10, HONOUR, 500, {"limitString": 1, "conditions": "420:1:10"}),
        (7130, 5, HONOUR, 600, {"limitString": 1, "conditions": "420:1:1"}),
    ]),
    301: (SECT, [
        (7001, 5, CONTRIBUTION, 60, {}),
        (7126, 10, CONTRIBUTION, 80, {"limitString": 5}),
        (7102, 20, CONTRIBUTION, 100, {"limitString": 5}),
        (7108, 1, CONTRIBUTION, 100, {"limitString": 2}),
        (7128, 5, CONTRIBUTION, 150, {"limitString": 5}),
        (7107, 5, CONTRIBUTION, 200, {"limitString": 1, "conditions": "5:30"}),
        (7103, 1, CONTRIBUTION, 300, {"limitString": 1, "conditions": "600:2"}),
        (7129, 5, CONTRIBUTION, 400, {"limitString": 1, "conditions": "600:4"}),
        (5006, 5, CONTRIBUTION, 600, {"limitString": 1, "conditions": "600:6"}),
        (7130, 5, CONTRIBUTION, 800, {"limitString": 1, "conditions": "600:8"}),
    ]),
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
    return [{"id": first + place, "mallType": shop, "fatherKey": item, "onceCount": count,
             "priceString": f"{currency}:{price}",
             **{column: ({"limitCycle": 1, "sell": 1, "probability": 0} | more).get(column) for column in columns}}
            for first, (shop, shelf) in GOODS.items()
            for place, (item, count, currency, price, more) in enumerate(shelf)]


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
