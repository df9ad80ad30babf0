#!/usr/bin/env python3
"""Rules that the compiler doesn't know: layers, quests that nothing counts for, and what g++ 12 gets wrong in coroutines."""
import json
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent


def read_units():
    """The unit(...) and schemas(...) lines of cmake/units.cmake: folder -> every folder it may include."""
    text = re.sub(r"#.*", "", (ROOT / "cmake/units.cmake").read_text())
    uses = {}
    for arguments in re.findall(r"^(?:unit|schemas)\(([^)]*)\)", text, re.M):
        folder, _, rest = arguments.partition("USES")
        direct = re.split(r"LIBS|TEST_", rest)[0].split()
        folder = folder.split()[0]
        uses[folder] = {folder, *direct}.union(*(uses[unit] for unit in direct))
    return uses


def unit_of(path, units):
    return max((unit for unit in units if path.startswith(unit + "/")), key=len, default=None)


def check_layers(path, text, units):
    unit = unit_of(path, units)
    if unit is None:
        yield f"src/{path}: its folder is no unit, add it to cmake/units.cmake"
        return
    for number, line in enumerate(text.splitlines(), 1):
        include = re.match(r'\s*#include "([^"]+)"', line)
        target = include and unit_of(include[1], units)
        if target and target not in units[unit]:
            yield f"src/{path}:{number}: {unit} may not include {include[1]}: {target} is not below it"


def check_coroutines(path, text):
    """g++ 12 destroys temporary lambdas and aggregates in an expression with co_await twice."""
    text = re.sub(r"//.*", "", text)
    for statement in re.finditer(r"[^;{}]*\bco_await\b[^;]*;", text):
        awaited = statement[0][statement[0].index("co_await"):]
        if re.search(r"\[[^\]]*\]\s*(\(|\{)|[\w>)(,]\s*\{", awaited.split(";")[0]):
            number = text.count("\n", 0, statement.start() + statement[0].index("co_await")) + 1
            yield f"{path}:{number}: name the lambda or braces before the expression with co_await"


def check_quests():
    """A kind of daily quest that the back end never names can't be completed."""
    backend = "".join(file.read_text() for file in (ROOT / "src/backend").rglob("*.cpp"))
    for kind in json.loads((ROOT / "content/metagame/daily_quests.json").read_text())["kinds"]:
        if f'"{kind["templateId"]}"' not in backend:
            yield f"daily_quests.json: nothing counts for {kind['templateId']}, see src/backend/matches/match_deeds.cpp"


def main():
    units = read_units()
    errors = []
    for folder in ("src", "tests"):
        for file in sorted((ROOT / folder).rglob("*")):
            if file.suffix not in (".h", ".cpp"):
                continue
            path = str(file.relative_to(ROOT / folder))
            text = file.read_text()
            if folder == "src" and path != "std.h":
                errors += check_layers(path, text, units)
            if "co_await" in text:
                errors += check_coroutines(f"{folder}/{path}", text)
    errors += check_quests()
    print(*errors, sep="\n", end="\n" if errors else "", file=sys.stderr)
    return 1 if errors else 0


if __name__ == "__main__":
    sys.exit(main())
