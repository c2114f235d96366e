"""Table 40: the team's levels, with the total experience at which each one ends."""

from common import write_table

LEVELS = 100
# The first day ends about here. Then every level takes longer, but the last rooms open in the second week also for
# those who play twice a day; beyond them it takes much longer.
FIRST_DAY, LAST_ROOMS = 18, 33


def experience(level):
    """12 a level at first, and a little more with every further one."""
    if level <= FIRST_DAY:
        return 12 * level + (level - 1) * (level - 2) * 125 // 68
    return experience(level - 1) + 70 + 8 * min(level - FIRST_DAY, LAST_ROOMS - FIRST_DAY) + 26 * max(level - LAST_ROOMS, 0)


write_table(40, [
    {"id": level, "name": f"队伍{level}级", "exp": experience(level), "physical": 2, "agile": 10}
    for level in range(1, LEVELS + 1)
])
