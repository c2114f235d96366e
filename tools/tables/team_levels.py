"""Table 40: the team's levels, with the total experience at which each one ends."""

from common import write_table

LEVELS = 100


def experience(level):
    """12 a level at first, and a little more with every further one."""
    return 12 * level + (level - 1) * (level - 2) * 125 // 68


write_table(40, [
    {"id": level, "name": f"队伍{level}级", "exp": experience(level), "physical": 2, "agile": 10}
    for level in range(1, LEVELS + 1)
])
