#!/usr/bin/env python3
"""Table 94: the bosses of the sect's campaign, five to a chapter, each a little richer than the one before."""

from common import write_table

CHAPTERS = 11
BOSSES = 5


def boss(number):
    chapter = (number - 1) // BOSSES + 1
    coins = 80000 + 4000 * (number - 1)
    pills = 70 + 2 * (number - 1)
    books = 40 + number - 1
    box = [f"1:2:{coins // 40 * share}" for share in range(4, 10)]
    box += [f"2:7102:{pills // 10 + more}" for more in range(5)]
    box += [f"2:7002:{books // 10 + more}" for more in range(5)]
    return {
        "id": number,
        "sectionKey": chapter,
        "npcTeamKey": 60010 + 10 * (number - 1),
        "boxSomething": f"1:2:{coins}#2:7102:{pills}#2:7002:{books}",
        "boxSomethingtemp": "$".join(f"{award}:625" for award in box),
        "extraSomething": f"1:2:{100000 + 5000 * (number - 1)}#1:12:{1500 + 100 * (number - 1)}",
    }


write_table(94, [boss(number) for number in range(1, CHAPTERS * BOSSES + 1)])
