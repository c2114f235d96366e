"""Table 70: the steps of the beginner's guide, and of the guides that a new feature or a lost fight starts.

A step names the screen it runs on, the view that holds its target, and the target's name in that view."""

from common import write_table

TOWN = "game.scenes.MainScene"
CARDS = "game.views.popCards.PopCardsView"
LINE_UP = "game.views.embattle.EmbattleView"
LINE_UP_ROW = "game.views.embattle.EmbattleListRole"
BOOK = "game.views.storybook.StoryBookView"
PAGE = "game.views.storybook.StoryPage"
DUNGEON = "game.views.copy.CopyView"
POINT = "game.views.copy.CopyItem"
CHALLENGE = "game.views.copy.Challenge"
PARTNERS = "game.views.characters.CharacterListView"
PARTNER_CARD = "game.views.characters.CharacterItem"
PARTNER = "game.views.characters.CharacterView"
SKILL = "game.views.characters.CharacterDetailSkillItem"
ELIXIRS = "game.views.characters.tabs.CharacterTabEquipView"
ELIXIR = "game.views.characters.CharacterDetailEquipItem"
ELIXIR_CARD = "game.views.equip.EquipOperateView"
PRACTICE = "game.views.exerciseroom.ExerciseRoomMainView"
FREE_ROOM = "game.views.exerciseroom.render.ExerciseRoomMainAddPartnerCell"
USED_ROOM = "game.views.exerciseroom.render.ExerciseRoomMainPartnerCell"
PILL = "game.views.exerciseroom.render.ExerciseRoomMedicineCellRender"
CHOOSER = "game.views.exerciseroom.ExerciseRoomChooseHoreView"
CHOOSER_CARD = "game.views.exerciseroom.render.ExerciseRoomChooseHoreCell"
ARENA = "game.views.competitionroom.CompetitionRoomMainView"
TASKS = "game.views.task.TaskView"
TRIALS = "game.views.trialmenu.TrialMenuView"
TRIAL_CARD = "game.views.trialmenu.TrialMenuItem"
DAILY = "game.views.dailychallenger.DailychallengerView"
DESTINY = "game.views.destiny.DestinyMainView"
HAREM = "game.views.harem.HaremView"
HAREM_GIRL = "game.views.harem.HaremGirl"
HAREM_HOME = "game.views.harem.HaremHome"
EXPLORATION = "game.views.harem.HaremExporle"

# Where the text box stands, seen from the pointing hand.
ABOVE, BELOW, RIGHT, LEFT = "0,116", "0,-150", "200,-90", "-220,0"
# In the town, where a building's sign hangs below it.
BELOW_SIGN = "0,-205"
# Over the buttons for cards, but not over how many are left until a sure prize.
ABOVE_COUNT = "0,190"
# In the story book, where the page before has room under its picture.
UNDER_PICTURE = "-390,-30"

# The first of several that the step makes sense for: a free room, a partner who can still learn. There may be none.
MARKED = {"key": "guideMark", "value": "1"}


def step(root, target, details=None, pos=None, path=None, key=None, value=None, **columns):
    """One tap. `path` is the view that holds the target where that is not the screen itself."""
    return {
        "type": 1, "root": root, "path": path or root, "target": target, "key": key, "value": value,
        "flag": 1 if details else None, "details": details, "pos": pos, **columns,
    }


def place(partner, slot, details):
    """Drags a partner from the list onto a place of the line-up."""
    return step(LINE_UP, f"self#layCells{slot}", details, "0,-110", path=f"{LINE_UP_ROW}#{LINE_UP}",
                key="config.fatherid", value=str(partner), type=2)


def feed(partner=None):
    """Picks an experience pill and gives it to a partner who practises."""
    who = {"key": "config.ExerciseRoom.fatherId", "value": str(partner)} if partner else MARKED
    return [
        step(PRACTICE, "self", "选一颗经验丹", LEFT, path=PILL, key="config.BaseOutfitDic.id", value="7001"),
        # Below what the room itself says then.
        step(PRACTICE, "self", "点击伙伴，喂下丹药", "0,-240", path=USED_ROOM, **who),
    ]


def seat(partner=None):
    """Sends a partner into a free practice room."""
    who = {"key": "config.allow.fatherId", "value": str(partner)} if partner else MARKED
    return [
        step(PRACTICE, "photoAddLayer", "这里还空着，请伙伴来修炼", BELOW, path=FREE_ROOM, **MARKED),
        step(CHOOSER, "self", "就选这位伙伴吧", BELOW, path=CHOOSER_CARD, **who),
    ]


def trial(module, details):
    return [
        step(TOWN, "build_15", "新的试炼开放了，去看看", BELOW_SIGN),
        step(TRIALS, "self", details, BELOW, path=TRIAL_CARD, key="config.moduleId", value=str(module)),
    ]


leave_dungeon = step(DUNGEON, "back", "先回城里，有新鲜事", RIGHT)
leave_practice = step(PRACTICE, "btnBack")
to_practice = step(TOWN, "btnPractice", "带伙伴去修炼", ABOVE)
to_partners = step(TOWN, "btnCharacter", "看看你的伙伴", ABOVE)
to_line_up = step(TOWN, "btnEmbattle", "调整一下阵容", ABOVE)
first_partner = step(PARTNERS, "self", "点击上阵的伙伴", BELOW, path=PARTNER_CARD, key="guideMarkXinfa", value="1")
leave_partners = [step(PARTNER, "btnBack"), step(PARTNERS, "btnClose")]


def take_all(details):
    """Gives a partner what is ready for him, and makes what can be made."""
    return step(PARTNER, "btnWearAll", details, "-400,0", path=ELIXIRS, **MARKED)


MAIN_LINE = {
    1: [
        step(TOWN, "build_6", "进入寻宝", BELOW_SIGN),
        step(CARDS, "btnNOne", "点击普通寻宝", ABOVE_COUNT, recovery="1,2"),
        step(CARDS, "_btnBack", recovery="1,4", delayNext=1.5),
        step(CARDS, "btnOnePig", "点击至尊寻宝", ABOVE_COUNT, recovery="1,4"),
        step(CARDS, "_btnBack", recovery="1#6", delayNext=2.5),
        step(CARDS, "_btnBack", recovery="1#6"),
    ],
    2: [to_line_up, place(201, 2, "把祝红绫拖到阵上"), step(LINE_UP, "btnClose")],
    3: [
        step(TOWN, "btnStory", "翻开你的江湖故事", ABOVE),
        step(BOOK, "intoBtn", "点击进入第一节", UNDER_PICTURE, path=PAGE),
        step(BOOK, "intoBtn", "故事还在继续", UNDER_PICTURE, path=PAGE, conditionTrigger="1,1", recovery="1,3"),
        # Who has won after all, or comes back later, goes on behind it.
        step(BOOK, "intoBtn", "别灰心，再试一次", UNDER_PICTURE, path=PAGE, conditionTrigger="1,1", recovery="3#4"),
        step(BOOK, "Button_Back", conditionTrigger="1,2"),
    ],
    4: [
        step(TOWN, "build_5", "去青石镇外闯一闯", BELOW_SIGN),
        step(DUNGEON, "self", "点击第一个关卡", BELOW, path=POINT, key="config.id", value="1"),
        step(CHALLENGE, "btnChallenge", "开始挑战", ABOVE),
        step(DUNGEON, "back", "辛苦了！先回城歇歇", RIGHT, recovery="4#4"),
    ],
    5: [to_partners, first_partner, take_all("得了新丹药，点这里全部服下"), *leave_partners],
    6: [to_practice, *seat(), *feed(),
        step(PRACTICE, "self", "再点一下，把丹药收好", LEFT, path=PILL, **MARKED),
        leave_practice],
    7: [to_partners, first_partner, step(PARTNER, "c_label_3", "在这里提升技能", LEFT),
        step(PARTNER, "btnRaise", "点一下，技能就精进一层", "-480,0", path=SKILL), step(PARTNER, "btnBack")],
}

BRANCHES = {
    300: [
        step(TOWN, "build_5", "副本里有宝箱等着你", BELOW_SIGN),
        step(DUNGEON, "self", "打开宝箱", BELOW, path=POINT, conditionSkip="2,37"),
    ],
    301: [leave_dungeon, step(TOWN, "build_9", "竞技场开放了", BELOW_SIGN), step(ARENA, "btnHelp", "先看看这里的规矩", BELOW)],
    302: [leave_dungeon, step(TOWN, "btnTask", "任务开放了", ABOVE), step(TASKS, "btnAchEnabled", "这里记着你的成就", RIGHT)],
    303: [leave_dungeon, *trial(17000, "进入日常挑战"), step(DAILY, "btn_challenger", "向首领发起挑战", ABOVE)],
    304: [leave_dungeon, *trial(18000, "进入英雄试炼")],
    305: [leave_dungeon, *trial(13000, "拜访隐藏世家")],
    306: [to_practice, *seat(), *feed(), leave_practice],
    307: [to_line_up, place(205, 3, "请南宫朔上阵"), step(LINE_UP, "btnClose"), to_practice, *seat(205), *feed(205),
          leave_practice],
    308: [to_practice, *seat(205), *feed(205), leave_practice],
    309: [to_practice, *feed(205), leave_practice],
    310: [to_line_up, place(205, 3, "请南宫朔上阵"), step(LINE_UP, "btnClose")],
    311: [to_practice, *feed(201), leave_practice],
    312: [step(TOWN, "btnStory", "天命之门打开了", ABOVE), step(BOOK, "btnTianming", "看看你的天命", ABOVE),
          step(DESTINY, "btnLight", "点亮一颗星辰", ABOVE)],
    313: [leave_dungeon, step(TOWN, "build_11", "去见见红颜知己", BELOW_SIGN), step(HAREM, "self", "就从她开始吧", LEFT, path=HAREM_GIRL),
          step(HAREM_HOME, "btnCatpure", "从这里拜访别家", LEFT)],
    314: [leave_dungeon, *trial(22000, "前往雪谷")],
    315: [step(TOWN, "build_5", "精英副本开放了", BELOW_SIGN), step(DUNGEON, "btnEliteEnabled", "切换到精英副本", BELOW)],
    316: [to_partners, first_partner, take_all("能合成的丹药，也一起服下吧"),
          step(PARTNER, "self", "还缺这一味，点开看看", "-330,0", path=ELIXIR, **MARKED),
          step(ELIXIR_CARD, "btnToGet", "看看怎么得到它", "330,0")],
    317: [step(CHALLENGE, "back", "先把故事读下去", RIGHT), step(DUNGEON, "back"),
          step(TOWN, "btnStory", "翻开你的江湖故事", ABOVE), step(BOOK, "intoBtn", "进入新的一节", UNDER_PICTURE, path=PAGE)],
    318: [leave_dungeon, step(TOWN, "build_11", "可以结伴探险了", BELOW_SIGN), step(HAREM, "self", "约上她", LEFT, path=HAREM_GIRL),
          step(HAREM_HOME, "btnExplore", "出发去探险", LEFT)],
    319: [step(TOWN, "build_5", "英雄副本开放了", BELOW_SIGN), step(DUNGEON, "btnHeroEnabled", "切换到英雄副本", BELOW)],
    320: [step(EXPLORATION, "btnBack"), step(HAREM_HOME, "btnBack"), step(HAREM, "btnBack"),
          step(TOWN, "btnXinfa", "得到心法残卷，去看看", ABOVE)],
    321: [leave_dungeon, step(TOWN, "btnEquipment", "神装现世，去看看", ABOVE)],
}

# Without any pill in the bag, these guides go on after this step: it is the one that gives the pill.
FEEDING_STEP = {306: 17, 307: 13, 308: 8, 309: 6}


def numbered(guide, steps):
    """Numbers the steps from 1; where the feeding step has a fixed number, it and the rest count from there."""
    numbers = list(range(1, len(steps) + 1))
    if guide in FEEDING_STEP:
        pill = next(i for i, each in enumerate(steps) if each["path"] == PILL)
        numbers = [n if i < pill else FEEDING_STEP[guide] - 1 + i - pill for i, n in enumerate(numbers)]
    return list(zip(numbers, steps))


def recovery(guide, steps, position):
    """How a step goes on after a new login, which always starts in the town."""
    if steps[position][1]["root"] == TOWN:
        return None
    way_in = [i for i in range(position) if steps[i][1]["root"] == TOWN]
    if way_in and steps[position][1]["details"]:
        return ",".join(str(number) for number, _ in steps[way_in[-1]:position + 1])
    next_in_town = next((i for i in range(position, len(steps)) if steps[i][1]["root"] == TOWN), len(steps))
    return f"{guide}#{steps[next_in_town - 1][0]}"


def rows():
    row_id = 0
    for guides, branch in ((MAIN_LINE, False), (BRANCHES, True)):
        for guide, steps in guides.items():
            steps = numbered(guide, steps)
            for position, (number, each) in enumerate(steps):
                following = steps[position + 1] if position + 1 < len(steps) else None
                row_id = row_id + 1 if not branch else guide * 100 + number
                # The guide knows the pill steps of these branches by the row's id.
                pill_step = guide in FEEDING_STEP and each["path"] == PILL
                row = {
                    "id": guide if pill_step else row_id,
                    "guideId": guide,
                    "seq": number,
                    "next": following[0] if following and following[1]["root"] == each["root"] else None,
                    "model": 1,
                    "conditionTrigger": each.get("conditionTrigger", "1,0"),
                    "conditionSkip": each.get("conditionSkip", "1,1" if guide == 1 else None),
                    "delayNext": each.get("delayNext"),
                    "type": each["type"],
                    "arrowDir": 1,
                }
                row |= {column: each[column] for column in ("root", "path", "target", "key", "value")}
                row["recovery"] = each.get("recovery") or recovery(guide, steps, position)
                row["guideType"] = 1 if branch else None
                row |= {column: each[column] for column in ("flag", "details", "pos")}
                yield row


write_table(70, list(rows()))
