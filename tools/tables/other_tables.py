#!/usr/bin/env python3
"""Writes the data tables as others may have them, into the folder that it is given: below "order" with all rows the
other way round, and below "1" also without the columns that a row may lack, or that the game has no use for."""

import json
import shutil
import sys
from pathlib import Path

from common import DATA

# What a row may lack, and what nobody reads. What a whole room would be shut without stays, as the next step of a ladder.
# Of a table with "" nobody reads anything.
NEEDNT = {
    1: "initValue limits combat imgText",
    2: "level realm powerType attributes commonSkills powerSkills passiveSkills sexType nameIcon popIcon popAnim",
    3: "name additions",
    4: "icon iconName",
    5: "",
    7: "piles wears noBgIcon source priceString details fuses materials",
    8: "piles addFeels subFeels img priceString",
    9: "piles tag source priceString",
    10: "piles source noBgIcon tag priceString details materials fuses useType",
    12: "realm quality powerType commonSkills powerSkills passiveSkills restraint nameIcon",
    13: "duplicateType name",
    14: "beforeKey wipeouts extraouts doloopString helpNpcKey imgType limits offsetX offsetY flowerOutputs zhaDan",
    15: "extraString unlockDetails",
    16: "image nextKey outputs",
    18: "nextKey loveCount tips",
    19: "name agile baseNpcs",
    22: "conditions probability selectTypes",
    23: "name rate comboType targetType scopeType chance extraType power isAOE icon propertyKey attEff textImg comboEx"
        " comboExEffect comboExType explosionEff comboExEffectSound",
    24: "showIcon skillId comment effectType targetType scopeType count probability initValue levelUp reteType"
        " reference realmlv showtest details quality",
    25: "",
    27: "",
    29: "initValue limits style unity noBgIcon source",
    30: "firstStory hobbys secretlys secretlyFials rescues makeloves contacts intimates",
    31: "conditions icon",
    33: "something money des",
    35: "npcTeamKey fluctuate sectionSomething",
    36: "group nameEx",
    37: "tag",
    39: "viplv",
    40: "name agile",
    41: "limitCycle sell probability limitString stateicon",
    42: "maxbount",
    44: "details",
    45: "queenID animation",
    46: "heroLimits conditions herolimitsDetail",
    49: "conditionType someKey openString quality gotoModule",
    50: "conditions details",
    51: "monster boundary",
    52: "limitType",
    54: "introduction paramsExplain",
    67: "womanName",
    68: "sex mood shake roleBig face sound move action roleRemoved",
    69: "name item path",
    70: "model arrowDir next delayNext pos",
    71: "shouchong",
    73: "sound",
    74: "skin sound",
    75: "nextKey avatar",
    76: "partnerId name",
    77: "additions",
    78: "baseKey something",
    79: "intervals counts moneys",
    80: "compareType noname",
    81: "name mapWidth",
    82: "npcTeamKey occupyouts exploratouts defenseouts helpedouts helpouts attackCycle harmfulCycle imgType offx offy",
    83: "beforeKey wipeouts extraouts doloopString helpNpcKey imgType resetPrice limits starts viplv offsetX offsetY",
    84: "depletes conditions",
    85: "icon",
    89: "fromHour toHour nextKey",
    91: "generalCrads superCrads activityCrads",
    92: "viplv limitType",
    93: "targetType conditionType someKey quality",
    94: "boxSomethingtemp",
    95: "beforeKey resetPrice viplv doloopString img imgType offsetX offsetY",
    96: "wipeouts extraouts",
    98: "teamlevel",
    99: "vipDes",
    101: "",
    102: "comment effectType targetType scopeType actionCount probability levelUp reteType showIcon restraint sameScale"
         " details quality",
    103: "piles tag priceString source details",
    104: "restoreScale",
    105: "beforeKey maxCount",
    106: "award",
    107: "sound",
    108: "piles tag priceString source details",
    109: "restoreScale outfitKey",
    110: "additions",
    111: "additions",
    113: "endSign face",
    114: "nextKey compareType name des skin skinSlot mathAnim",
    115: "finishDays",
    880: "",
    881: "",
}


def write(path, rows):
    path.parent.mkdir(parents=True, exist_ok=True)
    lines = [f'"{key}": {json.dumps(row, ensure_ascii=False)}' for key, row in rows]
    path.write_text("{\n" + ",\n".join(lines) + "\n}\n", encoding="utf-8")


folder = Path(sys.argv[1])
shutil.rmtree(folder, ignore_errors=True)
for source in DATA.glob("*.json"):
    rows = json.loads(source.read_text(encoding="utf-8"))
    turned = list(reversed(rows.items()))
    write(folder / "order" / "res" / "data" / source.name, turned)
    unneeded = NEEDNT.get(int(source.stem), "none")
    bare = [(key, {name: value for name, value in row.items() if name not in unneeded.split()}) for key, row in turned]
    write(folder / "1" / "res" / "data" / source.name, bare if unneeded else [])
