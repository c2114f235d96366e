"""Writes a data table: one JSON object, one row a line, sorted by id."""

import argparse
import json
import os
import sys
from pathlib import Path

DATA = Path(os.environ.get("ZQ_TABLES") or Path(__file__).resolve().parents[2] / "res" / "data")


def write_table(number, rows):
    """Writes res/data/<number>.json. A column whose value is None is left out of its row."""
    # The scripts take no words: whoever asks one for help is told what it does, and keeps his tables.
    argparse.ArgumentParser(description=sys.modules["__main__"].__doc__).parse_args()
    rows = [{column: value for column, value in row.items() if value is not None} for row in rows]
    rows.sort(key=lambda row: row["id"])
    ids = [row["id"] for row in rows]
    assert len(ids) == len(set(ids)), f"table {number}: an id occurs twice"
    lines = [f'"{row["id"]}": {json.dumps(row, ensure_ascii=False)}' for row in rows]
    DATA.mkdir(parents=True, exist_ok=True)
    (DATA / f"{number}.json").write_text("{\n" + ",\n".join(lines) + "\n}\n", encoding="utf-8")
