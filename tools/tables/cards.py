"""Table 22: the cards that a draw can yield. Partner cards carry the partner's own number."""

from common import write_table

# Stars, the shards given to a player who has the partner already, the draw's weight, and the partners.
PARTNERS = [
    (5, 50, 50, [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 22]),
    (4, 30, 140, [102, 109, 110, 111, 116]),
    (3, 15, 300, [201, 202, 205]),
]

# Those who come more often or more rarely than others with as many stars.
WEIGHTS = {3: 30, 5: 60, 6: 140, 8: 100}

ITEM, SHARD = 2, 4  # kinds of item cards

# Cards 5101 and on: item, count, frame effect.
ITEMS = [
    (7000, 10, 1), (7000, 20, 1), (7001, 5, 1), (7001, 10, 2), (7002, 2, 2), (7003, 1, 3),
    (7102, 10, 1), (7102, 20, 2), (7102, 30, 2),
    (7126, 5, 1), (7127, 5, 1), (7128, 2, 2),
    (7107, 1, 2), (7108, 1, 2), (7125, 3, 1), (7104, 2, 1), (7110, 1, 2),
]

# Cards 5201 and on: the partners whose shards they give.
SHARDS = [201, 202, 205, 110, 116]

# The partners of each kind of activity draw, whose cards start at its number times 1000.
ACTIVITIES = {1: [4, 9, 12], 2: [2, 11, 14], 3: [5, 7, 15]}


def card(number, kind, key, count, level, weight, activity=None):
    return {
        "id": number,
        "cardType": kind,
        "selectKey": key,
        "selectCount": count,
        "cardLv": level,
        "conditions": "1:0",
        "probability": weight,
        "selectTypes": 10,
        "activityType": activity,
    }


cards = [card(partner, 1, partner, shards, stars, WEIGHTS.get(partner, weight))
         for stars, shards, weight, partners in PARTNERS for partner in partners]
cards += [card(5101 + place, ITEM, item, count, level, 100) for place, (item, count, level) in enumerate(ITEMS)]
cards += [card(5201 + place, SHARD, 5000 + partner, 5, 3, 60) for place, partner in enumerate(SHARDS)]
cards += [card(1000 * activity + place, 1, partner, 50, 5, 100, activity)
          for activity, partners in ACTIVITIES.items() for place, partner in enumerate(partners, start=1)]
write_table(22, cards)
