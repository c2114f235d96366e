"""Table 39: the rewards of the monthly sign-in, and of the first seven days of an account."""

from common import write_table

FIRST_WEEK = ["1:2:5000", "1:1:20", "2:7103:1", "2:7002:3", "1:1:30", "2:5001:5", "1:1:50"]


def later_day(day):
    """From day 8 on five rewards take turns, and every turn gives more."""
    turn, place = divmod(day - 8, 5)
    turn += 1
    return [
        f"1:2:{5000 + 5000 * turn}",
        f"2:7002:{3 + turn}",
        f"1:1:{40 + 10 * turn}",
        f"2:7103:{turn}",
        f"2:5001:{5 + 2 * turn}",
    ][place]


# The VIP level from which a day's reward can be taken twice.
VIP = {1: 1, 3: 1, 5: 2, 7: 2, 9: 3, 10: 3, 12: 4, 14: 5, 15: 5, 17: 6, 19: 7, 20: 8, 22: 9, 24: 10, 25: 11,
       28: 12, 30: 12, 31: 12}

NEW_ACCOUNT = [
    "1:1:100#2:7103:1",
    "3:110:1#1:2:20000",
    "2:7002:10#2:7102:30",
    "1:1:200#2:7107:2",
    "2:7103:5#1:2:50000",
    "2:7003:5#2:7102:60",
    "3:9:1#1:1:300",
]

write_table(39, [
    {
        "id": day,
        "signSomething": (FIRST_WEEK[day - 1] if day <= 7 else later_day(day)) + ":10000",
        "viplv": VIP.get(day),
        "sevenSomething": NEW_ACCOUNT[day - 1] if day <= 7 else None,
    }
    for day in range(1, 32)
])
