"""All cards of the game. generate.py turns them into the files that clients, match servers and screens read."""

# Ids that are used outside these cards. The id of any other card is derived from its document and its name.
IDS = {
    "Carla": "53172691-7421-4652-81ea-b91be4bd8fe5",
    "Bruno": "769722e0-5795-4a8e-8ae3-0ef6a259a185",
    "Wanda": "a1127ba0-4f79-4043-a161-1a28bedfd336",
    "StarterRacket": "4ff7510d-42fc-473c-b90d-60f4cf59481c",
    "Teardrop": "37f7510d-42fc-473c-b90d-60f4cf59480b",
    "StarterShoes": "2e15278b-5da0-4a3c-b7a2-9cf44a65af54",
    "HighTops": "1d15278b-5da0-4a3c-b7a2-9cf44a65af43",
    "StarterGrip": "301dfd81-73e7-4a1a-964a-3c664fb196eb",
    "CoralWrap": "291dfd81-73e7-4a1a-964a-3c664fb196da",
    "StarterWristband": "ced469b0-0361-4a11-8bf7-8dda88d436f6",
    "StarterTrainer": "62a070aa-ec70-417b-a97c-9a024ce2d09b",
    "StarterWorkout": "531a64c0-1890-4063-bdbb-2782d5f40271",
    "Nylon": "33cdfa58-11a7-472b-a409-c3ce53375b6b",
    "DeepBreath": "33cdfa58-11a7-472b-a409-c3ce53375b81",
    "NeverLate": "0b8a3c52-6c1e-4f0b-9d55-2f4f1d7a6c01",
    "HeavyHand": "0b8a3c52-6c1e-4f0b-9d55-2f4f1d7a6c02",
    "DeepBreathMove": "0b8a3c52-6c1e-4f0b-9d55-2f4f1d7a6c03",
}

# What upgrades cost, from display level 2 to 12. Rare and epic cards start at a higher level, so they have fewer.
COINS = [50, 100, 250, 500, 1000, 2000, 4000, 7000, 11000, 16000, 24000]  # characters cost twice as much
COPIES = {
    "common": [2, 4, 6, 10, 15, 20, 30, 40, 50, 70, 90],
    "rare": [1, 2, 3, 5, 7, 10, 14, 18, 22],
    "epic": [1, 1, 2, 3, 4, 5, 6],
    "unique": [1, 1, 1, 1, 1, 1, 2, 2, 2, 3, 3],
}

# How much of a lineup's attribute comes from the character, from the piece of gear that has it as its first
# attribute, and from each of the two that have it as another one.
CHARACTER_SHARE, FIRST_SHARE, OTHER_SHARE = 0.58, 0.22, 0.1

SKILLS = {
    "starter": {"counterStroke": [{"strokeMask": 1, "errorRadiusMultiplier": 0.2, "hudCounter": True}],
                "startingStrokes": {"fronthandPowerBuff": 1.15, "servePowerBuff": 1.15,
                                    "numberOfStrokesActive": 3, "chanceActivate": 0.5}},
    "hitter": {"criticalBuff": {"chance": 0.15, "multiplier": 1.25}, "staminaFreeze": {"duration": 2}},
    "lucky": {"lucky": {"probability": 0.3}},
    "opener": {"startingStrokes": {"fronthandPowerBuff": 1.15, "servePowerBuff": 1.15,
                                   "numberOfStrokesActive": 3, "chanceActivate": 0.5}},
    "power": {"criticalBuff": {"chance": 0.15, "multiplier": 1.25}},
    "breath": {"staminaFreeze": {"duration": 2}},
    "forehand": {"counterStroke": [{"strokeMask": 1, "errorRadiusMultiplier": 0.6, "hudCounter": True}]},
    "backhand": {"counterStroke": [{"strokeMask": 2, "errorRadiusMultiplier": 0.6, "hudCounter": True}]},
    "return": {"counterStroke": [{"strokeMask": 8, "errorRadiusMultiplier": 0.6, "hudCounter": True}]},
    "net": {"counterStroke": [{"strokeMask": 65536, "errorRadiusMultiplier": 0.6, "hudCounter": True}]},
}

ALL_AROUND, BASELINER, VOLLEYER, PUNCHER = (
    "ALL_AROUND", "AGRESSIVE_BASELINER", "SERVE_AND_VOLLEY", "COUNTER_PUNCHER")

# Name, tour, age, whether a woman, play style, key in SKILLS, and a percentage by which one attribute is lower and
# another one higher. If the character is another one's second form, a last column names that one. Looks are in
# content/characters/looks.json, under the same name.
CHARACTERS = [
    ("Carla", "Tour1", 23, True, ALL_AROUND, "starter", 0, "", ""),
    ("Bruno", "Tour1", 29, False, BASELINER, "hitter", 4, "volley", "forehand"),
    ("Denis", "Tour1", 21, False, PUNCHER, "breath", 3, "serve", "speed"),
    ("Fiona", "Tour2", 26, True, VOLLEYER, "net", 4, "backhand", "volley"),
    ("Rafael", "Tour2", 31, False, BASELINER, "forehand", 3, "speed", "forehand"),
    ("Greta", "Tour2", 24, True, PUNCHER, "return", 3, "volley", "backhand"),
    ("Hamid", "Tour3", 27, False, VOLLEYER, "opener", 5, "stamina", "serve"),
    ("Igor", "Tour3", 33, False, BASELINER, "power", 5, "speed", "serve"),
    ("Nils", "Tour3", 22, False, ALL_AROUND, "backhand", 2, "serve", "stamina"),
    ("Selma", "Tour3", 25, True, PUNCHER, "breath", 4, "forehand", "stamina"),
    ("Minho", "Tour4", 20, False, PUNCHER, "return", 5, "serve", "speed"),
    ("Yuna", "Tour4", 19, True, VOLLEYER, "lucky", 4, "stamina", "volley"),
    ("Olga", "Tour4", 30, True, BASELINER, "power", 4, "volley", "backhand"),
    ("Petra", "Tour4", 28, True, VOLLEYER, "opener", 4, "backhand", "serve"),
    ("Simon", "Tour4", 35, False, ALL_AROUND, "return", 2, "speed", "volley"),
    ("Tobias", "Tour4", 24, False, BASELINER, "forehand", 4, "stamina", "forehand"),
    ("Wanda", "Tour4", 38, True, VOLLEYER, "lucky", 3, "forehand", "volley"),
    ("Maya", "Tour4", 24, True, ALL_AROUND, "breath", 3, "serve", "speed"),
    ("Tarek", "Tour4", 27, False, BASELINER, "power", 5, "backhand", "forehand"),
    ("Ines", "Tour4", 22, True, VOLLEYER, "net", 4, "stamina", "serve"),
    ("Odile", "Tour4", 29, True, ALL_AROUND, "lucky", 2, "forehand", "backhand"),
    ("Ravi", "Tour4", 23, False, PUNCHER, "backhand", 4, "serve", "stamina"),
    ("Sena", "Tour4", 21, True, BASELINER, "opener", 3, "volley", "forehand"),
    ("Kaya", "Tour4", 26, True, PUNCHER, "forehand", 4, "volley", "speed"),
    ("Lior", "Tour4", 25, False, VOLLEYER, "power", 3, "backhand", "volley"),
    ("Zora", "Tour4", 32, True, BASELINER, "hitter", 5, "speed", "backhand"),
    ("YoungZora", "Tour4", 19, True, VOLLEYER, "net", 5, "backhand", "volley", "Zora"),
    ("Wren", "Tour4", 18, True, ALL_AROUND, "return", 3, "stamina", "speed"),
]

# Champions who are presented as legends when they are unlocked: their surname, the colours of their first name, and
# the sound effect. content/texts needs their biography (character_…_bio) and full name.
LEGENDS = {"Odile": {"Surname": "Marchand", "CharacterFirstNameMaterial": ["#FFFFFF", "#FFE27A", "#F08A24"],
                     "EventSfx": "Odile"}}

# Champions with a camera of their own for their victories.
VICTORY_CAMERAS = {"Carla": "CarlaVictory"}

# Champions whose picture in the club slam isn't placed or coloured as usual.
SLAM_LAYOUTS = {
    "Bruno": {"characterDetailsAdjustment": {"xPosition": 40, "flipped": True},
              "characterButtonDetailsAdjustment": {"flipped": True},
              "characterBar": {"flipImageHorizontal": True, "xPosition": 10,
                               "normalPowerGradient": ["#E0703A", "#8E2F1C"]}},
    "Fiona": {"characterDetailsAdjustment": {"xPosition": -36, "yPosition": 12},
              "characterBar": {"xPosition": -12, "normalPowerGradient": ["#2FA36B", "#12523A"]}},
}

# Each character's signature move: its name, from which the keys of its texts are made; its match::SignatureMoveType;
# how hard it is to activate, and how strong each of its attributes is compared with other moves (1 to 3); its
# numbers. A pair in round brackets is the value at the first and the last level, a list has one value per level. The
# moves are balanced: bots that play each other win about as often with any of them.
SIGNATURE_MOVES = {
    "Carla": ("NeverLate", "CantKeepUp", 2, [2, 2],
              {"fronthandPower": (1.08, 1.22), "backhandPower": (1.08, 1.22), "maxStack": 5}),
    "Bruno": ("HeavyHand", "StrongArm", 1, [1, 1],
              {"fronthandPower": [1.01, 1.02, 1.02, 1.03, 1.03], "backhandPower": [1.01, 1.01, 1.02, 1.02, 1.03]}),
    "Denis": ("Comeback", "BackOnMyFeet", 2, [3], {"speed": (1.15, 1.35), "maxPointsDifference": 3}),
    "Fiona": ("ShortAndSweet", "CantTouchThis", 2, [2, 3],
              {"speed": (1.04, 1.12), "volleyPower": (1.12, 1.28), "maxStack": 4}),
    "Rafael": ("FourthGear", "TheGladiator", 2, [2, 2],
               {"fronthandPower": (1.12, 1.24), "fronthandAccuracy": (1.1, 1.2), "numberOfStrokesToActivate": 3}),
    "Greta": ("Marathon", "Resilient", 3, [2, 2, 3],
              {"speed": (1.06, 1.16), "backhandAccuracy": (1.1, 1.2), "backhandPower": (1.12, 1.28),
               "numberOfStrokesToActivate": 4}),
    "Hamid": ("Showtime", "PutOnAShow", 3, [2, 3],
              {"speed": (1.1, 1.2), "volleyPower": (1.15, 1.3), "numberOfRallies": 3}),
    "Igor": ("NoMercy", "Relentless", 2, [3, 3],
             {"speed": (1.2, 1.5), "fronthandPower": (1.4, 2.0), "opponentStaminaPercentageToStartReduction": 1.0}),
    "Nils": ("JackOfAllTrades", "Adaptable", 1, [], {"strokesPercentBuff": (0.95, 1.05)}),
    "Selma": ("TheWall", "TheBastion", 1, [2, 1], {"moveSpeedBuff": (1.02, 1.06), "maxStack": 20}),
    "Minho": ("FarOut", "EdgeStriker", 2, [2, 2],
              {"fronthandPower": (1.14, 1.34), "backhandPower": (1.14, 1.34), "maxStack": 3}),
    "Yuna": ("Surprise", "UnderarmServe", 3, [2, 3],
             {"serveAccuracy": (1.1, 1.2), "criticalGuaranteedMultiplier": (1.3, 1.7), "chanceActivate": (0.5, 0.75)}),
    "Olga": ("Thunder", "OneHitOnePoint", 2, [2, 3, 3],
             {"serveAccuracy": (1.1, 1.2), "volleyPower": (1.2, 1.4), "servePower": (1.2, 1.6),
              "maxPointsDifference": 2}),
    "Petra": ("ShortWork", "NetRusher", 2, [2, 2, 3],
              {"speed": (1.04, 1.14), "volleyAccuracy": (1.1, 1.2), "volleyPower": (1.14, 1.28),
               "numberOfStrokesToDeactivate": 3}),
    "Simon": ("ChalkDust", "Sniper", 3, [2, 2],
              {"fronthandPower": (1.08, 1.2), "backhandPower": (1.08, 1.2), "maxStack": 6, "outerLineStackValue": 2,
               "innerLineStackValue": 1, "stackLossPercentPerRally": 0.34}),
    "Tobias": ("NowOrNever", "TheClutchPerformer", 1, [2, 2],
               {"moveSpeedBuff": (1.06, 1.14), "fronthandPower": (1.12, 1.24), "numberOfStrokesActive": 2,
                "maxBallScoreToActivate": 40}),
    "Wanda": ("DeepBreathMove", "Focused", 1, [1, 2],
              {"maxStrokesPowerBuff": [1.01, 1.01, 1.01, 1.02, 1.02],
               "maxStrokesAccuracyBuff": [1.04, 1.06, 1.08, 1.08, 1.1], "maxStack": 100}),
    "Maya": ("SecondWind", "GoldenBoy", 1, [1, 2, 2],
             {"speed": (1.02, 1.05), "fronthandPower": (1.03, 1.08), "backhandPower": (1.03, 1.08),
              "maxBuffStaminaThreshold": 0.4}),
    "Tarek": ("FullTurn", "Smash360", 3, [3],
              {"criticalGuaranteedMultiplier": (1.15, 1.3), "chanceActivate": (0.2, 0.3),
               "minBallScoreToActivate": 55}),
    "Ines": ("QuickStart", "Hotshot", 1, [1, 2],
             {"strokesAccuracyBuff": [1.04, 1.06, 1.08, 1.08, 1.1], "strokesPowerBuff": [1.01, 1.01, 1.01, 1.02, 1.02],
              "numberOfStrokesActive": 3}),
    "Odile": ("FineLine", "TheMagician", 3, [2, 2],
              {"moveSpeedBuff": (1.02, 1.06), "fronthandPower": (1.08, 1.16), "numberOfStrokesActive": 2,
               "maxLineDistanceToActivate": 0.9}),
    "Ravi": ("Encore", "TheRockstar", 2, [2, 3],
             {"backhandAccuracy": (1.1, 1.2), "backhandPower": (1.2, 1.4), "maxStack": 2}),
    "Sena": ("FullyLoaded", "ThePioneer", 2, [2, 2],
             {"fronthandAccuracy": (1.06, 1.16), "fronthandPower": (1.07, 1.17), "numberOfStrokesActive": 2,
              "maxNumberOfStrokesActive": 4, "minSwipeStrength": 0.85}),
    "Kaya": ("MarkedSpot", "TheTiger", 3, [3], {"criticalGuaranteedMultiplier": (1.2, 1.4)}),
    "Lior": ("SteadyHand", "SteadyHand", 2, [3, 3],
             {"fronthandAccuracy": (1.2, 1.6), "backhandAccuracy": (1.2, 1.6), "numberOfStrokesActive": 6}),
    "Zora": ("LeftAndRight", "Unstoppable", 2, [3, 3],
             {"fronthandPower": (1.14, 1.36), "backhandPower": (1.14, 1.36), "maxStack": 4}),
    "YoungZora": ("NothingToLose", "OneHitOnePoint", 2, [2, 3, 2],
                  {"serveAccuracy": (1.1, 1.2), "volleyPower": (1.25, 1.5), "servePower": (1.15, 1.5),
                   "maxPointsDifference": 2}),
    "Wren": ("HeadStart", "FlyingThroughTheField", 1, [1, 1],
             {"fronthandPower": [1.01, 1.02, 1.02, 1.03, 1.03], "backhandPower": [1.01, 1.01, 1.02, 1.02, 1.03]}),
}
# Spots where the ball must land or the server must stand: position across the court and along it, and radius, in
# metres.
COURT_TARGETS = {
    "MarkedSpot": [(-2.6, 9.4, 1.4), (2.6, 9.4, 1.4), (-2.6, 4.6, 1.4), (2.6, 4.6, 1.4), (0, 8.2, 1.4)],
    "Surprise": [(0.7, -12.2, 0.5), (2.2, -12.2, 0.5), (3.5, -12.2, 0.5)],
}
SHARDS = [20, 40, 80, 150, 300]  # needed for each level of a signature move
# Characters without shards of their own: their moves take only wild shards.
WITHOUT_SHARDS = {"Wanda"}

BOOSTERS = {
    "80bfff08-a660-4aca-9287-5eb0b7ad3f96": {"name": "Energy Drink", "type": "Energy Drink", "minTour": "Tour2",
                                             "effects": {"staminaIncrement": {"value": 40},
                                                         "cooldownTimeSec": {"value": 15},
                                                         "freezeStaminaTimeSec": {"value": 4}}},
    "d2adf654-3030-4144-bd2b-ae0418845471": {"name": "Double Slam Points", "type": "Double SP", "minTour": "Tour3"},
    "4d27f572-bc23-45e5-8b2c-35f74990dc34": {"name": "Common Wildcard", "type": "Wildcard Common"},
    "204416e8-e98f-473b-b33d-e7b245d84a3c": {"name": "Rare Wildcard", "type": "Wildcard Rare"},
    "0dc0ff8c-a7ab-4ba9-b95c-1f8bc094010f": {"name": "Epic Wildcard", "type": "Wildcard Epic"},
    "52491ffe-64a2-4d1e-b748-9dc9b4db9343": {"name": "Character Wildcard", "type": "Wildcard Champion"},
    "0742d144-b43f-422c-a067-fc392bcc443b": {"name": "String Wildcard", "type": "Wildcard String"},
    "bd6b35f0-e318-4458-8ced-f1c1d8ab116f": {"name": "Wild Shard", "type": "Wild SM Shard"},
}

# By document: the item type, which is also the slot in a deck; the type of the asset records; the word in the names
# of pictures and texts; and the attributes, the strongest first.
GEAR_TYPES = {
    "racquets": (1, "RacquetItemAsset", "racket", ("forehand", "backhand", "volley")),
    "shoes": (2, "ShoesItemAsset", "shoes", ("speed", "stamina", "volley")),
    "grips": (3, "GripItemAsset", "grip", ("backhand", "forehand", "serve")),
    "coaches": (4, "WristbandItemAsset", "wristband", ("volley", "serve", "speed")),
    "trainers": (5, "MetagameItemAsset", "trainer", ("stamina", "speed", "backhand")),
    "exercises": (6, "MetagameItemAsset", "workout", ("serve", "stamina", "forehand")),
}

# Rarity and tour of the cards in each gear document, after the starter card, which has no upgrades.
GEAR_KINDS = [("common", "Tour1"), ("common", "Tour2"), ("common", "Tour3"), ("rare", "Tour1"), ("rare", "Tour3"),
              ("epic", "Tour1"), ("epic", "Tour4")]

# Name, colour of the picture, and how the card changes its wearer's look, in a matching colour. Trainers and workouts
# can't be seen on the character.
TONES = ["", "silver", "green", "blue", "orange", "red", "violet", "gold"]
GEAR = {
    "racquets": [
        ("StarterRacket", "", {}),
        ("Teardrop", "silver", {"Frame": "steel", "Racket": "Drop", "FrameShimmers": True}),
        ("Breeze", "green", {"Frame": "green"}),
        ("Skyline", "blue", {"Frame": "sky", "Racket": "Drop"}),
        ("Sidewinder", "orange", {"Frame": "orange", "Racket": "Drop"}),
        ("Tempest", "red", {"Frame": "red"}),
        ("Comet", "violet", {"Frame": "violet", "Racket": "Drop", "FrameShimmers": True}),
        ("Crown", "gold", {"Frame": "gold", "Racket": "Drop", "FrameShimmers": True}),
    ],
    "shoes": [
        ("StarterShoes", "", {}),
        ("HighTops", "green", {"Shoe": "green", "Sole": "gold", "Shoes": "High"}),
        ("ClayRunners", "bronze", {"Shoe": "copper", "Sole": "white"}),
        ("Lawnwalkers", "silver", {"Shoe": "white", "Sole": "green"}),
        ("Quicksteps", "blue", {"Shoe": "sky", "Sole": "navy"}),
        ("Tailwind", "red", {"Shoe": "coral", "Sole": "white", "Shoes": "High"}),
        ("Moonboots", "violet", {"Shoe": "violet", "Sole": "sky", "Shoes": "High"}),
        ("Winners", "gold", {"Shoe": "gold", "Sole": "black", "Shoes": "High"}),
    ],
    "grips": [
        ("StarterGrip", "", {}),
        ("CoralWrap", "red", {"Grip": "coral", "Wrap": "Wrapped"}),
        ("DryHand", "silver", {"Grip": "white"}),
        ("SoftTouch", "blue", {"Grip": "sky"}),
        ("TigerWrap", "orange", {"Grip": "orange", "Wrap": "Wrapped"}),
        ("SecondSkin", "bronze", {"Grip": "copper"}),
        ("Ivy", "green", {"Grip": "green", "Wrap": "Wrapped"}),
        ("DragonHide", "violet", {"Grip": "violet", "Wrap": "Wrapped"}),
    ],
    "coaches": [
        ("StarterWristband", "", {}),
        ("SunnyDay", "gold", {"Wrist": "gold", "Wristbands": "Long", "Armband": "gold"}),
        ("Clover", "green", {"Wrist": "green"}),
        ("DeepSea", "blue", {"Wrist": "sky", "Wristbands": "Long"}),
        ("Lifeguard", "red", {"Wrist": "coral", "Armband": "white"}),
        ("Nightfall", "grey", {"Wrist": "steel", "Wristbands": "Long"}),
        ("Heartbeat", "pink", {"Wrist": "pink", "Wristbands": "Long", "Armband": "pink"}),
        ("RoyalSleeve", "violet", {"Wrist": "violet", "Wristbands": "Long", "Armband": "gold"}),
    ],
    "trainers": [(name, tone, {}) for name, tone in zip((
        "StarterTrainer", "BalancedDiet", "GreenSmoothie", "RiceAndFish", "PowerBreakfast", "MountainHoney",
        "ChefsMenu", "Banquet"), TONES)],
    "exercises": [(name, tone, {}) for name, tone in zip((
        "StarterWorkout", "Weights", "SkippingRope", "StadiumStairs", "BeachSprints", "Boxing", "NightShift",
        "SummitCamp"), TONES)],
}

# Name, colour and symbol of the picture, gradient, skills, and how the strings change the character's look and sound.
STRINGS = [
    ("Nylon", "silver", ("#EAF1FF", "#8FA6CF"), {}, {}),
    ("DeepBreath", "blue_stamina", ("#54C8FF", "#1A7BE0"), {"staminaBuff": {"multiplier": 1.05}},
     {"Strings": "sky", "Trail": "sky", "Splash": "Lightning", "StringSound": "Gladiator", "StringGhost": "sky"}),
    ("ForehandWall", "red_forehand", ("#FF8A6B", "#CF3A3F"),
     {"counterStroke": [{"strokeMask": 1, "errorRadiusMultiplier": 0.8}]}, {"Strings": "coral", "Trail": "coral"}),
    ("BackhandWall", "green_backhand", ("#9BE08A", "#2F9A2A"),
     {"counterStroke": [{"strokeMask": 2, "errorRadiusMultiplier": 0.8}]}, {"Strings": "green", "Trail": "green"}),
    ("ServeBreaker", "orange_serve", ("#FFC46B", "#E06A1B"),
     {"counterStroke": [{"strokeMask": 8, "errorRadiusMultiplier": 0.8}]}, {"Strings": "copper", "Trail": "copper"}),
    ("NetTamer", "violet_volley", ("#C58BFF", "#7431D6"),
     {"counterStroke": [{"strokeMask": 65536, "errorRadiusMultiplier": 0.8}]},
     {"Strings": "violet", "Trail": "violet"}),
    ("Thunder", "gold_power", ("#FFE27A", "#E8920F"), {"criticalBuff": {"chance": 0.15, "multiplier": 1.25}},
     {"Strings": "gold", "Trail": "gold", "Splash": "Lightning", "StringGhost": "gold"}),
]

# Kinds of outfits: each champion has one of every kind. Tier, colour of the picture, colours of its background, and
# sets of clothes, which champions get in turn. "own" is the champion's own colour.
OUTFITS = {
    "Summer": (1, "orange", ["#FFC15E", "#E8607A"], [
        {"Shirt": "lemon", "Stripe": "coral", "Shorts": "coral", "Shoe": "white", "Band": "coral", "Wrist": "lemon"},
        {"Shirt": "mint", "Stripe": "white", "Shorts": "orange", "Shoe": "orange", "Band": "white", "Wrist": "mint"},
        {"Shirt": "pink", "Stripe": "lemon", "Shorts": "sky", "Shoe": "lemon", "Band": "sky", "Wrist": "lemon"},
        {"Shirt": "sky", "Stripe": "orange", "Shorts": "white", "Shoe": "orange", "Band": "orange", "Wrist": "white"},
        {"Shirt": "green", "Stripe": "white", "Shorts": "violet", "Shoe": "violet", "Band": "violet", "Wrist": "green"},
    ]),
    "Night": (2, "violet", ["#3A4B8C", "#0E1433"], [
        {"Shirt": "navy", "Stripe": "own", "Shorts": "black", "Sock": "black", "Shoe": "own", "Sole": "black",
         "Band": "own", "Wrist": "own"},
    ]),
    "Gold": (3, "gold", ["#FFE98E", "#C77A00"], [
        {"Shirt": "gold", "Stripe": "white", "Shorts": "white", "Sock": "white", "Shoe": "gold", "Band": "gold",
         "Wrist": "gold", "Armband": "white"},
        {"Shirt": "white", "Stripe": "gold", "Shorts": "gold", "Sock": "gold", "Shoe": "white", "Sole": "gold",
         "Band": "gold", "Wrist": "gold"},
        {"Shirt": "black", "Stripe": "gold", "Shorts": "gold", "Sock": "black", "Shoe": "gold", "Sole": "black",
         "Band": "gold", "Wrist": "gold"},
    ]),
}

# Outfits that come as downloads, instead of the generated one of that champion and kind: id, and key of the name.
DOWNLOADED_OUTFITS = {
    ("Maya", "Summer"): ("7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2a01", "skin_maya_sunset_name"),
    ("Tarek", "Night"): ("7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2a02", "skin_tarek_night_name"),
    ("Ines", "Summer"): ("7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2a03", "skin_ines_meadow_name"),
}
