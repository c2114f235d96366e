"""The wilds that the exploration leads through: areas (table 105), their events (106), what is said there (107)."""

from common import write_table

# name, what it is like, whom one meets there (table 12), the beast's words: at the fifth step, at the tenth
AREAS = [
    ("一、狼啸坡", "坡上的雪狼见人就嚎，嚎完还要等你鼓掌。跟着它们的脚印走，能找到避风的山洞。", 1108,
     "嗷！此坡归我管，过路先鼓掌！", "嗷呜——再来一遍，这次要整齐！"),
    ("二、白猿泉", "雪山里的一眼温泉，白猿们终年泡在里面。想借道，先得答应不往水里扔橘子皮。", 1107,
     "吱！排队！泡汤要排队！", "吱吱！谁把我的毛巾拿走了？"),
    ("三、石狮桥", "桥上石狮数来数去，总是多出一只。多出来的那只，据说晚上会去镇上听戏。", 1103,
     "你数到几了？数错了要重来。", "别数了，最后一只就是我。"),
    ("四、铁牛湾", "河湾里卧着镇水的铁牛，背上长满青苔。渔夫说它脾气很好，只是起床气有点大。", 1104,
     "哞……谁吵醒我的？", "哞！我要睡到下个朝代！"),
    ("五、翠蟒谷", "谷里的竹蟒会学竹子的样子站着，一站一整天。采药的人常常靠着它歇脚，都没有发现。", 1105,
     "嘶……我是竹子，你看错了。", "嘶！竹子也有脾气的！"),
    ("六、红枫林", "枫叶红得像火，是因为真的住着火鸦。它们爱收集亮晶晶的东西，账目记得比钱庄还清楚。", 1101,
     "呱！你的扣子很亮，归我了！", "呱呱！上次的扣子，利息呢？"),
    ("七、金沙滩", "沙子细得像面粉，踩下去软软的。只是沙蝎喜欢跟人比谁挖的坑更深。", 1102,
     "我挖了三尺！你呢？", "不比了不比了，直接打！"),
    ("八、寒蛟潭", "潭水碧绿，深不见底。潭里的寒蛟活了一千年，最大的烦恼是没有人肯听它讲从前的事。", 1106,
     "坐下，听我从一千年前讲起。", "不许打哈欠！罚你听续集！"),
]

FIRST_BEAST = 73010  # teams of eight kinds of beast, one kind an area; the same eight come back older
KINDS = 8


def beast(area, older):
    return FIRST_BEAST + 10 * (area + KINDS * (1 + area // 3 + older))


def arts(area):
    """The two arts whose pieces turn up in an area."""
    return 1001 + area, 1001 + (area + 5) % KINDS


# The other arts, whose pieces lie under an area's cards.
RARE_ARTS = [1009, 1010, *(1000 * grade + number for grade in (2, 3, 4) for number in range(1, 11))]
UNDER_CARDS = len(RARE_ARTS) // len(AREAS)


def rare_arts(area):
    return RARE_ARTS[UNDER_CARDS * area:UNDER_CARDS * (area + 1)]


def piece(art):
    grade, number = divmod(art, 1000)
    return 6000 + 100 * grade + number


def areas():
    return [{"id": n + 1, "conditions": "5:1", "deplete": 1, "beforeKey": n, "maxCount": 10, "fightPoint": "5:10",
             "resetprice": "20:10", "award": f"1:1:100#2:7110:1#1:14:50#4:{arts(n)[0]}:1", "mapName": f"explore_{n + 1}",
             "name": name, "smallMapName": f"yuantu_{n + 1}", "des": about,
             "exploreAward": "#".join(f"4:{art}:1" for art in arts(n))}
            for n, (name, about, *_) in enumerate(AREAS)]


# Besides the pieces of the area's arts, 1750 each: thing and amount, with its weight.
FINDS = {"2:7001:1": 700, "2:7001:2": 500, "2:7001:3": 300, "1:14:5": 900, "1:14:10": 700, "1:14:20": 500,
         "1:14:50": 300, "1:14:100": 100, "2:7126:5": 600, "2:7126:10": 400, "2:7126:15": 300, "2:7126:20": 200,
         "1:2:5000": 500, "1:2:10000": 300, "2:7107:1": 200}
# The same for the cards, besides 600 for each rare piece.
CARDS = {"2:7003:1": 800, "2:7103:1": 1200, "2:7110:2": 2000, "2:7128:3": 2000, "1:1:20": 1600}


def events():
    """First what is common in each area, then the cards of each."""
    rows = []
    for n, (_, _, host, halfway, final) in enumerate(AREAS):
        pieces = {f"2:{piece(art)}:1": 1750 for art in arts(n)}
        rare = {f"2:{piece(art)}:2": 600 for art in rare_arts(n)}
        fights = {"npcId": beast(n, 0), "endNpcId": beast(n, 1)}
        rows.append({"id": n + 1, "baseKey": n + 1, "eventKey": 1, "award": pool(pieces | FINDS), **fights,
                     "midContent": halfway, "endContent": final})
        rows.append({"id": len(AREAS) + n + 1, "baseKey": n + 1, "eventKey": 2, "award": pool(rare | CARDS), "condition": "210:2",
                     "pay": f"1:1:{20 + 5 * n}", **fights, "cardNpcId": host})
    return rows


def pool(things):
    assert sum(things.values()) == 10000
    return "$".join(f"{thing}:{weight}" for thing, weight in things.items())


# Who speaks: a member whose room the walk starts from, or somebody met on the road, before the cards.
# One text line is one little dialogue; " / " parts its lines.
LINES = {
    3: """
水囊、干粮、桂花糖，都带齐啦。 / 剩下的，就是跟着你走了。
前面有三条路。 / 走最香的那条，准没错。
小时候我最远只走到镇口。 / 现在，我想看看镇口外面的外面。
{self}，走慢一点，你看这朵云像不像茶壶？
要是迷路了也别怕。 / 有热茶的地方，就不算荒山野岭。
""",
    2: """
我开路，你断后，烧饼放中间！ / ……它为什么变少了？
听见没有？前面有动静！ / 哦，是我的肚子。
比一比，谁先到山顶！ / 输的人背另一个人下山。
我爹说，大海的尽头还是海。 / 那山的尽头呢？走，去看看！
""",
    4: """
山路弯弯的，像我昨晚的梦。 / 梦里，好像也有你。
走累了就说一声。 / 我随时可以陪你歇一会儿。
""",
    9: """
向北三里，再向东一里。 / 星星是这么说的，脚可能有别的意见。
今日宜出行，宜捡到宝贝。 / 忌忘记带伞。……我们带伞了吗？
""",
    11: """
我在鞋底装了弹簧！ / 看我——啊——（声音越来越远）
这张地图是我画的。 / 红点是宝藏，黑点是我上次炸过的地方。
""",
    12: """
先说好，看见蘑菇不许乱吃。 / 特别是看着像熊霸的那种。
山里空气好，多吸几口。 / 这是今天的药，不收钱。
""",
    14: """
跟紧。……我是怕你走丢了，找起来麻烦。
这里的雪没有人踩过。 / 你先踩吧。脚印留大一点，我好跟着。
""",
    15: """
风里有炊烟的味道。 / 前面一定住着好客的人家。
捡些干柴吧。 / 走到哪里，都能炖一锅汤。
""",
    16: """
山谷里唱歌，会有人和。 / 喂——！你听，它跟我学得真像。
路太长，我唱一首短的。 / 唱完一百遍，就到了。
""",
    17: """
轻一点，别踩到那株小黄花。 / 它等了一年，才等到今天开。
这边的树都认得我。 / 它们说，沿着溪水走，有惊喜。
""",
    1101: """
客官走累了吧？喝碗茶，翻张牌。 / 翻到好的，算我请；翻到更好的，算你运气。
三张牌，三份礼。 / 我金三娘从不骗人，只骗过自己说要戒甜食。
""",
    1102: """
南来北往的好货，都在这三张牌底下！ / 看准了再翻，翻错了也不许哭。
我罗四海走遍天下，就靠一双鞋和一张嘴。 / 来，手气借我看看。
""",
    1103: """
贫道掐指一算，你会选中间那张。 / 不选？那更好，贫道也算到了。
天机不可泄露。 / 不过牌可以翻，请。
""",
    1104: """
江底捞上来三只匣子，船上只放得下两只。 / 你帮我挑一只走吧。
年轻人，别急着翻。 / 先听听，哪一只里有水声。
""",
    1105: """
采药采到三包怪东西，我一包也不认识。 / 你挑一包，吃之前先问大夫。
嘘，小声些，别惊动了旁边那根“竹子”。 / 来，翻一张。
""",
    1106: """
三只酒杯，一只底下有好东西。 / 其实只只都有，我杜某人做不来亏心买卖。
喝酒伤身，翻牌怡情。 / 客官，请吧。
""",
    1107: """
且看我这双水袖，一翻，二转，三张牌！ / 客官，莫眨眼。
台上演的是别人的故事。 / 这三张牌里，是你自己的。
""",
    1108: """
扫了一早上的雪，扫出三样宝贝。 / 老了，拿不动，你带走一样吧。
雪底下的东西，都是有缘的。 / 慢慢挑，雪还要下好一会儿呢。
""",
}
ROAD_FOLK = 1000  # ids above are people of table 12, who stand still while they talk


def lines():
    rows = []
    for speaker, text in LINES.items():
        for group, dialogue in enumerate(text.strip().splitlines(), 1):
            for number, content in enumerate(dialogue.split(" / "), 1):
                rows.append({"id": len(rows) + 1, "exploreBaseKey": speaker, "group": group, "dialogueId": number,
                             "content": content, "skin": "anim_3" if speaker < ROAD_FOLK else None})
    return rows


write_table(105, areas())
write_table(106, events())
write_table(107, lines())
