"""Table 11: the chests of the hidden families' trial, one after each of a stage's nine teams."""

from common import write_table

# By stage: the coins of the first chest, what each further one adds, and the coins of the last.
STAGES = [(800, 20, 1000), (900, 20, 1200), (1000, 30, 1300), (1100, 30, 1400), (1200, 30, 1500), (1300, 30, 1600),
          (1400, 30, 1700)]
CHESTS = 9


def chests():
    for stage, (first, more, last) in enumerate(STAGES, start=1):
        for place in range(1, CHESTS + 1):
            end = place == CHESTS
            coins = last if end else first + more * (place - 1)
            yield {
                "id": CHESTS * (stage - 1) + place,
                "familyKey": stage,
                "levelKey": place,
                "something": f"1:2:{coins}#2:7001:{5 if end else 2}#1:9:{20 if end else 10}",
            }


write_table(11, chests())
