#!/usr/bin/env python3
"""What the compiler doesn't know: layers, who credits rewards, lines that are easily forgotten, and what g++ 12 gets wrong in coroutines."""
import argparse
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


def check_claims(path, text):
    """What a screen credits is lost with it, or counts twice when the caches are filled meanwhile: clients do it."""
    if not path.startswith("ui/") or path == "ui/screens/rewards/bag_open_screen.cpp":
        return  # bags are the player's once he has seen them
    for number, line in enumerate(text.splitlines(), 1):
        if re.search(r"(?:[Rr]ewarder|[Cc]laimer)(?:->|\.)(?:ClaimRewards?|CorrectWildcards)\(", line):
            yield f"src/{path}:{number}: let the client that gets the answer credit it, see src/metagame/README.md"


def check_registrations(sources):
    """Systems, routes and lists of screens stand in functions and constants that somebody else must name."""
    made, named = {}, set()
    for path, text in sources.items():
        if path.endswith(".cpp") and "/signature_moves/" not in path:  # the compiler knows all moves
            made |= dict.fromkeys(re.findall(
                r"^void (\w+)\((?:(?:match::)?SystemRegistry|Routes)&|^constinit const ScreenFolder (\w+)",
                text, re.M), path)
        named.update(re.findall(r"(?<!void )\b(?:Register|Add)\w+|(?<=&)\w+Screens\b", text))
    for names, path in made.items():
        if not named & set(names):
            yield f"src/{path}: nobody names {''.join(names)}, so what it adds is never there"


def check_quests():
    """A kind of daily quest that the back end never names can't be completed, one that no row names never comes."""
    backend = "".join(
        file.read_text() for file in (ROOT / "src/backend").rglob("*.cpp") if file.name != "daily_quests.cpp")  # draws
    rules = json.loads((ROOT / "content/metagame/daily_quests.json").read_text())
    kinds = {kind["templateId"] for kind in rules["kinds"]}
    yield from (f"daily_quests.json: nothing counts for {kind}, see src/backend/matches/match_deeds.cpp"
                for kind in sorted(kinds) if f'"{kind}"' not in backend)
    for segment in json.loads((ROOT / "content/metagame/quests.json").read_text())["segments"]:
        icons = segment["questIconTypes"]
        yield from (f"quests.json: no icon for {kind}" for kind in sorted(kinds) if kind not in icons)
        yield from (f"daily_quests.json: no row for {kind}, which has an icon" for kind in icons if kind not in kinds)


def check_reminders():
    """A switch that no reminder asks is one whose reminder was forgotten."""
    header = (ROOT / "src/configuration/download_settings.h").read_text()
    record = re.search(r"^struct NotificationConfiguration \{\n(.*?)^\};", header, re.M | re.S)[1]
    reminders = (ROOT / "src/liveops/rudara_notifications.cpp").read_text()
    for switch in fields_of(record):
        if not re.search(rf"\.{switch}\b", reminders):
            yield f"rudara_notifications.cpp: no reminder asks for {switch}"


# Popups that are left out on purpose of some of the lists by which home shows them.
ONLY_AT_START = """
    Offers PiggyBank DoubleLossOffers PendingChests TournamentEvent BullseyeIntro SeasonStart SeasonEnd
    PreviousSeasonRewards MaxedCardTradeAvailable BankruptOnLastMatch TowerOfFortuneUnlockedPopup FeaturedStringPopup
    GameUpdateAvailable PromotionalVideo GrandTourUnlocked GrandTourSeasonEndPopup
    StringTradeAvailable RollingOffer TrophiesPerCharacterPopup StarChampionNewCyclePopup BossModePendingReward
    BlackFridayPopup""".split()
NEVER = ["ReengagementWelcomeBackCharacterPopup", "CoinsPiggyBank"]  # asked for alone; switched off
LEFT_OUT = {
    "ColdStartPriorityTriggers": [*NEVER, "IntrusiveOffers"],
    "RestartPriorityTriggers": [*NEVER, *ONLY_AT_START],
    "TransitionPriorityTriggers": [*NEVER, *ONLY_AT_START, "WheelFreeSpinPopup", "Rating", "DailyQuestCompleted"],
    "HomeFocusPriorityTriggers": [*NEVER, *ONLY_AT_START, "WheelFreeSpinPopup", "Rating", "DailyQuestCompleted"],
}


def check_popups():
    """A popup at home needs a row, and a place in each list of operators' that isn't to do without it."""
    folder = ROOT / "src/ui/screens/mainhub/popups"
    members = re.search(r"ENUM\(MainHubTrigger, int32_t,([^)]*)\)", (folder / "main_hub_popup.h").read_text())[1]
    popups = re.findall(r"\w+", members)
    rows = re.findall(r"^ +\{(\w+), \w*Needed", (folder / "main_hub_popups.cpp").read_text(), re.M)
    yield from (f"main_hub_popups.cpp: no row for {popup}" for popup in popups if popup not in rows)
    settings = json.loads((ROOT / "content/metagame/remote_config.json").read_text())["MainHubPresenterConfiguration"]
    for name, left_out in LEFT_OUT.items():
        for popup in settings[name]:
            if popup not in popups:
                yield f"remote_config.json: {popup} in {name} is no popup"
        for popup in popups:
            if popup not in settings[name] and popup not in left_out:
                yield f"remote_config.json: {name} lacks {popup}; if that is meant, say so in tools/check_sources.py"


def check_sold_goods():
    """Who pays late gets what he was shown, whatever operators have changed since: if the back end keeps the document."""
    folder = ROOT / "content/metagame"
    products = json.loads((folder / "shop.json").read_text())["productSkus"]
    store = (folder / "store.json").read_text()
    keeper = (ROOT / "src/backend/shop/sold_goods.cpp").read_text()
    for file in sorted(folder.glob("*.json")):
        if file.stem in ("shop", "store") or f'"{file.stem}"' in keeper:
            continue
        text = file.read_text()
        for product in products:
            if f'"{product}"' in text and f'"{product}"' not in store:
                yield f"{file.name}: it sells {product}, which KeepSoldGoods doesn't keep, see sold_goods.cpp"


WORKED_OUT = ["TierQualityConfigurations"]  # from other fields


def fields_of(record):
    """The names of the public data members in a struct's body."""
    record = re.sub(r"//.*", "", record.partition("\n private:")[0])
    found = 1
    while found:  # initial values and templates' arguments; a function's body ends it
        record, found = re.subn(r"(\) ?(?:const ?)?)?\{[^{}]*\}|<[^<>]*>", lambda part: ");" if part[1] else "", record)
    for declaration in record.split(";"):
        if "(" not in declaration and not re.match(r"\s*(static|using|friend|enum|struct)\b", declaration):
            yield from re.findall(r"(\w+)\s*(?:=[^,]*)?(?:,|$)", declaration.strip())


def check_settings():
    """What a record's list of fields lacks is never read: operators would set it in vain."""
    folder = ROOT / "src/configuration"
    lists = dict(re.findall(r"^FIELDS\(\s*configuration::(\w+),(.*?)\)$",
                            "".join(file.read_text() for file in sorted(folder.glob("*.cpp"))), re.M | re.S))
    for header in sorted(folder.glob("*.h")):
        for record, body in re.findall(r"^struct (\w+)[^;{]*\{\n(.*?)^\};", header.read_text(), re.M | re.S):
            for field in fields_of(body) if record in lists else ():
                if field not in WORKED_OUT and not re.search(rf"&R::{field}\b", lists[record]):
                    yield f"{header.with_suffix('.cpp').relative_to(ROOT)}: FIELDS of {record} lacks {field}"


def main():
    argparse.ArgumentParser(description=__doc__).parse_args()
    units = read_units()
    errors, sources = [], {}
    for folder in ("src", "tests"):
        for file in sorted((ROOT / folder).rglob("*")):
            if file.suffix not in (".h", ".cpp"):
                continue
            path = str(file.relative_to(ROOT / folder))
            text = file.read_text()
            if folder == "src" and path != "std.h":
                errors += check_layers(path, text, units)
                errors += check_claims(path, text)
                sources[path] = text
            if "co_await" in text:
                errors += check_coroutines(f"{folder}/{path}", text)
    errors += [*check_registrations(sources), *check_quests(), *check_reminders(), *check_popups(), *check_settings(),
               *check_sold_goods()]
    print(*errors, sep="\n", end="\n" if errors else "", file=sys.stderr)
    return 1 if errors else 0


if __name__ == "__main__":
    sys.exit(main())
