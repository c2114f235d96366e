"""Ladders of the arena and the trials: tables 20, 35, 43 and 51."""

from common import write_table

# --- 35: the arena's ranks. A bracket ends at its id; honour and quality stones shrink with the rank.

RANKS = [(1, 8000, 150), (5, 600, 130), (10, 500, 120), (13, 400, 110)]  # one bracket for each rank
BRACKETS = [(15, 400, 110), (20, 380, 100), (30, 360, 90), (50, 340, 80), (100, 320, 70), (200, 300, 60),
            (500, 250, 50), (1000, 200, 40), (2000, 150, 30), (5000, 100, 20), (10000, 50, 10)]
MILESTONES = {1, 5, 10}
FIRST_TEAM = 50010  # the next rank's is 10 more


def brackets():
    rows = []
    for rank in range(1, RANKS[-1][0] + 1):
        rows.append((rank, *next((honour, stones) for last, honour, stones in RANKS if rank <= last)))
    return [{"id": rank, "npcTeamKey": FIRST_TEAM + 10 * place, "fluctuate": 10,
             "rankSomething": f"1:7:{honour}#2:7102:{stones}",
             "sectionSomething": "1:7:40:10000#2:7102:20:10000" if rank in MILESTONES else None}
            for place, (rank, honour, stones) in enumerate(rows + BRACKETS)]


# --- 20: the hidden families, nine hosts each.

FAMILIES = [("桃源陶家", "maiguwangling"), ("惊雷雷家", "jingleizhuang"), ("铸剑纪家", "zhujianchi"),
            ("药谷杜家", "yaogu"), ("听竹白家", "tingzhuyuan"), ("万通商家", "wantonglou"), ("机巧司空家", "jiqiaofang")]


def families():
    rows = []
    for stage, (name, scene) in enumerate(FAMILIES, 1):
        first = 60010 + 90 * (stage - 1)
        extra = "1:1:20" if stage <= 2 else "2:7102:30" if stage <= 4 else "1:2:10000"
        rows.append({"id": stage, "name": name, "monsters": "#".join(str(first + 10 * n) for n in range(9)),
                     "clearSomething": f"{extra}#2:7109:1#1:9:50", "additions": "1:5#2:3#7:7#8:9#5:8#6:10",
                     "buyString": "2:5015:30" if stage <= 3 else "2:5013:30", "buyPrice": "1:1:688",
                     "originalPrice": 9000, "fightScene": f"fight_{scene}.jpg"})
    return rows


# --- 51: the hero trials, three difficulties each.

# trial, difficulty, team, team level, diamonds and coins of the first win, the item won each time, the item that
# comes at 30 % and is tried for three times, coins
DIFFICULTIES = [
    (1, 1, 70010, 0, 200, 30000, 1303, 8303, 2000), (1, 2, 70040, 40, 400, 100000, 1403, 8403, 4000),
    (1, 3, 70070, 42, 700, 150000, 1411, 8411, 6000),
    (2, 1, 70020, 24, 300, 40000, 1301, 8301, 2500), (2, 2, 70050, 40, 500, 150000, 1401, 8401, 4500),
    (2, 3, 70080, 45, 800, 200000, 1409, 8409, 6500),
    (3, 1, 70030, 28, 400, 50000, 1302, 8302, 3000), (3, 2, 70060, 40, 600, 180000, 1402, 8402, 5000),
    (3, 3, 70090, 45, 1000, 220000, 1410, 8410, 7000),
]


def difficulties():
    return [{"id": number, "baseKey": trial, "levelKey": level, "monster": team, "limitlv": gate,
             "firstSomething": f"1:1:{diamonds}#1:2:{purse}",
             "winSomething": "#".join([f"2:{sure}:1:10000", *[f"2:{rare}:1:3000"] * 3, f"1:2:{coins}"]), "boundary": 0}
            for number, (trial, level, team, gate, diamonds, purse, sure, rare, coins) in enumerate(DIFFICULTIES, 1)]


# --- 43: what the daily bosses add to their base reward, by damage.

DAMAGE = [2096, 5366, 6308, 7028, 8540, 15544, 15864, 23250, 23670, 29640, 30060, 32280, 32700, 35070, 35490, 42810,
          43230, 53550, 60690]
COINS = [6000, 7000, 8000, 9000, 10000, 20000, 23000, 28000, 30000, 32000, 34000, 36000, 41000, 43000, 45000, 47000,
         49000, 55000, 57000]


def bands():
    rewards = [("1:2", COINS), ("2:7001", [2 + n for n in range(len(DAMAGE))]),
               ("1:14", [10 + 5 * n for n in range(len(DAMAGE))])]
    bands = [(boss, damage, f"{award}:{amount}:10000") for boss, (award, amounts) in enumerate(rewards, 1)
             for damage, amount in zip(DAMAGE, amounts)]
    return [{"id": number, "bossKey": boss, "capacity": damage, "something": something}
            for number, (boss, damage, something) in enumerate(bands, 1)]


write_table(20, families())
write_table(35, brackets())
write_table(43, bands())
write_table(51, difficulties())
