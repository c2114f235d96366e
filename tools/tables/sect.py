#!/usr/bin/env python3
"""Table 94: the bosses of the sect's campaign, five to a chapter, each a little richer than the one before."""

from common import write_table

# The enemy teams of each chapter, in the order in which its bosses stand.
CHAPTERS = [
    [201, 202, 203, 204, 206],  # 青石镇
    [109, 111, 207, 208, 211],  # 落霞渡
    [117, 118, 209, 210, 212],  # 听雨竹海
    [125, 126, 131, 213, 214],  # 断剑谷
    [133, 139, 215, 216, 217],  # 流沙古道
    [141, 142, 147, 219, 326],  # 雪谷
    [149, 150, 220, 223, 224],  # 天机城
    [157, 158, 221, 222, 163],  # 云顶宫
    [60410, 60420, 60430, 60440, 60450],  # 白家
    [60500, 60510, 60520, 60530, 60540],  # 商家
    [60590, 60600, 60610, 60620, 60630],  # 司空家
]


def boss(number, chapter, team):
    """The first boss is number 0. A box holds one of sixteen awards, all equally likely."""
    coins = 80000 + 4000 * number
    pills = 70 + 2 * number
    elixirs = 40 + number
    box = [f"1:2:{coins // 40 * share}" for share in range(4, 10)]
    box += [f"2:7102:{pills // 10 + more}" for more in range(5)]
    box += [f"2:7002:{elixirs // 10 + more}" for more in range(5)]
    return {
        "id": number + 1,
        "sectionKey": chapter,
        "npcTeamKey": team,
        "boxSomething": f"1:2:{coins}#2:7102:{pills}#2:7002:{elixirs}",
        "boxSomethingtemp": "$".join(f"{award}:625" for award in box),
        "extraSomething": f"1:2:{100000 + 5000 * number}#1:12:{1500 + 100 * number}",
    }


teams = [(chapter, team) for chapter, bosses in enumerate(CHAPTERS, start=1) for team in bosses]
write_table(94, [boss(number, *team) for number, team in enumerate(teams)])
