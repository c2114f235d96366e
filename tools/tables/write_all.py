#!/usr/bin/env python3
"""Runs all the scripts beside it, again and again until nothing changes: some read what others write."""

import argparse
import os
import re
import shutil
import subprocess
import sys
import tempfile
from pathlib import Path

from common import DATA

HERE = Path(__file__).resolve().parent
SCRIPTS = [path for path in sorted(HERE.glob("*.py")) if "write_table(" in path.read_text(encoding="utf-8")
           and path.name not in ("common.py", "write_all.py")]
WRITER = {int(number): path.name for path in SCRIPTS
          for number in re.findall(r"write_table\((\d+)", path.read_text(encoding="utf-8"))}


def contents(folder):
    return {number: (folder / f"{number}.json").read_bytes() for number in WRITER}


def run_all(folder):
    """Returns which tables have changed."""
    before = contents(folder)
    for script in SCRIPTS:
        subprocess.run([sys.executable, "-B", script], check=True, env=os.environ | {"ZQ_TABLES": str(folder)})
    after = contents(folder)
    return [number for number in WRITER if before[number] != after[number]]


parser = argparse.ArgumentParser(description=__doc__)
choice = parser.add_mutually_exclusive_group()
choice.add_argument("--list", action="store_true", help="names the tables, and which script each comes from")
choice.add_argument("--check", action="store_true",
                    help="says which of them somebody has changed by hand. The next run would undo that")
asked = parser.parse_args()
if asked.list:
    for number, script in sorted(WRITER.items()):
        print(f"{number:4} {script}")
elif asked.check:
    with tempfile.TemporaryDirectory() as copy:
        shutil.copytree(DATA, copy, dirs_exist_ok=True)
        changed = run_all(Path(copy))
    for number in sorted(changed):
        print(f"res/data/{number}.json isn't what tools/tables/{WRITER[number]} writes: change it there, and run it")
    sys.exit(bool(changed))
else:
    while changed := run_all(DATA):
        print("written:", *sorted(changed))
