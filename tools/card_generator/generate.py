#!/usr/bin/env python3
"""Writes the documents, looks and bundle records of all cards in cards.py."""
import argparse
import json
import pathlib
import re
import sys
import uuid

from cards import (BOOSTERS, CHARACTER_SHARE, CHARACTERS, COINS, COPIES, COURT_TARGETS, DOWNLOADED_OUTFITS,
                   FIRST_SHARE, GEAR, GEAR_KINDS, GEAR_TYPES, IDS, LEGENDS, OTHER_SHARE, OUTFITS, SHARDS,
                   SIGNATURE_MOVES, SKILLS, SLAM_LAYOUTS, STRINGS, VICTORY_CAMERAS, WITHOUT_SHARDS)

PROJECT = pathlib.Path(__file__).resolve().parent.parent.parent
CONTENT = PROJECT / "content"
RARITIES = ["common", "rare", "epic", "unique"]
FIRST_LEVELS = {"common": 1, "rare": 3, "epic": 5, "unique": 1}  # display levels
LAST_LEVEL = 12
WIDTH, SHORT = 120, 90  # maximum lengths: of a line, and of members that share one
EQUIPABLE, UPGRADABLE, CONSUMABLE, IN_BAGS = 1, 2, 4, 8

PLAYERS = json.loads((CONTENT / "gameplay/players.json").read_text())
LOOKS = json.loads((CONTENT / "characters/looks.json").read_text())

# The numbers that make up each attribute of a card, and their names in the presets of players.json.
NUMBERS = {
    "serve": {"servePower": "servePower", "serveAccuracy": "serveAccuracy"},
    "backhand": {"backhandPower": "backhandPower", "backhandAccuracy": "backhandAccuracy"},
    "forehand": {"fronthandPower": "forehandPower", "fronthandAccuracy": "forehandAccuracy"},
    "volley": {"volleyPower": "volleyPower", "volleyAccuracy": "volleyAccuracy"},
    "speed": {"speed": "speed"},
    "stamina": {"stamina": "stamina"},
}

BOOSTER_TYPE = "src/match/simulation/config/i_metagame_boosters_config.h"


def members_of(header):
    """Returns the members of the first enumeration in a header, in order."""
    return re.search(r"int32_t,(.*?)\)", (PROJECT / header).read_text(), re.DOTALL)[1].replace(",", " ").split()


MOVE_TYPES = members_of("src/match/model/signature_move_type.h")  # documents hold the index


def id_of(document, name):
    return IDS.get(name) or str(uuid.uuid5(uuid.NAMESPACE_URL, f"courtfall:{document}:{name}"))


def words(name):
    return re.sub(r"(?<=[a-z])(?=[A-Z])", "_", name).lower()


def physics(shares, levels=LAST_LEVEL):
    """Returns a card's numbers at each level: its shares of a lineup that grows from the preset "minimum" to
    "maximum"."""
    lowest, highest = PLAYERS["presets"]["minimum"], PLAYERS["presets"]["maximum"]
    return [{number: round(share * (lowest[key] + (highest[key] - lowest[key]) * level / (LAST_LEVEL - 1)), 6)
             for attribute, share in shares.items() for number, key in NUMBERS[attribute].items()}
            for level in range(levels)]


def upgrades(rarity):
    copies = COPIES[rarity]
    coins = COINS[len(COINS) - len(copies):]
    return [{"quantity": quantity, "softCost": cost * (2 if rarity == "unique" else 1)}
            for quantity, cost in zip(copies, coins, strict=True)]


def metagame(kind, rarity, tour, category, steps):
    entry = {"type": kind, "rarity": RARITIES.index(rarity), "category": category, "tour": tour}
    if steps and FIRST_LEVELS[rarity] > 1:
        entry["baseLevel"] = FIRST_LEVELS[rarity]
    return {**entry, "upgrades": steps}


def body(left_handed):
    own = PLAYERS["body"]
    same = ["height", "reach", "verticalReachFactor", "responseTimeK", "unableToSwingQuotaK", "minRecoverTimeK",
            "maxRecoverTimeK", "receiveTimeSurplusThresholdK", "maxPenalizedHandicapTimeK",
            "maxScoreHandicapScorePenalty"]
    constants = {key: own[key] for key in same}
    constants |= {"maxShotSpeed": own["maximumShot"], "forwardSpeedMultiplier": own["forwardSpeed"],
                  "backwardSpeedMultiplier": own["backwardSpeed"], "receivingAngleScoreK": own["receivingAngle"],
                  "receivingInputScoreK": own["receivingInput"]}
    constants |= {f"scoreBy{what}CurveType": 0 for what in ("BallSpeed", "BallDistance", "BallHeight", "HandicapTime")}
    constants |= {f"{end}{catch}CatchScoreOverride": own[f"{end}CatchScore"]
                  for end in ("min", "max") for catch in ("Long", "Quick")}
    return constants | ({"leftHanded": True} if left_handed else {})


def own_paint(look):
    """Returns the first colour of the character's clothes that isn't white."""
    worn = [look.get("Shirt", "coral"), look.get("Stripe", "white"), look.get("Shorts", "navy")]
    return next(paint for paint in worn if paint != "white")


def card_colors(look):
    light, dark, _ = LOOKS["paints"][own_paint(look)]
    return [f"#{light}", f"#{dark}"]


def at_level(numbers, level):
    """Returns a signature move's numbers at a level. Those with a first and a last value grow evenly."""
    def value_of(value):
        if isinstance(value, tuple):
            return round(value[0] + (value[1] - value[0]) * level / (len(SHARDS) - 1), 3)
        return value[level] if isinstance(value, list) else value
    return {key: value_of(value) for key, value in numbers.items()}


def first_form(columns):
    """Returns the character whose second form this one is, or "". `columns` are those after the name."""
    return columns[8] if len(columns) > 8 else ""


def signature_moves():
    document, boosters, records = {}, dict(BOOSTERS), {}
    for character, *columns in CHARACTERS:
        move, kind, difficulty, strengths, numbers = SIGNATURE_MOVES[character]
        first = first_form(columns)
        shard = "" if character in WITHOUT_SHARDS else id_of("boosters", f"{first or character}Shard")
        entry = {
            "metagame": {"name": words(move).removesuffix("_move"), "characterItemID": id_of("characters", character),
                         "type": MOVE_TYPES.index(kind), "shardID": shard,
                         "upgrades": [{"requiredShards": shards} for shards in SHARDS]},
            "physics": [at_level(numbers, level) for level in range(len(SHARDS))],
            "metadata": {"activationDifficultLevel": difficulty, "attributeLevels": strengths},
        }
        if move in COURT_TARGETS:
            entry["metadata"]["dynamicCourtTargets"] = [{"center": {"x": x, "z": z}, "scale": scale}
                                                        for x, z, scale in COURT_TARGETS[move]]
        if first:
            entry["metagame"]["linkedTo"] = id_of("signature_moves", SIGNATURE_MOVES[first][0])
        document[id_of("signature_moves", move)] = entry
        if first or not shard:
            continue
        boosters[shard] = {"name": f"{character} Shard", "type": f"{character} SM Shard"}
        light, dark = card_colors(LOOKS["looks"][character])
        records[f"{character}Shard"] = {
            "type": "BoostersAsset", "_boosterId": shard, "_boosterNameKey": f"booster_{character.lower()}_shard_name",
            "_boosterType": f"SM_SHARD_{character.upper()}", "_boosterSpriteAssetName": f"shard_{character}",
            "_boosterSmallSpriteAssetName": f"shard_{character}", "_startGradientColor": light,
            "_endGradientColor": dark,
        }
    return document, boosters, records


def lacking():
    """Yields what champions lack in files that aren't generated."""
    types, bundles = members_of(BOOSTER_TYPE), json.loads((CONTENT / "bundles.json").read_text())
    for name, *columns in CHARACTERS:
        shard, bundle = f"SM_SHARD_{name.upper()}", f"character{name.lower()}assetbundle"
        if shard not in types and name not in WITHOUT_SHARDS and not first_form(columns):
            yield f"{name} lacks {shard} in BoosterType, {BOOSTER_TYPE}"
        if bundle not in bundles and not (CONTENT / "bundles" / bundle).is_dir():
            yield f"{name} lacks {bundle} in content/bundles.json"


def characters():
    document, records, looks = {}, {}, {}
    firsts = {first_form(columns) for _, *columns in CHARACTERS}
    for order, (name, *columns) in enumerate(CHARACTERS, 1):
        tour, age, is_female, style, skills, percent, less, more = columns[:8]
        item, look = id_of("characters", name), LOOKS["looks"][name]
        shares = dict.fromkeys(NUMBERS, CHARACTER_SHARE)
        if percent:
            shares[less] *= 1 - percent / 100
            shares[more] *= 1 + percent / 100
        first = first_form(columns)
        category = EQUIPABLE | UPGRADABLE | (0 if first else IN_BAGS)
        document[item] = {
            "metagame": metagame(0, "unique", tour, category, upgrades("unique")),
            "non_upgradable_physics": body(look.get("LeftHanded", False)),
            "skills": SKILLS[skills],
            "physics": physics(shares),
        }
        if first:
            document[item]["metagame"]["linkedTo"] = id_of("characters", first)
        text, portrait = f"character_{words(name)}", f"portrait_{name}"
        records[name] = {
            "type": "CharacterItemAsset", "_itemId": item, "_itemNameKey": f"{text}_name",
            "_itemFullNameKey": f"{text}_name", "_itemSpriteAssetName": portrait,
            "_characterCardSpriteAssetName": portrait, "_characterLargeSpriteAssetName": portrait,
            "_endGameSpriteAssetName": portrait, "_modelTemplateAssetName": name,
            "_characterPlayStyleKey": f"playstyle_{style.lower()}",
            "_characterShortDescriptionKey": f"{text}_short_description",
            "_characterLargerDescriptionKey": f"{text}_description",
            "_characterBundleName": f"character{name.lower()}assetbundle", "_isFemale": is_female, "_age": age,
            "_order": order, "_color": card_colors(look), "_playStyle": style, "_packingType": "BuiltIn",
            "_characterSignatureMoveData": {"UnlockSignatureSpriteAssetName": f"signature_{name}"},
        }
        if name in VICTORY_CAMERAS:
            records[name]["_victoryCameraTemplateName"] = VICTORY_CAMERAS[name]
        if first or name in firsts:
            records[name]["_isDualCharacter"] = True
        if name in LEGENDS:
            records[name] |= {
                "_isLegendary": True, "_itemFullNameKey": f"{text}_full_name", "_characterLegendBioKey": f"{text}_bio",
                "_legendsUnlockCharacterData": LEGENDS[name] | {"SignatureMaterial": f"signature_{name}"},
            }
        if name in SLAM_LAYOUTS:
            records[name]["_clubSlamCharacterData"] = SLAM_LAYOUTS[name]
        looks[item] = name
    return document, records, looks


def outfits():
    document, records = {}, {}
    for order, (character, *_) in enumerate(CHARACTERS):
        owner, look = id_of("characters", character), LOOKS["looks"][character]
        own = own_paint(look)
        for kind, (tier, tone, background, clothes) in OUTFITS.items():
            name, text = f"{character}{kind}", f"skin_{kind.lower()}_name"
            skin, text = DOWNLOADED_OUTFITS.get((character, kind), (id_of("skins", name), text))
            document[skin] = {"name": text, "tier": tier, "equippableItem": owner}
            if (character, kind) in DOWNLOADED_OUTFITS:
                continue
            accent = "sky" if kind == "Night" and own in ("black", "navy") else own
            worn = clothes[order % len(clothes)]
            records[name] = {
                "type": "SkinAsset", "_skinId": skin, "_equippableItem": owner, "_skinNameKey": text,
                "_skinAssetBundleName": "viewsassetbundle.unity3d", "_skinTemplateAssetName": f"{name}Look",
                "_skinSpriteAssetName": f"{tone}_outfit", "_skinSpriteKeyVisualAssetName": f"portrait_{character}",
                "_skinBackgroundColor": background, "_overridesShoes": True, "_overridesWristband": True,
            }
            records[f"{name}Look"] = {"type": "LookPart"} | {
                part: accent if paint == "own" else paint for part, paint in worn.items()}
    return document, records


def gear(document_name):
    kind, asset, word, (first, *others) = GEAR_TYPES[document_name]
    shares = {first: FIRST_SHARE, **dict.fromkeys(others, OTHER_SHARE)}
    document, records, looks = {}, {}, {}
    for index, (name, tone, look) in enumerate(GEAR[document_name]):
        item = id_of(document_name, name)
        if index == 0:
            document[item] = {"metagame": metagame(kind, "common", "Tour1", EQUIPABLE, []), "physics": physics(shares, 1)}
        else:
            rarity, tour = GEAR_KINDS[index - 1]
            own = dict(shares)
            percent, less, more = 2 + index % 4, [first, *others][index % 3], [first, *others][(index + 1) % 3]
            own[less] *= 1 - percent / 100
            own[more] *= 1 + percent / 100
            document[item] = {
                "metagame": metagame(kind, rarity, tour, EQUIPABLE | UPGRADABLE | IN_BAGS, upgrades(rarity)),
                "physics": physics(own),
            }
        records[name] = {"type": asset, "_itemId": item,
                         "_itemNameKey": f"{word}_{words(name).removesuffix('_' + word)}_name",
                         "_itemSpriteAssetName": f"{tone}_{word}".strip("_")}
        if look:
            looks[item] = look
    return document, records, looks


def strings():
    document, records, looks = {}, {}, {}
    for index, (name, tone, colors, skills, look) in enumerate(STRINGS):
        item, picture = id_of("strings", name), f"{tone}_string"
        category = EQUIPABLE | CONSUMABLE | (IN_BAGS if skills else 0)
        document[item] = {"metagame": metagame(7, "common", "Tour1", category, []), "skills": skills, "physics": [{}]}
        records[name] = {
            "type": "StringsItemAsset", "_itemId": item, "_itemNameKey": f"string_{words(name)}_name",
            "_itemSpriteAssetName": picture, "_assetBundleName": "stringsharedassetbundle",
            "_itemIconSpriteAssetName": picture, "_itemIconSpriteLowResAssetName": picture, "_color0": colors[0],
            "_color1": colors[1], "_order": index * 10, "_packingType": "BuiltIn",
        }
        if look:
            looks[item] = look
    return document, records, looks


def text_of(value, indent=0, taken=0):
    """Formats JSON on one line if it fits. Otherwise members share lines if all are short, or get one each. `taken`
    counts the characters before the value on its first line."""
    line = json.dumps(value, ensure_ascii=False)
    if len(line) + indent + taken < WIDTH or not isinstance(value, (dict, list)):
        return line
    first, last = line[0], line[-1]
    keys = [f"{json.dumps(key)}: " for key in value] if isinstance(value, dict) else [""] * len(value)
    members = list(value.values()) if isinstance(value, dict) else value
    short = [key + json.dumps(member, ensure_ascii=False) for key, member in zip(keys, members)]
    if max(map(len, short)) > SHORT:
        inner = "\n" + " " * (indent + 2)
        parts = [inner + key + text_of(member, indent + 2, len(key)) for key, member in zip(keys, members)]
        return first + ",".join(parts) + "\n" + " " * indent + last
    lines, room = [""], WIDTH - indent - taken - 2
    for part in short:
        if lines[-1] and len(lines[-1]) + len(part) > room - 2:
            lines.append("")
            room = WIDTH - indent - 2
        lines[-1] += (", " if lines[-1] else "") + part
    return first + (",\n" + " " * (indent + 1)).join(lines) + last


def files():
    outputs, gear_records, item_looks = {}, {}, {}
    outputs["metagame/characters"], character_records, character_looks = characters()
    for name in GEAR_TYPES:
        outputs[f"metagame/{name}"], records, looks = gear(name)
        gear_records |= records
        item_looks |= looks
    outputs["metagame/strings"], string_records, looks = strings()
    outputs["metagame/skins"], outputs["bundles/viewsassetbundle/outfits"] = outfits()
    (outputs["metagame/signature_moves"], outputs["metagame/boosters"],
     outputs["bundles/viewsassetbundle/shards"]) = signature_moves()
    outputs["bundles/remoteitemsassetbundle/characters"] = character_records
    outputs["bundles/viewsassetbundle/gear"] = gear_records
    outputs["bundles/viewsassetbundle/strings"] = string_records
    outputs["characters/cards"] = {"characters": character_looks, "items": item_looks | looks}
    return {CONTENT / f"{name}.json": text_of(value) + "\n" for name, value in outputs.items()}


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--check", action="store_true", help="write nothing, and fail where something differs")
    checks = parser.parse_args().check
    if missing := list(lacking()):
        print(*missing, sep="\n", file=sys.stderr)
        return 1
    differs = [path for path, text in files().items() if not path.exists() or path.read_text() != text]
    if checks:
        for path in differs:
            print(f"{path.relative_to(CONTENT.parent)}: run tools/card_generator/generate.py", file=sys.stderr)
        return 1 if differs else 0
    for path in differs:
        path.write_text(files()[path])
    return 0


if __name__ == "__main__":
    sys.exit(main())
