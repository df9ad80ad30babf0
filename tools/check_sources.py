#!/usr/bin/env python3
"""Checks what the compiler can't: the layers of units, who credits rewards, entries that are easily forgotten, and
coroutines that g++ 12 compiles wrongly."""
import argparse
import json
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent


def read_units():
    """Reads cmake/units.cmake. Returns a map from each unit's folder to all folders that it may include."""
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


def check_developer_tools(path, text):
    """Players get the game without src/devtools. developer_tools.cpp is the only source that can do without it."""
    if path.startswith("devtools/") or path == "app/client/developer_tools.cpp":
        return
    for number, line in enumerate(text.splitlines(), 1):
        if re.match(r'\s*#include "devtools/', line):
            yield f"src/{path}:{number}: players' games lack src/devtools, use it through app/client/developer_tools.h"


def check_coroutines(path, text):
    """In an expression with co_await, g++ 12 destroys temporary lambdas and aggregates twice."""
    text = re.sub(r"//.*", "", text)
    for statement in re.finditer(r"[^;{}]*\bco_await\b[^;]*;", text):
        awaited = statement[0][statement[0].index("co_await"):]
        if re.search(r"\[[^\]]*\]\s*(\(|\{)|[\w>)(,]\s*\{", awaited.split(";")[0]):
            number = text.count("\n", 0, statement.start() + statement[0].index("co_await")) + 1
            yield f"{path}:{number}: name the lambda or braces before the expression with co_await"


def check_claims(path, text):
    """Screens may not credit rewards: those would be lost if the screen closed before the answer, and count twice if
    the caches were reloaded meanwhile. The metagame's clients credit them."""
    if not path.startswith("ui/") or path == "ui/screens/rewards/bag_open_screen.cpp":
        return  # a bag's contents belong to the player once they have seen them
    for number, line in enumerate(text.splitlines(), 1):
        if re.search(r"(?:[Rr]ewarder|[Cc]laimer)(?:->|\.)(?:ClaimRewards?|CorrectWildcards)\(", line):
            yield f"src/{path}:{number}: let the client that gets the answer credit it, see src/metagame/README.md"


def check_lost_answers(path, text):
    """Requests that give the player something must go out again if the connection breaks before the answer, or the
    player never sees what they got."""
    for request in re.finditer(
            r'\bRequest\w*Async\([^;]*Handler\.(\w*[cC]laim\w*|(?:open|redeem|spin)\w*)"[^;]*;', text):
        if not re.search(r"\bk(?:Claim|RetryOrRestart|Options)\b|\boptions\b", request[0]):
            number = text.count("\n", 0, request.start(1)) + 1
            yield f"src/{path}:{number}: pass net::kClaim or net::kRetryOrRestart, or a lost answer hides a prize"


def check_registrations(sources):
    """Systems, routes and lists of screens are missing at run time if no other code names the function or constant
    that adds them."""
    made, named = {}, set()
    for path, text in sources.items():
        if path.endswith(".cpp") and "/signature_moves/" not in path:  # a macro names them
            made |= dict.fromkeys(re.findall(
                r"^void (\w+)\((?:(?:match::)?SystemRegistry|Routes)&|^constinit const ScreenFolder (\w+)",
                text, re.M), path)
        named.update(re.findall(r"(?<!void )\b(?:Register|Add)\w+|(?<=&)\w+Screens\b", text))
    for names, path in made.items():
        if not named & set(names):
            yield f"src/{path}: nobody names {''.join(names)}, so what it adds is never there"


def check_quests():
    """A kind of daily quest can't be completed if the back end never counts for it, and never comes up without a row
    in daily_quests.json."""
    # daily_quests.cpp only picks the quests; others count the progress.
    backend = "".join(
        file.read_text() for file in (ROOT / "src/backend").rglob("*.cpp") if file.name != "daily_quests.cpp")
    rules = json.loads((ROOT / "content/metagame/daily_quests.json").read_text())
    kinds = {kind["templateId"] for kind in rules["kinds"]}
    yield from (f"daily_quests.json: nothing counts for {kind}, see src/backend/matches/match_deeds.cpp"
                for kind in sorted(kinds) if f'"{kind}"' not in backend)
    for segment in json.loads((ROOT / "content/metagame/quests.json").read_text())["segments"]:
        icons = segment["questIconTypes"]
        yield from (f"quests.json: no icon for {kind}" for kind in sorted(kinds) if kind not in icons)
        yield from (f"daily_quests.json: no row for {kind}, which has an icon" for kind in icons if kind not in kinds)


def check_reminders():
    """Each switch in NotificationConfiguration must be read by the reminder that it turns on or off."""
    header = (ROOT / "src/configuration/download_settings.h").read_text()
    record = re.search(r"^struct NotificationConfiguration \{\n(.*?)^\};", header, re.M | re.S)[1]
    reminders = (ROOT / "src/liveops/rudara_notifications.cpp").read_text()
    for switch in fields_of(record):
        if not re.search(rf"\.{switch}\b", reminders):
            yield f"rudara_notifications.cpp: no reminder asks for {switch}"


# Popups that are missing on purpose from some of the lists that tell the home screen which popups to show.
ONLY_AT_START = """
    Offers PiggyBank DoubleLossOffers PendingChests TournamentEvent BullseyeIntro SeasonStart SeasonEnd
    PreviousSeasonRewards MaxedCardTradeAvailable BankruptOnLastMatch TowerOfFortuneUnlockedPopup FeaturedStringPopup
    GameUpdateAvailable PromotionalVideo GrandTourUnlocked GrandTourSeasonEndPopup
    StringTradeAvailable RollingOffer TrophiesPerCharacterPopup StarChampionNewCyclePopup BossModePendingReward
    BlackFridayPopup""".split()
# The first is shown without any list, the second is switched off.
NEVER = ["ReengagementWelcomeBackCharacterPopup", "CoinsPiggyBank"]
LEFT_OUT = {
    "ColdStartPriorityTriggers": [*NEVER, "IntrusiveOffers"],
    "RestartPriorityTriggers": [*NEVER, *ONLY_AT_START],
    "TransitionPriorityTriggers": [*NEVER, *ONLY_AT_START, "WheelFreeSpinPopup", "Rating", "DailyQuestCompleted"],
    "HomeFocusPriorityTriggers": [*NEVER, *ONLY_AT_START, "WheelFreeSpinPopup", "Rating", "DailyQuestCompleted"],
}


def check_popups():
    """Each popup of the home screen needs a row in main_hub_popups.cpp and a place in each list in
    remote_config.json, unless LEFT_OUT names it."""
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
    """A player whose payment arrives late gets what the offer showed, even if operators have changed it since. For
    that the back end must keep every document that sells something."""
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


WORKED_OUT = ["TierQualityConfigurations"]  # computed from other fields, so not read


def fields_of(record):
    """The names of the public data members in a struct's body."""
    record = re.sub(r"//.*", "", record.partition("\n private:")[0])
    found = 1
    while found:  # drop initial values, template arguments and function bodies
        record, found = re.subn(r"(\) ?(?:const ?)?)?\{[^{}]*\}|<[^<>]*>", lambda part: ");" if part[1] else "", record)
    for declaration in record.split(";"):
        if "(" not in declaration and not re.match(r"\s*(static|using|friend|enum|struct)\b", declaration):
            yield from re.findall(r"(\w+)\s*(?:=[^,]*)?(?:,|$)", declaration.strip())


def check_settings():
    """A setting that is missing from its record's FIELDS is never read, so operators would change it in vain."""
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
                errors += check_lost_answers(path, text)
                errors += check_developer_tools(path, text)
                sources[path] = text
            if "co_await" in text:
                errors += check_coroutines(f"{folder}/{path}", text)
    errors += [*check_registrations(sources), *check_quests(), *check_reminders(), *check_popups(), *check_settings(),
               *check_sold_goods()]
    print(*errors, sep="\n", end="\n" if errors else "", file=sys.stderr)
    return 1 if errors else 0


if __name__ == "__main__":
    sys.exit(main())
