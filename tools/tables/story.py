"""The story book (table 16) and its dialogue lines (table 68), from the screenplay in story/NN.txt.

A file is one section. It opens with `name: value` lines; then come the dialogue groups:

    == 201                      a group; the file's first one opens the section
    == 690 战中                 a group spoken during a fight (我方 and the enemy, in turn)
    @ 青石镇·长街               the place, from here on
    + 沈青禾 左 跑              comes on stage with the next line (跳, 跑, 远 or 车 say how)
    | text                      a caption across the screen
    - text                      the narrator
    我：text                    the player
    沈青禾：text [高兴] [脸 笑]  a character, with directions (DIRECTIONS and below)
    [来电 叶知秋 picture] text   a call comes in; [话筒] text: the caller goes on; [挂断]: it ends
    ? label -> 202              a choice
    -> 204                      the group goes on there
    end                         the section ends here, as it does after a [战斗 ...]

Characters are those of table 37, places those of table 69. Line ids start at the section's
number times 1000, so that writing on in one section leaves the others' ids alone.
"""

import json
import re
from pathlib import Path

from common import DATA, write_table

SCREENPLAY = Path(__file__).parent / "story"
LONGEST_LINE = 60  # characters that fit the dialogue box
LONGEST_CALL_TO_FIGHT = 20  # and the bubble of the fight's announcement

PLACES = {"左": 0, "中": 1, "右": 2}
ENTRANCES = {"车": 1, "跳": 2, "跑": 3, "远": 4}
MOODS = ["高兴", "害羞", "主意", "惊慌", "吃惊", "流汗", "嘴馋", "流泪", "生气", "疑问", "沉默"]
FACES = {"笑": "skin_kaixin,anim_3", "羞": "skin_haixiu,anim_3", "怒": "skin_shengqi,anim_2",
         "愁": "skin_shangxin,anim_2"}
CAPTION, CALL, PLAYER, CHARACTER, NARRATOR = range(1, 6)
COLUMNS = ["id", "group", "seq", "sign", "content", "winType", "rolePos", "roleId", "sex", "roleBig", "roleAdd",
           "roleRemoved", "move", "mood", "action", "face", "intimates", "shake", "stepTo", "event", "eventParam",
           "fightId", "sound", "scene"]


def load(number):
    return json.loads((DATA / f"{number}.json").read_text(encoding="utf-8")).values()


WHO = {row["name"]: row for row in load(37)}
WHERE = {row["name"]: row for row in load(69)}


class Section:
    """Reads one file. `stage` is who stands where; a group begins with the stage it was reached with."""

    fights = 0  # so far, in the whole story

    def __init__(self, path):
        self.id = int(path.stem)
        self.path = path
        self.head, self.rows = {}, []
        self.first_group = self.game = None
        self.stages = {}
        head, _, body = path.read_text(encoding="utf-8").partition("\n\n")
        for line in head.splitlines():
            name, _, value = line.partition(": ")
            self.head[name] = value
        self.group = self.place = self.shown_place = self.caller = None
        self.stage, self.coming, self.battle = {}, [], False
        for self.number, line in enumerate(body.splitlines(), head.count("\n") + 3):
            if line and not line.startswith("# "):
                self.read(line)
        self.check_end()

    def need(self, condition, what):
        if not condition:
            raise SystemExit(f"{self.path.name}:{self.number}: {what}")

    def read(self, line):
        kind, _, rest = line.partition(" ")
        if kind == "==":
            self.open_group(*rest.split())
        elif kind == "@":
            self.need(rest in WHERE, f"no such place: {rest}")
            self.place = WHERE[rest]
        elif kind == "+":
            self.come(*rest.split())
        elif kind == "?":
            self.choice(*rest.split(" -> "))
        elif kind == "->":
            self.go_on(int(rest))
        elif kind == "end":
            self.rows[-1]["sign"] = 0
        else:
            self.say(line)

    def check_end(self):
        last = self.rows[-1] if self.rows else {"sign": 0}
        self.need("stepTo" in last or last.get("sign", 2) != 2, f"group {last.get('group')} leads nowhere")

    def open_group(self, number, battle=None):
        self.check_end()
        self.group, self.battle, self.seq = int(number), battle is not None, 0
        if self.battle:
            return
        if self.first_group is None:
            self.first_group = self.group
            self.stages[self.group] = ({}, None, self.place)
        self.need(self.group in self.stages, "nothing leads to this group")
        stage, self.shown_place, self.place = self.stages[self.group]
        self.stage = dict(stage)

    def row(self, **columns):
        self.seq += 1
        self.rows.append({"id": self.id * 1000 + len(self.rows) + 1, "group": self.group, "seq": self.seq, **columns})
        return self.rows[-1]

    def come(self, name, place, how=None):
        self.need(name in WHO, f"no such character: {name}")
        self.need(name not in self.stage, f"{name} is on stage already")
        self.need(PLACES[place] not in self.stage.values(), f"somebody stands there: {place}")
        self.need(how != "车" or "path" in self.place, "no road leads here")
        self.stage[name] = PLACES[place]
        self.coming.append(f"{WHO[name]['id']},{PLACES[place]}" + (f",{ENTRANCES[how]}" if how else ""))

    def choice(self, label, group):
        last = self.rows[-1]
        if "stepTo" not in last:
            self.need(not self.coming, "who comes on stage needs a line first")
            last = self.row(stepTo="", scene=self.place["id"])
        last["stepTo"] += ("#" if last["stepTo"] else "") + f"{label},{group},1"
        self.reach(int(group))

    def go_on(self, group):
        self.need("sign" not in self.rows[-1], "the last line leads elsewhere")
        self.need(not self.changes, "the first line in a new place cannot lead on")
        self.rows[-1]["sign"] = group
        self.reach(group)

    def reach(self, group):
        self.need(group // 100 == self.first_group // 100, "the group belongs to another section")
        state = (dict(self.stage), self.shown_place, self.place)
        self.need(self.stages.setdefault(group, state) == state, f"group {group} is reached with two stages")

    def say(self, line):
        text, directions = self.split(line)
        row = self.speaker(text)
        self.need(len(re.sub(r"\*|#[0-9a-f]{6}", "", row["content"])) <= LONGEST_LINE, "too long for the box")
        if self.battle:
            self.row(sign=1, **row)
            return
        self.changes = self.shown_place not in (None, self.place)
        self.shown_place = self.place
        row["scene"] = self.place["id"]
        if self.coming:
            self.need(len(self.coming) <= 2, "two at most come on stage at once")
            row["roleAdd"] = "#".join(self.coming)
            self.coming = []
        row = self.row(**row)
        for name, *values in directions:
            self.direct(row, name, values)
        # A change of place takes the line twice, and an entrance and a gift of the heart both hold the stage.
        self.need(not self.changes or not {"event", "roleRemoved", "intimates", "roleBig"} & set(row) or
                  row.get("event", 0) > 100, "the first line in a new place must be a plain one")
        self.need(not {"roleAdd", "intimates"} <= set(row), "an entrance and a change of intimacy on one line")
        self.need("mood" not in row and "face" not in row or row.get("roleId"), "only a character shows a mood")

    def split(self, line):
        """The line without its directions at the end, and those."""
        directions = []
        while match := re.search(r" \[([^\]]+)\]$", line):
            directions.insert(0, match[1].split())
            line = line[:match.start()]
        return line, directions

    def speaker(self, line):
        if line.startswith("| "):
            return {"content": line[2:], "winType": CAPTION}
        if line.startswith("- "):
            return {"content": line[2:], "winType": NARRATOR, "roleId": 0}
        if match := re.match(r"\[来电 (\S+) (\S+)\] (.+)", line):
            self.caller = WHO[match[1]]
            return {"content": match[3], "winType": CALL, **self.person(self.caller, 1), "event": 101,
                    "eventParam": f"{self.caller['id']},{match[2]}"}
        if line.startswith("[话筒] "):
            self.need(self.caller, "nobody calls")
            return {"content": line[5:], "winType": CALL, **self.person(self.caller, 1)}
        name, colon, text = line.partition("：")
        self.need(colon, "who says this?")
        if self.battle:
            return {"content": text, "rolePos": 0} if name == "我方" else {"content": text, **self.person(WHO[name], 2)}
        if name == "我":
            return {"content": text, "winType": PLAYER}
        self.need(name in self.stage, f"{name} is not on stage")
        return {"content": text, "winType": CHARACTER, **self.person(WHO[name], self.stage[name])}

    def person(self, who, place):
        return {"rolePos": place, "roleId": who["id"], "sex": who["tag"]}

    def direct(self, row, name, values):
        if name in MOODS:
            row["mood"] = MOODS.index(name) + 1
        elif name == "脸":
            self.need(row["sex"] == 1, "this figure has one face only")
            row["face"] = FACES[values[0]]
        elif name == "退":
            row["roleRemoved"] = ",".join(str(WHO[who]["id"]) for who in values)
            for who in values:
                self.need(self.stage.pop(who, None) is not None, f"{who} is not on stage")
        elif name == "震动":
            row["shake"] = 0
        elif name == "白光":
            row["shake"] = 11
        elif name == "近":
            row["roleBig"] = 0
        elif name == "拉远":
            row["roleBig"] = 1
        elif name == "音":
            row["sound"] = values[0]
        elif name == "挪":
            row["move"] = int(values[0])
        elif name == "打闹":
            row["action"] = f"{WHO[values[0]]['id']},2,{self.stage[values[0]]}"
        elif name == "亲密":
            row["intimates"] = f"{WHO[values[0]]['id']},{values[1]},{values[2]}"
        elif name == "挂断":
            row["sign"], self.caller = 2, None
        elif name == "扔":
            self.event(row, 1, f"{WHO[values[0]]['id']},{values[1]},{self.stage[values[0]]}")
        elif name == "闪":
            self.event(row, 2, values[0])
        elif name == "看":
            self.event(row, 3, values[0])
        elif name == "治疗":
            self.event(row, 4, str(WHO[values[0]]["id"]))
            self.mark_game(row)
        elif name == "战斗":
            self.need(len(values[1]) <= LONGEST_CALL_TO_FIGHT, "too long for the bubble")
            self.event(row, 0, f"{WHO[values[0]]['id']},{values[1]},{values[2]}")
            self.mark_game(row)
            row["sign"] = 0
        else:
            self.need(False, f"unknown direction: {name}")

    def event(self, row, number, parameters):
        row["event"], row["eventParam"] = number, parameters

    def mark_game(self, row):
        """A skipped section jumps to its fight or game, so it has one at most."""
        self.need(self.game is None, "a section has one fight or game")
        Section.fights += 1
        self.game = row["fightId"] = Section.fights

    def book_row(self):
        fight = self.head.get("fight")
        return {"image": "section_detail_1.png", "id": self.id, "storyName": self.head["title"],
                "dialogId": self.first_group, "monster": int(fight) if fight else None, "gameNpc": self.game,
                "story": self.head["synopsis"], "section_id": self.head["tab"], "pages": 2, "nextKey": self.id + 1,
                "jiebg": f"section_{self.id}.png", "power": int(self.head["level"]), "outputs": self.head.get("reward"),
                "jiegrain": "juqing_wenzibeijing.png"}


sections = [Section(path) for path in sorted(SCREENPLAY.glob("*.txt"))]
write_table(16, [section.book_row() for section in sections])
write_table(68, [{column: row.get(column) for column in COLUMNS} for section in sections for row in section.rows])
