#include "backend/events/daily_quests.h"

#include "backend/bags.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/events/event_calendar.h"
#include "backend/events/minigames.h"
#include "backend/events/tower.h"
#include "backend/friends.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/shop/ad_videos.h"
#include "backend/shop/store.h"
#include "backend/wallet.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

// A player who has just reached the second tour.
struct DailyQuestsTest : core::EngineTest {
  DailyQuestsTest() {
    std::filesystem::copy(core::Folders::Content() / "metagame", content);
    services = std::make_unique<Services>(core::Folders::Data() / "backend", content, "");
    player = &services->players.Create().player;
    Wallet(*player).AddTrophies(100, *services);
  }
  // Changes switches in remote_config.json, by section.
  void Configure(const json::Value& sections) const {
    const auto file = content / "remote_config.json";
    json::Value settings = json::ParseFile(file);
    for (const auto& [name, switches] : sections.Members()) {
      if (!switches.IsObject()) {
        settings.Set(name, switches);
        continue;
      }
      json::Value section = settings[name].IsObject() ? settings[name] : json::Object();
      for (const auto& [key, value] : switches.Members()) section.Set(key, value);
      settings.Set(name, section);
    }
    core::ReplaceFile(file, json::Write(settings));
    services->documents.Refresh([] {});
  }
  // Whether the player gets a quest of this kind if there is no other.
  bool Gets(std::string_view templateId, int32_t target = 1) const {
    json::Value quests = services->documents.Content("daily_quests"), kinds = json::Array();
    for (json::Value kind : quests["kinds"].Items()) {
      if (kind["templateId"] != json::Value(templateId)) continue;
      kind.Set("targets", json::Array({target}));
      kinds.Add(kind);
    }
    quests.Set("kinds", kinds);
    quests.Set("rewards", json::Object({{"easy", json::Object()}}));
    const Documents::Reading reading(services->documents, json::Object({{"daily_quests", quests}}));
    player->data.Remove("quests");
    try {
      DailyQuests(*player, *services);
      return true;
    } catch (const core::Format&) {
      return false;
    }
  }
  void Grant(std::string_view id, int32_t quantity) const {
    Wallet(*player).Grant(*services, json::Array({json::Object({{"id", id}, {"quantity", quantity}})}));
  }

  const std::filesystem::path content = core::Folders::Data() / "metagame";
  std::unique_ptr<Services> services;
  Player* player = nullptr;
};

TEST_F(DailyQuestsTest, NobodyGetsWhatOperatorsHaveSwitchedOff) {
  const char* const kinds[] = {"PlayPopABarrelMatches",     "PlayFreeKickMatches", "PlayGachaMatches",
                               "PlayTowerOfFortuneMatches", "SpeedUpChests",       "UseEnergyDrinkInMatches"};
  Grant(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId, 1);
  Wallet(*player).Add("gacha_academy", 1);
  for (const char* kind : kinds) EXPECT_TRUE(Gets(kind)) << kind;
  const json::Value off = json::Object({{"Enabled", false}});
  Configure(json::Object({{"PopABarrelConfiguration", json::Object({{"PopABarrelEnabled", false}})},
                          {"FreeKickConfiguration", off},
                          {"GachaConfiguration", off},
                          {"BoostersConfiguration", off},
                          {"TowerOfFortuneConfiguration", off},
                          {"BagsSpeedUp", json::Object({{"Enable", false}})}}));
  for (const char* kind : kinds) EXPECT_FALSE(Gets(kind)) << kind;
}

TEST_F(DailyQuestsTest, PlayersHaveEverythingThatTheirQuestsNeed) {
  const std::string drink(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
  EXPECT_FALSE(Gets("UseEnergyDrinkInMatches"));
  Grant(drink, 2);
  EXPECT_TRUE(Gets("UseEnergyDrinkInMatches", 2));
  EXPECT_FALSE(Gets("UseEnergyDrinkInMatches", 3));

  EXPECT_FALSE(Gets("WinRalliesWithStringSkill"));
  Grant("dadc6177-de8e-5ee4-9cea-a3ae72b7db97", 1);  // a string for critical strokes
  EXPECT_TRUE(Gets("WinRalliesWithStringSkill"));
  EXPECT_EQ(player->data["quests"]["active"][0]["parameters"]["playerStringSkill"], "critical");

  const auto setCopies = [&](std::string_view string, int32_t count) {
    Inventory inventory(*player, *services);
    for (auto& [id, card] : inventory.items) card.CopiesOwned = id == string ? count : 0;
    inventory.Save();
  };
  setCopies("dadc6177-de8e-5ee4-9cea-a3ae72b7db97", 2);
  EXPECT_TRUE(Gets("PlayMatchesWithString", 2));
  EXPECT_FALSE(Gets("PlayMatchesWithString", 3)) << "each match uses up a copy";
  setCopies(metagame::ItemConfigCollection::ROOKIE_STRING_ID, 1);
  EXPECT_TRUE(Gets("PlayMatchesWithString", 3)) << "this one never wears out";

  for (const int64_t daysAway : {15, 1}) {
    Player& other = services->players.Create().player;
    other.data.Set("lastLogin", services->clock.Now() - daysAway * 86'400);
    FriendsOf(*player).Add(other.id);
    EXPECT_EQ(Gets("PlayFriendlyMatches"), daysAway == 1) << "a friend must be there to play with";
  }

  // Champions rest for a day after a match in the clubs' slam.
  const ContestWeek week = ContestWeek::Next(ContestKind::Slam, services->clock.Now());
  services->clock.Move(week.start + 60 - services->clock.Now());
  EXPECT_FALSE(Gets("PlayClubSlamMatches")) << "the player is in no club";
  metagame::Club club;
  club.Id = "club";
  club.Division = "beginner";
  Clubs(*services).Join(club, *player);
  EXPECT_TRUE(Gets("PlayClubSlamMatches"));
  EXPECT_FALSE(Gets("PlayClubSlamMatches", 2));
  json::Value clubs = json::ParseFile(content / "clubs.json");
  clubs.Set("enabled", false);
  core::ReplaceFile(content / "clubs.json", json::Write(clubs));
  services->documents.Refresh([] {});
  EXPECT_FALSE(Gets("PlayClubSlamMatches")) << "operators have switched clubs off";

  player->data.Set("payer", true);
  EXPECT_FALSE(Gets("SpeedUpChests"));
  Configure(json::Object({{"AdsForPayingPlayers", json::Object({{"ShowForBagSpeedUp", true}})}}));
  EXPECT_TRUE(Gets("SpeedUpChests"));
  Configure(json::Object({{"AdsForPayingPlayers", json::Object({{"ShowForBagSpeedUp", true}})},
                          {"AdsConfiguration", json::Object({{"EnabledMediator", "null"}})}}));
  EXPECT_FALSE(Gets("SpeedUpChests")) << "operators have switched all videos off";
  Configure(json::Object({{"MinMatchesToShowAds", -1}}));  // which means no videos
  EXPECT_FALSE(Gets("SpeedUpChests"));

  Wallet(*player).Add("gacha_academy", 2);
  EXPECT_TRUE(Gets("PlayGachaMatches", 2));
  EXPECT_FALSE(Gets("PlayGachaMatches", 3)) << "without a ticket it costs gems";
}

// Players may exchange a quest at any time of the day. The new one must not cost them gems.
TEST_F(DailyQuestsTest, NoQuestAsksForWhatThePlayerHasUsedUpForToday) {
  const ContestWeek week = ContestWeek::Next(ContestKind::Slam, services->clock.Now() + 7 * 86'400);
  services->clock.Move(week.start + 60 - services->clock.Now());
  metagame::Club club;
  club.Id = "club";
  club.Division = "beginner";
  Clubs(*services).Join(club, *player);
  Minigame::Join(*services, *player, /*isLoading=*/true);
  const char* const kinds[] = {"PlayTowerOfFortuneMatches", "PlayPopABarrelMatches", "PlayFreeKickMatches",
                               "PlayClubSlamMatches"};
  for (const char* kind : kinds) EXPECT_TRUE(Gets(kind)) << kind;
  EXPECT_TRUE(Gets("SpeedUpChests", 4));

  Tower(*services, *player).Begin();
  EXPECT_FALSE(Gets("PlayTowerOfFortuneMatches")) << "the player is in the tower";
  Tower(*services, *player).Finish(/*losesPrizes=*/true);
  for (const char* event : {"pop_a_barrel", "free_kick"}) Minigame(*services, *player, event).Start();
  for (const metagame::ClubSlamCourt court :
       {metagame::ClubSlamCourt::Hard1, metagame::ClubSlamCourt::Hard2, metagame::ClubSlamCourt::Grass}) {
    ClubSlamDay(*services, *player).Play(court, /*hasWon=*/true);
    EXPECT_FALSE(Gets("PlayClubSlamMatches")) << "the only champion has played";
    const auto& cards = *services->documents.Configs().ItemsConfig;
    const Inventory inventory(*player, *services);
    for (const metagame::ItemConfig* champion : cards.GetAllItemsOfType(metagame::ItemType::CHARACTER))
      if (!cards.IsSecondary(champion->Id) && !inventory.items.contains(champion->Id)) {
        Grant(champion->Id, 1);
        break;
      }
    EXPECT_TRUE(Gets("PlayClubSlamMatches"));
    ClubSlamDay day(*services, *player);
    day.Equip(static_cast<int32_t>(day.AddLineup()["position"].Int()));
  }
  ClubSlamDay(*services, *player).Play(metagame::ClubSlamCourt::Clay, /*hasWon=*/true);
  Grant("769722e0-5795-4a8e-8ae3-0ef6a259a185", 1);
  for (const char* kind : kinds) EXPECT_FALSE(Gets(kind)) << kind;

  BagPlaces places(*player, services->clock);
  places.PutWonBag(0, "silver", "Tour1");
  places[0].Set("lockedUntil", services->clock.TimestampIn(10'000));
  places.Save();
  AdVideos(*player, *services).SpeedUpBag(0, "video");
  EXPECT_TRUE(Gets("SpeedUpChests", 3));
  EXPECT_FALSE(Gets("SpeedUpChests", 4));

  Wallet(*player).Add(metagame::TowerOfFortuneCurrency::kTicket, 1);
  EXPECT_TRUE(Gets("PlayTowerOfFortuneMatches")) << "a ticket pays";
  Wallet(*player).Add(metagame::TowerOfFortuneCurrency::kTicket, -1);
  services->clock.Move(86'400);
  for (const char* kind : kinds) EXPECT_TRUE(Gets(kind)) << kind;
  EXPECT_TRUE(Gets("SpeedUpChests", 4));
}

TEST_F(DailyQuestsTest, NobodyGetsAQuestForAnEventThatClosesBeforeTheDayEnds) {
  const auto change = [&](const char* event, const json::Value& rule) {
    json::Value calendar = json::ParseFile(content / "event_calendar.json");
    calendar.Set(event, rule);
    core::ReplaceFile(content / "event_calendar.json", json::Write(calendar));
    services->documents.Refresh([] {});
  };
  Wallet(*player).AddTrophies(1000, *services);
  services->clock.Move(FindEvent(*services, "tournament", 1).start + 3600 - services->clock.Now());
  EXPECT_TRUE(Gets("PlayTournamentMatches"));
  services->clock.Move(86'400);
  EXPECT_FALSE(Gets("PlayTournamentMatches")) << "entry ends this afternoon";

  EXPECT_TRUE(Gets("PlayPopABarrelMatches"));
  change("pop_a_barrel", json::Object({{"days", 7}, {"isListed", false}}));
  EXPECT_FALSE(Gets("PlayPopABarrelMatches")) << "games don't list the event";
}

TEST_F(DailyQuestsTest, VideosHaveALimitUnlessOperatorsSwitchItOff) {
  int32_t videos = 0;
  const auto watch = [&] {
    AdVideos(*player, *services).Watch("freeCoinsVideoAds", std::to_string(++videos));
    DailyQuests quests(*player, *services);
    quests.Reroll(quests.Answer()["activeQuests"][0]["id"].Text(), /*isForVideo=*/true);
  };
  EXPECT_THROW(while (videos < 9) watch(), Refusal);
  Configure(json::Object({{"AdsConfiguration", json::Object({{"EnableRewardedDailyLimit", false}})}}));
  for (int i = 0; i < 3; ++i) watch();
}

TEST_F(DailyQuestsTest, PlayersCanExchangeAsManyQuestsAsTheirGroupMay) {
  json::Value document = json::ParseFile(content / "quests.json"), segments = document["segments"],
              generous = segments[0];
  generous.Set("segmentationGroup", "generous");
  generous.Set("maxNumberOfRerolls", 5);
  segments.Add(generous);
  document.Set("segments", segments);
  core::ReplaceFile(content / "quests.json", json::Write(document));
  Configure(json::Object({{"QuestConfiguration", json::Object({{"Group", "generous"}})}}));
  DailyQuests quests(*player, *services);
  const auto exchange = [&] { quests.Reroll(quests.Answer()["activeQuests"][0]["id"].Text(), false); };
  for (int i = 0; i < 5; ++i) exchange();
  EXPECT_THROW(exchange(), Refusal);
}

TEST_F(DailyQuestsTest, CardsOfDailyDealsCountAsCollected) {
  ASSERT_TRUE(Gets("CollectCards", 5));
  Purchase(*services, *player).BuyPack("common");
  EXPECT_EQ(player->data["quests"]["active"][0]["score"], 1);
}

TEST_F(DailyQuestsTest, WhatWasExchangedTodayOnlyComesBackAfterEverythingElse) {
  json::Value rules = services->documents.Content("daily_quests"), kinds = json::Array();
  constexpr int32_t count = 4;
  for (const char* kind : {"PlayMatches", "WinMatches", "PlayPopABarrelMatches", "PlayTowerOfFortuneMatches"})
    kinds.Add(json::Object({{"templateId", kind}, {"targets", json::Array({1})}}));
  rules.Set("kinds", kinds);
  rules.Set("rewards", json::Object({{"easy", json::Object()}}));
  rules.Set("videoRerolls", count);
  const Documents::Reading reading(services->documents, json::Object({{"daily_quests", rules}}));
  player->data.Remove("quests");
  for (int day = 0; day < 5; ++day) {
    std::set<std::string> seen;
    const auto look = [&] {
      const json::Value quest = DailyQuests(*player, *services).Answer()["activeQuests"][0];
      seen.insert(quest["templateId"].Text());
      return quest["id"].Text();
    };
    for (int i = 1; i < count; ++i) DailyQuests(*player, *services).Reroll(look(), /*isForVideo=*/true);
    const std::string last = look();
    EXPECT_EQ(seen.size(), count);
    EXPECT_NO_THROW(DailyQuests(*player, *services).Reroll(last, /*isForVideo=*/true));
    services->clock.Move(86'400);
  }
}

}  // namespace backend
