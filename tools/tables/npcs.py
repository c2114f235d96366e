"""Everyone the player fights (table 12) and the teams they fight in (table 19).

Teams 1-3 are the daily bosses, 100-180 and 300 those who train beginners. The others count by tens: from 20010 the
elite points of the dungeon, 30010 the fights of the story, 40010 the points of the dungeon, 50010 the arena's ranks,
60010 the hidden families, 70010 the hero trials, 71010 the sect's campaign, 73010 the beasts of the wild, 80010 the
snow valley, 84010 the roll of heroes.
"""

from common import write_table

NONE, METAL, WOOD, WATER, FIRE, EARTH = range(6)
FOLLOWER, CAPTAIN, BOSS = range(3)

LIFE = [1, 3, 8]  # against a follower's
HARDINESS = [2, 3, 4]  # attack and guard, in halves of a follower's
SKILLS = [(1, 2, 5), (1, 2, 6), (3, 4, 6)]
STARS = [2, 3, 5]

fighters = {}
teams = []


def fighter(key, name, rank, level, element, figure, plate=False, values=None):
    """A fighter whose values follow from the level, unless they are given."""
    strength = HARDINESS[rank]
    values = values or {
        1: (400 + 130 * level) * LIFE[rank],
        2: (60 + 14 * level) * strength // 2,
        3: (30 + 7 * level) * strength // 2,
        5: 20 + 3 * level,
        6: 40 + 4 * level,
        7: 20 + 2 * level,
        8: 80 + 5 * level,
    }
    common, power, passive = SKILLS[rank]
    fighters[key] = {
        "id": key,
        "name": name,
        "level": level,
        "stars": STARS[rank],
        "realm": 0,
        "quality": 0,
        "category": element,
        "powerType": 2,
        "attributes": "#".join(f"{prop}:{value}" for prop, value in (values | {10: 0, 11: 0}).items()),
        "commonSkills": common,
        "powerSkills": power,
        "passiveSkills": passive,
        "anim": figure,
        "icon": f"{figure}.png",
        "half": f"{figure}_half.png",
        "nameIcon": f"npc_{key}_name.png" if plate else None,
    }
    return key


PLACES = [8, 5, 7, 9, 4, 6, 2, 1, 3]  # the leader first


def team(key, members, level=0, grade=0, agile=1000):
    """The first member leads, and there is room for five. Level 0: everybody fights at his own."""
    placed = [f"{member}:{grade}:{level}:{place}" for member, place in zip(members[:5], PLACES)]
    teams.append({
        "id": key,
        "name": fighters[members[0]]["name"],
        "agile": agile,
        "leader": placed[0],
        "baseNpcs": "#".join(placed[1:]) or None,
    })


# --- The daily bosses: they hold still and are hit for coins, pills and true qi.

PUNCHBAG = {1: 736584, 2: 75, 3: 38, 5: 21, 6: 90005, 7: 11, 8: 99690}
for number, (name, figure) in enumerate(
        [("金算盘钱满贯", "npc_zhangfang"), ("丹炉守葛大勺", "npc_chushi"), ("气功师呼延深", "npc_laozhe")], start=1):
    team(number, [fighter(1000 + number, name, BOSS, 1, NONE, figure, values=PUNCHBAG)], agile=10)

# --- Those who train beginners: nine crews of wooden men, and a school's four masters.

for crew in range(9):
    first = 40461 + 10 * crew
    for key in range(first, first + 5):
        fighter(key, "练功木人", FOLLOWER, 1, WOOD, "npc_jiguanren")
    teams.append({"id": 100 + 10 * crew, "name": "练功木人", "agile": 1000, "leader": f"{first}:0:1:5",
                  "baseNpcs": "#".join(f"{first + place}:0:1:{5 + place}" for place in range(1, 5))})

SCHOOL = [("武馆教头", "npc_laozhe"), ("武馆大师兄", "npc_daoke"), ("武馆二师兄", "npc_jianke"),
          ("武馆小师弟", "npc_xiaolouluo")]
team(300, [fighter(2001 + number, name, BOSS if number < 2 else FOLLOWER, 1, NONE, figure)
           for number, (name, figure) in enumerate(SCHOOL)])

# --- People met on the road, who rather talk than fight.

for number, (name, figure) in enumerate([
        ("茶摊金三娘", "npc_laobanniang"), ("货郎罗四海", "npc_huolang"), ("胡半仙", "npc_laozhe"),
        ("老船夫", "npc_laochuanfu"), ("采药人石耳", "npc_huolang"), ("酒肆杜掌柜", "npc_zhangfang"),
        ("走方戏子小凤仙", "npc_nvxia"), ("扫雪老人", "npc_laozhe")], start=1):
    fighter(1100 + number, name, FOLLOWER, 10, NONE, figure)

# --- The dungeon: two followers, a captain and a boss for each chapter.

CHAPTERS = [
    [("街头泼皮", "npc_xiaolouluo", EARTH), ("黑风寨喽啰", "npc_xiaolouluo", WOOD),
     ("黑风寨三当家", "npc_daoke", FIRE), ("黑风寨主熊霸", "npc_xiongba", EARTH)],
    [("落霞水匪", "npc_shuifei", WATER), ("水匪弓手", "npc_gongshou", WOOD),
     ("水寨舵主", "npc_shuifei", WATER), ("水寨之主翻江鳅", "npc_fanjiangqiu", WATER)],
    [("竹林伏兵", "npc_xiaolouluo", WOOD), ("无相门探子", "npc_heiyiren", METAL),
     ("竹林怪客", "npc_laozhe", WOOD), ("无相门右使闻笑", "npc_wenxiao", WOOD)],
    [("断剑山庄弟子", "npc_jianke", METAL), ("断剑山庄护院", "npc_daoke", METAL),
     ("断剑首徒", "npc_jianke", FIRE), ("断剑庄主", "npc_duanjianzhu", METAL)],
    [("流沙盗", "npc_daoke", EARTH), ("沙狼", "npc_lang", EARTH),
     ("沙海独狼", "npc_lang", FIRE), ("沙盗王", "npc_shadaowang", FIRE)],
    [("雪狼", "npc_lang", WATER), ("无相门刺客", "npc_heiyiren", WATER),
     ("雪谷冰影", "npc_heiyiren", WATER), ("白毛雪猿王", "npc_yuanwang", WATER)],
    [("机关木人", "npc_jiguanren", WOOD), ("机关铜人", "npc_jiguanren", METAL),
     ("天机铁影", "npc_heiyiren", METAL), ("无相门左使厉千愁", "npc_liqianchou", FIRE)],
    [("云顶守卫", "npc_jianke", METAL), ("无相门护法", "npc_heiyiren", FIRE),
     ("云顶风影", "npc_heiyiren", WOOD), ("无相门主无相", "npc_wuxiang", EARTH)],
]
POINTS = 8  # a chapter


# The levels of the chapters' bosses: those whom a team can just beat that has come so far without waiting. The
# points before lead up to them.
BOSS_LEVELS = [3, 5, 9, 23, 36, 43, 50, 112]
BOSS_POINT = 6
CAPTAINS_CHAPTER = 6  # its master has his captain with him
FRIENDS_OF_THE_LAST = 3  # with more, he would stand for a week after his guards have fallen


def level_at(chapter, point):
    before = BOSS_LEVELS[chapter - 1] if chapter else 0
    return max(1, before + (BOSS_LEVELS[chapter] - before) * (point + 1) // (BOSS_POINT + 1))


for chapter, cast in enumerate(CHAPTERS):
    ranks = [FOLLOWER, FOLLOWER, CAPTAIN, BOSS]
    first, second, captain, boss = (
        fighter(2011 + 10 * chapter + place, name, rank, POINTS * chapter + 1, element, figure)
        for place, ((name, figure, element), rank) in enumerate(zip(cast, ranks)))
    for point in range(POINTS):
        leader = {2: captain, BOSS_POINT: boss}.get(point, (first, second)[point % 2])
        crew = [first, second, first, second, first][:min(5, 2 + chapter // 3 + point // 4)]
        if point == BOSS_POINT and chapter == CAPTAINS_CHAPTER:
            crew[0] = captain
        if point == BOSS_POINT and chapter == len(CHAPTERS) - 1:
            crew = crew[:FRIENDS_OF_THE_LAST]
        number = POINTS * chapter + point + 1
        team(40000 + 10 * number, [leader, *crew], level=level_at(chapter, point), grade=chapter + 1)

# --- The elite points, which are named after the one who waits there.

ELITES = [
    ("黑风寨二当家", "npc_daoke", EARTH), ("快刀小六", "npc_daoke", METAL), ("拦路虎赵三", "npc_xiaolouluo", EARTH),
    ("青石恶少", "npc_shusheng", WOOD), ("假道士", "npc_laozhe", FIRE), ("熊霸", "npc_xiongba", EARTH),
    ("翻江鳅", "npc_fanjiangqiu", WATER), ("铁索连舟", "npc_shuifei", METAL), ("竹林怪客", "npc_laozhe", WOOD),
    ("无言琴师", "npc_shusheng", WATER), ("落霞双盗", "npc_heiyiren", FIRE), ("闻笑", "npc_wenxiao", WOOD),
    ("守谷剑童", "npc_jiantong", METAL), ("断剑首徒", "npc_jianke", FIRE), ("沙海独狼", "npc_lang", EARTH),
    ("驼铃客", "npc_huolang", EARTH), ("古城守卫", "npc_jiguanren", METAL), ("楚天阔", "npc_chutiankuo", EARTH),
    ("雪谷冰影", "npc_heiyiren", WATER), ("天机铁影", "npc_heiyiren", METAL), ("云顶风影", "npc_heiyiren", WOOD),
    ("无相火影", "npc_heiyiren", FIRE), ("右使闻笑", "npc_wenxiao", WOOD), ("左使厉千愁", "npc_liqianchou", FIRE),
]

for number, (name, figure, element) in enumerate(ELITES, start=1):
    level = 8 + 2 * number
    leader = fighter(2100 + number, name, BOSS, level, element, figure)
    chapter = (number - 1) // 3
    crew = [2011 + 10 * chapter, 2012 + 10 * chapter, 2013 + 10 * chapter]
    team(20000 + 10 * number, [leader, *crew], level=level, grade=chapter + 2)

# --- The story's own fights: its villains, before they have grown to what the dungeon meets. They talk while they
# fight, so nobody stands beside them who would say their words.

for number, (members, level) in enumerate(
        [([2014], 1), ([2112], 3), ([2118], 12), ([2074], 22), ([2112], 42), ([2084], 52)], start=1):
    team(30000 + 10 * number, members, level=level, grade=1 + number // 3)

# --- The beasts of the wild, eight kinds at five ages.

AGES = ["小", "壮年", "老", "百年", "千年"]
BEASTS = [("雪狼", "npc_lang", WATER), ("雪猿", "npc_yuan", WATER), ("石狮", "npc_shishi", EARTH),
          ("铁牛", "npc_tieniu", METAL), ("竹蟒", "npc_mang", WOOD), ("火鸦", "npc_huoya", FIRE),
          ("沙蝎", "npc_shaxie", EARTH), ("寒蛟", "npc_jiao", WATER)]

for number in range(len(AGES) * len(BEASTS)):
    age, kind = divmod(number, len(BEASTS))
    name, figure, element = BEASTS[kind]
    level = 20 + number
    beast = fighter(3301 + number, AGES[age] + name, BOSS, level, element, figure)
    young = [3301 + kind, 3301 + (kind + 1) % len(BEASTS)] if age else []
    team(73010 + 10 * number, [beast, *young], level=level, grade=3 + age)

# --- The hidden families: nine of the household receive the guest, the doorkeeper first, the old master last.

FAMILIES = [("陶", "tao", WOOD), ("雷", "lei", FIRE), ("纪", "ji", METAL), ("杜", "du", WATER), ("白", "bai", WOOD),
            ("商", "shang", EARTH), ("司空", "sikong", METAL)]
HOUSEHOLD = [
    ("家看门人", "menfang", FOLLOWER), ("家马夫", "mafu", FOLLOWER), ("家厨子", "chushi", FOLLOWER),
    ("家账房", "zhangfang", FOLLOWER), ("家护院", "huyuan", CAPTAIN), ("家大管家", "guanjia", CAPTAIN),
    ("家二公子", "gongzi", CAPTAIN), ("家大小姐", "xiaojie", BOSS), ("家老家主", "jiazhu", BOSS),
]

# The last two families are for a team that has come to its best at level 50.
EASY = 45

for family, (surname, house, element) in enumerate(FAMILIES):
    for place, (name, work, rank) in enumerate(HOUSEHOLD):
        number = len(HOUSEHOLD) * family + place
        level = 10 + number + max(0, number - EASY + 1) // 2
        host = fighter(3001 + number, surname + name, rank, level, element, f"npc_{house}_{work}", plate=True)
        helpers = [host - step for step in range(1, min(place, 4) + 1)]
        team(60010 + 10 * number, [host, *helpers], level=level, grade=family + 2)

# --- The hero trials: three examiners, each at three difficulties.

EXAMINERS = [("试剑人", "npc_jianke", METAL), ("试胆人", "npc_daoke", FIRE), ("试心人", "npc_nvxia", WATER)]
TRIAL_LEVELS = [20, 42, 60]

for number, (name, figure, element) in enumerate(EXAMINERS):
    fighter(3401 + number, name, BOSS, TRIAL_LEVELS[0], element, figure)
for difficulty, level in enumerate(TRIAL_LEVELS):
    for number in range(len(EXAMINERS)):
        crew = [2043, 2053, 2063, 2073][:2 + difficulty]
        team(70010 + 30 * difficulty + 10 * number, [3401 + number, *crew], level=level + 2 * number,
             grade=4 + 3 * difficulty)

# --- The roll of heroes: eighteen names, each at three difficulties.

HEROES = [
    ("醉剑客孟三杯", "npc_mengsanbei", WATER), ("快马侠马不停", "npc_mabuting", FIRE),
    ("铁算盘钱不多", "npc_qianbuduo", METAL), ("卖油翁郑一滴", "npc_zhengyidi", EARTH),
    ("绣花针宁小巧", "npc_ningxiaoqiao", METAL), ("无弦琴师钟无声", "npc_zhongwusheng", WOOD),
    ("独行镖师路长", "npc_luchang", EARTH), ("沙海刀客风无痕", "npc_fengwuhen", METAL),
    ("松下剑仙古松", "npc_gusong", WOOD), ("画虎书生颜墨", "npc_yanmo", WATER),
    ("算不准胡半仙", "npc_hubanxian", FIRE), ("打更侠吴更", "npc_wugeng", EARTH),
    ("摘星客沈星河", "npc_shenxinghe", METAL), ("酒仙杜千杯", "npc_duqianbei", WATER),
    ("雪山女侠冷香", "npc_lengxiang", WATER), ("不老剑翁白长生", "npc_baichangsheng", WOOD),
    ("天下第二常无敌", "npc_changwudi", FIRE), ("扫地老人", "npc_saodi", EARTH),
]
SIX = 6  # heroes a chapter
# By chapter: the first of the six teams at each difficulty.
HERO_TEAMS = [(84010, 84130, 84310), (84070, 84250, 84430), (84190, 84370, 84490)]

for number, (name, figure, element) in enumerate(HEROES):
    hero = fighter(3501 + number, name, BOSS, 25 + number, element, figure)
    for difficulty, first in enumerate(HERO_TEAMS[number // SIX]):
        crew = [3501 + (number + step) % len(HEROES) for step in range(1, 2 + difficulty)]
        team(first + 10 * (number % SIX), [hero, *crew], level=45 + 5 * number + 15 * difficulty, grade=5 + 2 * difficulty)

# --- The arena's ladder, from the first rank down: who guards each of the ranks that table 35 names, and how strong
# everybody is around there. A new team begins at the last of them, and is among the first hundred after five days.

LADDER = [68, 66, 65, 63, 61, 60, 58, 57, 55, 54, 53, 52, 51, 49, 46, 42, 38, 33, 27, 21, 17, 12, 8, 5]

for place, level in enumerate(LADDER):
    hero = (17 if place < 18 else 23) - place
    helpers = (level >= 20) + (level >= 44) + (level >= 62)
    crew = [3501 + (hero + step) % len(HEROES) for step in range(helpers + 1)]
    team(50010 + 10 * place, crew, level=level, grade=1 + level // 7)

# --- The snow valley and the sect's campaign meet all these again.


def again(first, others):
    known = {row["id"]: row for row in teams}
    teams.extend(known[other] | {"id": first + 10 * place} for place, other in enumerate(others))


RAID = [73010, 73100, 73170, 73180, 73250, 73240, 73320, 73400]
again(80010, RAID)

CAMPAIGN = [
    [20010, 20020, 20030, 20040, 20060],  # 青石镇
    [40090, 40110, 20070, 20080, 20110],  # 落霞渡
    [40170, 40180, 20090, 20100, 20120],  # 听雨竹海
    [40250, 40260, 40310, 20130, 20140],  # 断剑谷
    [40330, 40390, 20150, 20160, 20170],  # 流沙古道
    [40410, 40420, 40470, 20190, 73260],  # 雪谷
    [40490, 40500, 20200, 20230, 20240],  # 天机城
    [40570, 40580, 20210, 20220, 40630],  # 云顶宫
    [60410, 60420, 60430, 60440, 60450],  # 白家
    [60500, 60510, 60520, 60530, 60540],  # 商家
    [60590, 60600, 60610, 60620, 60630],  # 司空家
]
leaders = {row["id"]: int(row["leader"].split(":")[0]) for row in teams}
for place, known in enumerate(boss for chapter in CAMPAIGN for boss in chapter):
    # Everybody in a sect has to strike: they stand alone, and fall after many fights.
    boss, level = fighters[leaders[known]], 26 + place
    life = round(120000 * 1.05**place, -3)
    values = {1: int(life), 2: 120 + 28 * level, 3: 60 + 14 * level, 5: 20 + 3 * level, 6: 40 + 4 * level,
              7: 20 + 2 * level, 8: 80 + 5 * level}
    team(71010 + 10 * place,
         [fighter(3601 + place, boss["name"], BOSS, level, boss["category"], boss["anim"], values=values)])

write_table(12, fighters.values())
write_table(19, teams)
