"""Table 94: the bosses of the sect's campaign, five to a chapter, each a little richer than the one before."""

from common import write_table

CHAPTERS, BOSSES = 11, 5  # five bosses a chapter
FIRST_TEAM = 71010


def boss(number):
    """The first boss is number 0. A box holds one of sixteen awards, all equally likely: up to as much as the boss
    screen tells."""
    coins = 80000 + 4000 * number
    pills = 70 + 2 * number
    elixirs = 40 + number
    box = [f"1:2:{coins * tenths // 10}" for tenths in (1, 2, 3, 4, 6, 10)]
    box += [f"2:7102:{pills * tenths // 10}" for tenths in (1, 2, 3, 5, 10)]
    box += [f"2:7002:{elixirs * tenths // 10}" for tenths in (1, 2, 3, 5, 10)]
    return {
        "id": number + 1,
        "sectionKey": number // BOSSES + 1,
        "npcTeamKey": FIRST_TEAM + 10 * number,
        "boxSomething": f"1:2:{coins}#2:7102:{pills}#2:7002:{elixirs}",
        "boxSomethingtemp": "$".join(f"{award}:625" for award in box),
        "extraSomething": f"1:2:{100000 + 5000 * number}#1:12:{1500 + 100 * number}",
    }


write_table(94, [boss(number) for number in range(CHAPTERS * BOSSES)])
