"""The partners (table 2), their shards (9), what each realm gives them (15) and the bonds between them (44).

Their skills' numbers are worked out in skills.py; the words about them stand here.
"""

from common import write_table

METAL, WOOD, WATER, FIRE, EARTH = range(1, 6)
MALE, FEMALE = 1, 2
DEFENCE, ATTACK, SUPPORT = 1, 2, 3

# id, name, figure, element, sex, type, one line, introduction, talent,
# then the common, the power and the passive skill: name and a few words.
PARTNERS = [
    (1, "沈青禾", "npc_shenqinghe", WOOD, MALE, ATTACK,
     "第一个与你同行的剑客，剑很稳，账很乱。",
     "青石镇没有人不认识他：一半人等他还面钱，另一半人等他帮忙赶山贼。他常被钱掌柜拿着账本追得满街跑，"
     "跑着跑着，就同你跑成了一路。欠的账从来不赖，干粮也永远多带一份。",
     "青锋",
     ("平平一剑", "一剑平平递出，朴素得像一碗白米饭，却很管饱。"),
     ("稻浪千重", "剑势如风过稻田，一浪接着一浪，对面没有人站得稳。"),
     ("日积月累", "每天多练一剑，攻击便多涨一分。")),
    (2, "陆惊鸿", "harem_lumei", METAL, FEMALE, ATTACK,
     "惊鸿镖局的当家，江湖上少有人追得上她。",
     "父亲出海未归，她便一个人撑起惊鸿镖局，从没误过一个时辰。她说走得快不是为了赢，是为了赶在烧饼凉掉之前到家。"
     "拦过她镖车的人，多半只记得一道影子，和自己手里忽然变短的刀。",
     "掠影",
     ("来去如风", "人影一晃，刀已归鞘，对手还在找她站在哪里。"),
     ("惊鸿照影", "盯准一个人掠过去，只留下几道残影和一阵风。"),
     ("快人一步", "出手总比别人早半拍，命中自然高些。")),
    (3, "叶知秋", "harem_tellaro", WOOD, FEMALE, SUPPORT,
     "青石镇口的茶摊姑娘，看叶子就知道冬天冷不冷。",
     "她的茶摊只有三张桌子，却坐过大半个江湖。赶路的人常常先被劝着歇口气，歇完才发现，烦心事已经忘了一半。"
     "她不爱打架，不过谁动了她的糖罐子，她记得很清楚。",
     "回春",
     ("摘叶飞花", "随手摘下一片叶子，比许多暗器都准。"),
     ("枯木逢春", "茶香漫开，大家忽然都觉得还能再走十里。"),
     ("察言观色", "谁渴了，谁累了，她一眼便知，治疗效果更好。")),
    (4, "萧望舒", "harem_xiaowangshu", WATER, FEMALE, ATTACK,
     "只在夜里练剑的守楼人，剑光像洒了一地的月亮。",
     "观潮楼的守夜人，白天睡觉，晚上练剑。她说月亮是天底下最好的陪练，从不迟到，也从不夸口。"
     "初见时总在打瞌睡，熟了以后，会把最后一块桂花糕分你半块。",
     "揽月",
     ("一弯新月", "剑走弧线，像替夜空补上一道月牙。"),
     ("月满西楼", "月光落到哪里，她的剑便到哪里。"),
     ("夜行无声", "在暗处待久了，总知道该往哪里躲。")),
    (5, "苏晚晴", "harem_suwanqing", FIRE, FEMALE, ATTACK,
     "落霞渡最红的说书人，折扇能开能合，也能打。",
     "她说书从不说完，留一句“且听下回分解”便去吃晚饭，急得满堂茶客睡不着觉。"
     "江湖上的秘密，她知道得最多；不知道的，她编得更好。惹她不快的人，会在下一回里当反派。",
     "惊堂",
     ("拍案一扇", "折扇一拍，比惊堂木还响。"),
     ("晚霞烧天", "满天红霞落在扇面上，扇子一挥，热闹极了。"),
     ("且听下回", "关子卖得好，对手分神，暴击便高。")),
    (6, "铁无双", "npc_tiewushuang", EARTH, MALE, DEFENCE,
     "力气天下少有，偏偏怕一只猫。",
     "断剑谷的铁匠，徒手能把马车抬过泥坑。他护着朋友时像一堵墙，看见猫时也像一堵墙，因为他会一动不动地贴在墙上。"
     "他打的菜刀，三代人都用不坏。",
     "铁壁",
     ("开山一锤", "打铁的手艺，用在打架上也差不多。"),
     ("铜墙铁壁", "往前一站，前排的敌人全都撞得眼冒金星。"),
     ("皮糙肉厚", "炉火边站了二十年，身板比旁人结实。")),
    (7, "柳听雨", "harem_liutingyu", WATER, FEMALE, SUPPORT,
     "琴声一起，连雨都会下得轻一点。",
     "她住在竹海深处，弹琴只挑下雨天，因为雨声从不跑调。有人千里迢迢来听琴，她便请人先听一炷香的雨。"
     "她的琴能安神，也能让不请自来的人睡上一整天。",
     "弦音",
     ("拨弦三两", "弦声轻轻一响，对面的人便踩错了步子。"),
     ("听雨成歌", "雨声与琴声落在一处，伤口也不那么疼了。"),
     ("静水流深", "心里安静的人，总能多撑一会儿。")),
    (8, "云中鹤", "npc_yunzhonghe", WOOD, MALE, ATTACK,
     "自称侠盗，专偷坏人的鞋。",
     "他轻功极好，偷东西的名声也极好：只拿不义之财，第二天连本带利摆在苦主门口。"
     "他说偷走坏人的鞋，坏人便追不上来，这叫釜底抽薪。至今还有一屋子鞋不知道该还给谁。",
     "踏云",
     ("顺手牵羊", "打你一下，顺便拿走你的腰带。"),
     ("鹤舞九霄", "一脚接着一脚，落地时连灰都没有扬起。"),
     ("脚底抹油", "打不过便跑，跑得快，闪避就高。")),
    (9, "秦观月", "harem_qinguanyue", METAL, FEMALE, SUPPORT,
     "天机城的观星人，会算天，不会算账。",
     "天机城里最年轻的司星，看一夜星星便能说出三天后的风向，灯油钱却从来没算对过。"
     "无相门要找的那张星图，天底下只有她读得懂。问她上面画了什么，她说要看缘分。",
     "观星",
     ("点点寒星", "指尖一点，便有一颗星替她出手。"),
     ("七星连珠", "七颗星排成一线，对面的人排成一片。"),
     ("夜观天象", "早知道今天会挨打，所以穿得厚些。")),
    (10, "白砚", "npc_baiyan", METAL, MALE, SUPPORT,
     "落第三次的书生，改行写游记，打架带砚台。",
     "考了三次，三次都因为在卷子上替考官改错字而落第，索性改行写游记。爷爷留下的地图上画满了吃的，他照着走，从没饿着。"
     "随身还带着一方祖传的砚台，写字时很轻，出手时很沉。",
     "墨香",
     ("砚台飞来", "书到用时方恨少，砚到用时刚刚好。"),
     ("笔走龙蛇", "一篇檄文写得荡气回肠，前排听完士气全无。"),
     ("倒背如流", "书读得多，什么招数都在书上见过。")),
    (11, "花弄影", "harem_huanongying", WOOD, FEMALE, ATTACK,
     "天机城的小匠人，做的花一半能看，一半能打。",
     "机关集的扫帚都学会了自己扫地，因为她天天从门前过。她做的机关花会自己开、自己香，偶尔还会自己炸。"
     "送给你时记得看清楚：带露水的是花，带寒光的也是花，只是扎得比较疼。",
     "拈花",
     ("一枝斜出", "一朵机关花飞过去，花落，人也落。"),
     ("落英缤纷", "漫天花雨好看得很，就是没有人顾得上看。"),
     ("花下藏针", "越好看的地方，越容易叫人大意。")),
    (12, "程素心", "harem_chengsuxin", EARTH, FEMALE, SUPPORT,
     "雪谷的小程大夫，药很苦，心很软。",
     "雪谷医仙的徒弟，专治嘴硬。诊金随意，一个鸡蛋也收。她开的药苦得出名，所以总在药包里藏一颗糖。"
     "大侠们受了伤都不肯去见她，怕的不是疼，是被她念叨。",
     "素问",
     ("银针问路", "一针下去，哪里不服气便麻哪里。"),
     ("妙手回春", "药箱一开，全队都老老实实坐下来。"),
     ("良药苦口", "苦是苦了点，管用得很。")),
    (13, "燕归南", "npc_yanguinan", FIRE, MALE, ATTACK,
     "退伍的先锋官，枪扎得笔直，路走得弯弯绕绕。",
     "守了十年边关，卸甲那天只带走一杆枪和一包茶叶，留在流沙古道当了向导。他说等哪天不迷路了，就回南方开一间茶馆。"
     "如今茶叶早喝完了，枪还很亮，茶馆的名字倒是已经想了十七个。",
     "燎原",
     ("直来直去", "枪就是要直着扎出去，做人也是。"),
     ("回马一枪", "转身就走，是为了回头那一下。"),
     ("身经百战", "见过的阵仗多了，哪里该用力，心里有数。")),
    (14, "洛冰", "harem_luobing", WATER, FEMALE, DEFENCE,
     "雪谷的守山人，外冷内热，尤其爱吃火锅。",
     "雪谷十年没有走失过一个旅人，因为她每天都要把山路扫一遍。她不大会说客气话，只会把火生旺，把汤煮热，再往你碗里多夹两块肉。"
     "谁要是在雪山上乱刻“到此一游”，便会被请去扫雪。",
     "凝霜",
     ("寒气逼人", "还没碰到，先打了个喷嚏。"),
     ("冰封千里", "雪落下来，对面的人忽然都安静了。"),
     ("不动如山", "风雪里站惯了的人，不容易倒下。")),
    (15, "颜若水", "harem_yanruoshui", WATER, FEMALE, SUPPORT,
     "江边小院的主人，一条水袖能柔能刚。",
     "母亲教会她两样东西：一支水袖舞，和一锅要用小火慢慢炖的汤。江边的水獭每天准时来排队，等她盛第一碗。"
     "她的水袖能替人擦汗，也能替人挡刀。",
     "流云",
     ("水袖轻拂", "轻轻拂过去，人便退了三步。"),
     ("上善若水", "水袖绕过众人，疲惫像尘土一样落了地。"),
     ("以柔克刚", "越是使劲打来，越是打在棉花上。")),
    (22, "江逐流", "npc_jiangzhuliu", WATER, MALE, DEFENCE,
     "落霞渡的船老大，船桨比刀好使。",
     "他撑了半辈子船，从不问客人要去哪里，只问带没带晕船药。船桨一横，水匪们便想起家里还有事。"
     "他会唱三百首渔歌，全是同一个调子。",
     "行舟",
     ("横桨拦江", "一桨横扫，先请你下水凉快凉快。"),
     ("大江东去", "浪头打过来的时候，最好不要站在前面。"),
     ("随波逐流", "顺着力道晃一晃，伤便轻了一半。")),
    (102, "慕容雪", "harem_murongxue", METAL, FEMALE, ATTACK,
     "断剑山庄的叛逆弟子，半截剑也照样使。",
     "断剑山庄的规矩是剑断不换，她的剑断了三次，便带着剩下的半截下了山。"
     "她说半截剑也有半截剑的好处：轻，便宜，还能切瓜。",
     "残雪",
     ("断剑不断", "剑虽只有半截，气势却是整的。"),
     ("飞雪连天", "剑光细碎如雪，落在身上才知道疼。"),
     ("寸短寸险", "靠得越近，越容易打中要害。")),
    (109, "楚天阔", "npc_chutiankuo", EARTH, MALE, ATTACK,
     "断剑山庄的少庄主，赢遍山谷，头一回请客吃面。",
     "从会走路起就在比剑，输给他的人写的木牌插满了山谷，朋友却一个也没有。直到有人对他说“打一场开心的”，"
     "他才知道，比剑也能比得满头大汗、哈哈大笑。天下第一先放一放，这顿面他请。",
     "穿云",
     ("随手一剑", "看也不看便出剑，反正赢惯了。"),
     ("百步穿云", "剑气穿云而去，过一会儿才听见有人喊疼。"),
     ("心中有数", "比过一千三百场，什么破绽都见过。")),
    (110, "司徒燃", "npc_situran", FIRE, MALE, ATTACK,
     "烟花匠人，做的烟花好看，炸得也远。",
     "每逢佳节，云起大陆的夜空有一半归他。平日里他总在试新方子，所以眉毛常常是画上去的。"
     "他的心愿是做一支能写字的烟花，目前只能写出“小心”两个字。",
     "星火",
     ("扔个炮仗", "先听个响，再说别的。"),
     ("火树银花", "烟花在敌阵里开了一整晚，观众都很激动。"),
     ("见火就着", "火气越大，打得越重。")),
    (111, "谢沉舟", "npc_xiechenzhou", METAL, MALE, DEFENCE,
     "沉了七条船的船商，如今改行保护别人。",
     "他做过七次生意，沉过七条船，每次都把伙计们一个不少地背上了岸。后来他想通了：自己不擅长运货，擅长救人。"
     "他手里的盾牌，是第七条船的船舵改的。",
     "破浪",
     ("舵盾一撞", "船舵沉得很，撞一下就知道。"),
     ("破釜沉舟", "反正船已经沉过七回，还有什么好怕的。"),
     ("大难不死", "沉船都熬过来了，这点伤不算什么。")),
    (116, "唐小满", "harem_tangxiaoman", WOOD, FEMALE, SUPPORT,
     "背着铁锅闯江湖的厨娘，锅底比盾牌还硬。",
     "她的志向是尝遍云起大陆每一道菜，再把每一道都做得更好吃。打架时她负责开饭，打完了她还负责开饭。"
     "黑风寨曾想请她去掌勺，她嫌他们不洗手，把一寨子人训得排队去了河边。",
     "烟火",
     ("当头一勺", "汤勺敲下去，声音很清脆。"),
     ("好饭好菜", "一锅热汤端上来，大家又能打了。"),
     ("吃饱不慌", "肚子里有饭，手上就有力气。")),
    (201, "祝红绫", "harem_zhuhongling", FIRE, FEMALE, ATTACK,
     "走街串巷的杂耍艺人，一条红绫舞得密不透风。",
     "她三岁学翻跟头，如今翻过的跟头连起来能绕青石镇一百圈。观众给的赏钱，一半买了新红绫，一半买了跌打酒。"
     "她打架也像演戏，打完一定要谢幕。",
     "红绫",
     ("绫卷长风", "红绫一抖，先卷走你手里的家伙。"),
     ("满堂喝彩", "一连串跟头翻过去，坐得最近的那位遭了殃。"),
     ("台下十年", "功夫都是一下一下练出来的。")),
    (202, "温玉", "npc_wenyu", EARTH, MALE, SUPPORT,
     "脾气最好的玉匠，从没有人见过他生气。",
     "他相信每块石头里都住着一块玉，每个坏人心里都住着一个好人，只是有的要多敲几下。"
     "他随身的玉佩能安神，借给谁戴都行，记得还就好。",
     "温玉",
     ("精雕细琢", "小锤子敲得很有分寸，专敲麻筋。"),
     ("温润如玉", "玉光柔柔地亮起来，伤口便不疼了。"),
     ("好玉养人", "脾气好的人，恢复得也快。")),
    (205, "南宫朔", "npc_nangongshuo", WATER, MALE, DEFENCE,
     "世家公子，离家出走三年，还没走出三十里。",
     "他立志仗剑天涯，却有个毛病：不认路。三年来绕着青石镇走了许多圈，镇上的人都以为他是巡夜的。"
     "自从与你同行，他终于见到了第二座城，感动得写了一首诗。",
     "朔风",
     ("家传剑法", "剑法倒是真的好，就是常常打错方向。"),
     ("朔风怒号", "剑气像北风一样灌过去，前排的人最冷。"),
     ("世家底子", "从小吃得好，身体自然壮。")),
]

# Stars go by the hundreds of the id.
STARS = {0: 5, 1: 4, 2: 3}
STRENGTH = {5: 100, 4: 90, 3: 80}  # per cent

BASE = {
    DEFENCE: {1: 2010, 2: 242, 3: 238, 5: 60, 6: 260, 7: 70, 8: 150},
    ATTACK: {1: 1584, 2: 322, 3: 176, 5: 90, 6: 180, 7: 80, 8: 160},
    SUPPORT: {1: 1740, 2: 268, 3: 198, 5: 70, 6: 210, 7: 100, 8: 150},
}


def stars(partner):
    return STARS[partner // 100]


def join(values):
    return "#".join(f"{key}:{value}" for key, value in values.items())


def partner_row(key, name, figure, element, sex, kind, line, introduction, talent, *skills):
    values = {prop: value * STRENGTH[stars(key)] // 100 for prop, value in BASE[kind].items()}
    common, power, passive = (f"{skill}：{words}" for skill, words in skills)
    return {
        "id": key,
        "name": name,
        "level": 1,
        "stars": stars(key),
        "realm": 0,
        "quality": 1,
        "category": element,
        "powerType": 2,
        "attributes": join(values | {10: 0, 11: 0, 4: 0}),
        "commonSkills": 10 * key + 1,
        "powerSkills": 10 * key + 2,
        "passiveSkills": 10 * key + 3,
        "sexType": sex,
        "anim": figure,
        "icon": f"partner_{key}.png",
        "half": f"partner_{key}_half.png",
        "type": kind,
        "nameIcon": f"partner_{key}_name.png",
        "popIcon": f"partner_{key}_card.png",
        "popAnim": f"partner_{key}_card.png",
        "commonSkillDetail": common,
        "powerSkillDetail": power,
        "passiveSkillDetail": passive,
    }


# Shards needed and their sale price, by stars.
SHARDS = {5: (80, 2000), 4: (50, 1000), 3: (30, 500)}

# Partners whose shards drop in the dungeon: chapter and point.
FOUND_IN_DUNGEON = {
    205: "1-3", 201: "1-7", 116: "4-27", 102: "4-31", 109: "5-35", 110: "5-39", 111: "6-43", 202: "6-47",
    6: "7-51", 8: "7-55", 10: "8-59", 13: "8-63",
}
DRAW, SHOP, ARENA, FAMILIES, RAID = 2, 3, 4, 5, 9
OTHER_WAYS = {5: [DRAW, FAMILIES, RAID], 4: [DRAW, SHOP, ARENA], 3: [DRAW, SHOP]}
NOT_WITH_FAMILIES = (6, 8, 10)


def shard_row(key, name, figure, element, sex, kind, line, introduction, *_):
    grade = stars(key)
    count, price = SHARDS[grade]
    ways = [f"1:{FOUND_IN_DUNGEON[key]}"] if key in FOUND_IN_DUNGEON else []
    ways += [str(way) for way in OTHER_WAYS[grade] if way != FAMILIES or key not in NOT_WITH_FAMILIES]
    return {
        "id": 5000 + key,
        "name": f"{name}(星墨石)",
        "piles": 999,
        "quality": grade,
        "priceString": f"1:2:{price}",
        "peopleId": key,
        "needCount": count,
        "icon": f"partner_{key}.png",
        "tag": 1,
        "source": "#".join(ways),
        "bag_type": 2,
        "details": introduction,
        "des": line,
    }


REALMS = [10 * tier + step for tier in range(1, 5) for step in range(1, 7)]

# What a realm adds at the first step; every further step adds a quarter of it more.
GROWTH = {
    DEFENCE: {1: 120, 2: 8, 3: 16, 6: 20},
    ATTACK: {1: 80, 2: 18, 3: 8, 5: 16},
    SUPPORT: {1: 100, 2: 12, 3: 11, 8: 18},
}

# The talents of every second realm: the effect and its words.
RAGE = ("4:50", "初始怒气+50")
COMBO = ("10:1#11:1", "连击次数+1")
TALENTS = {
    DEFENCE: [RAGE, ("26:5", "免伤+5%"), ("23:6", "抗暴+6%"), COMBO, ("17:5", "闪避+5%"), ("26:6", "免伤+6%"),
              ("18:8", "命中+8%"), ("23:8", "抗暴+8%"), ("203:1500", "破甲几率+15%"), COMBO, ("17:8", "闪避+8%"), ("26:10", "免伤+10%")],
    ATTACK: [RAGE, COMBO, ("203:1500", "破甲几率+15%"), ("306:100", "连击爆弹数量翻倍"), COMBO, ("16:5", "暴击+5%"),
             ("25:5", "伤害加成+5%"), ("18:8", "命中+8%"), ("25:6", "伤害加成+6%"), ("16:8", "暴击+8%"), COMBO, ("25:10", "伤害加成+10%")],
    SUPPORT: [RAGE, ("13:6", "治疗加成+6%"), ("15:5", "治疗暴击率+5%"), COMBO, ("17:5", "闪避+5%"), ("13:8", "治疗加成+8%"),
              ("18:8", "命中+8%"), ("26:5", "免伤+5%"), ("15:8", "治疗暴击率+8%"), COMBO, ("23:8", "抗暴+8%"), ("13:12", "治疗加成+12%")],
}


# Whose great blow leaves nothing behind that could burst, and who helps without healing.
NO_BOMBS, NO_HEALERS = (2, 13, 109), (9, 10)


def talent_of(key, kind, place):
    effect, words = TALENTS[kind][place]
    if key in NO_BOMBS and effect.startswith("306:"):
        return "25:8", "伤害加成+8%"
    if key in NO_HEALERS:
        for healing, harm, name, instead in (("13:", "25:", "治疗加成", "伤害加成"), ("15:", "16:", "治疗暴击率", "暴击")):
            if effect.startswith(healing):
                return effect.replace(healing, harm), words.replace(name, instead)
    return effect, words


def realm_rows():
    for place, (key, _, _, _, _, kind, _, _, talent, *_) in enumerate(PARTNERS):
        for step, realm in enumerate(REALMS):
            effect, words = talent_of(key, kind, step // 2) if step % 2 else (None, None)
            values = {prop: value * STRENGTH[stars(key)] * (4 + step) // 400 for prop, value in GROWTH[kind].items()}
            yield {
                "id": len(REALMS) * place + step + 1,
                "baseId": key,
                "reamIndex": realm,
                "additions": join(values),
                "extraString": effect,
                "unlockDetails": f"[{talent}{step // 2 + 1}] {words}" if words else None,
            }


# Two friends, the name of what binds them, and what the first and the second gain by it.
LIFE, POWER, GUARD = "1:6:1", "2:7:1", "3:4:1"
BONDS = [
    (12, 8, "医者与病号", POWER, POWER),
    (12, 4, "半块桂花糕", GUARD, POWER),
    (12, 3, "药苦茶甜", LIFE, LIFE),
    (12, 202, "苦药与温玉", GUARD, LIFE),
    (8, 2, "你追我赶", POWER, POWER),
    (8, 10, "梁上君子", POWER, GUARD),
    (8, 5, "话本里的侠盗", POWER, LIFE),
    (4, 9, "同看一轮月", POWER, GUARD),
    (4, 7, "夜雨弹琴", POWER, LIFE),
    (4, 14, "霜与月", GUARD, GUARD),
    (1, 6, "好剑与好铁", POWER, GUARD),
    (1, 2, "最快的驴", POWER, LIFE),
    (1, 3, "赊账的茶客", LIFE, LIFE),
    (1, 116, "一碗白米饭", LIFE, LIFE),
    (2, 22, "水陆两路", POWER, GUARD),
    (2, 13, "千里走镖", POWER, POWER),
    (3, 7, "茶与琴", LIFE, LIFE),
    (3, 11, "端茶的木鸭子", GUARD, POWER),
    (5, 10, "话本与错别字", POWER, LIFE),
    (5, 201, "同台献艺", POWER, POWER),
    (6, 111, "两堵墙", GUARD, GUARD),
    (6, 116, "好锅出好铁", GUARD, LIFE),
    (7, 15, "琴与舞", LIFE, LIFE),
    (9, 10, "算不清的灯油钱", GUARD, LIFE),
    (9, 110, "星星与烟花", POWER, POWER),
    (11, 15, "花落水流", POWER, LIFE),
    (11, 110, "花火", POWER, POWER),
    (13, 109, "不打不相识", POWER, POWER),
    (13, 14, "雪夜火锅", POWER, GUARD),
    (15, 22, "水往低处走", LIFE, GUARD),
    (14, 102, "踏雪寻剑", GUARD, POWER),
    (22, 111, "沉船与船夫", GUARD, GUARD),
    (102, 205, "离家出走", POWER, GUARD),
    (109, 205, "木牌与路牌", POWER, GUARD),
    (201, 202, "跌打酒", LIFE, LIFE),
]


def bond_rows():
    sides = [side for first, second, name, gain, other in BONDS
             for side in ((first, second, name, gain), (second, first, name, other))]
    for number, (owner, friend, name, gain) in enumerate(sides, start=1):
        yield {
            "id": number,
            "owerKey": owner,
            "otherKeys": str(friend),
            "jointName": name,
            "details": "{0}一起上阵，{1}",
            "additions": gain,
        }


if __name__ == "__main__":
    write_table(2, [partner_row(*partner) for partner in PARTNERS])
    write_table(9, [shard_row(*partner) for partner in PARTNERS])
    write_table(15, realm_rows())
    write_table(44, bond_rows())
