#include "after_lessons.h"
#include "backend/bags.h"
#include "backend/characters.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/draw.h"
#include "backend/events/daily_quests.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/matches/match_results.h"
#include "backend/refusal.h"
#include "backend/shop/ad_videos.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/offers.h"
#include "backend/shop/piggy_banks.h"
#include "backend/shop/store.h"
#include "backend/titles.h"
#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "metagame/model/rewards/player_bags.h"
#include "protos/match_ended.pb.h"

namespace backend {

using metagame::ItemConfig;
using metagame::ItemRarity;
using Boosters = metagame::MetagameBoostersConfig;

class RewardsTest : public ::testing::Test {
 protected:
  RewardsTest() {
    std::filesystem::remove_all(_folder);
    services = std::make_unique<Services>(_folder, core::Folders::Content() / "metagame", "test");
    services->random.Seed(7);
    player = &services->players.Create().player;
    testing::EndLessons(*player, *services);
  }
  const ItemConfig& Card(const std::string& id) {
    return services->documents.Configs().ItemsConfig->GetItemConfig(id);
  }
  Inventory Has() { return {*player, *services}; }
  json::Value Grant(const std::string& id, int32_t quantity) {
    return Wallet(*player).Grant(*services,
                                 json::Array({json::Object({{"id", id}, {"quantity", quantity}})}));
  }
  void MoveTo(int64_t time) const { services->clock.Move(time - services->clock.Now()); }
  ContestWeek NextWeek(ContestKind kind) const {
    return ContestWeek::Next(kind, services->clock.Now() + 2 * ContestWeek::kSeconds);
  }
  void Join(const std::string& clubId, Player& member) const {
    services->Change([&] {
      auto club = Clubs(*services).Find(clubId);
      if (!club) {
        club.emplace();
        club->Id = clubId;
        club->Name = "Net Rushers";
        club->Division = "beginner";
      }
      Clubs(*services).Join(*club, member);
      return true;
    });
  }
  protos::MatchEndedPlayer PlaySlam(const std::string& id, const char* court, bool wins) const {
    protos::MatchEndedArg match;
    match.set_matchid(id);
    protos::MatchEndedTeamPlayer& reported = wins ? *match.add_winnerteam() : *match.add_loserteam();
    reported.set_publicid(player->id);
    reported.set_tourid(court);
    protos::MatchEndedBooster& used = *reported.add_boosters();
    used.set_id(std::string(Boosters::kDoubleSPBoosterId));
    used.set_amountconsumed(1);
    return RecordMatch(*services, match, EndedMatchKind::ClubSlam).payload().players().at(player->id);
  }

  const std::filesystem::path _folder = core::Folders::Data() / "wallet_test";
  std::unique_ptr<Services> services;
  Player* player = nullptr;
};

TEST_F(RewardsTest, BagsHoldWhatPlayersWerePromised) {
  const metagame::MatchBagConfig& gold =
      *services->documents.Configs().BagsConfig->GetMatchBagConfigWithType("gold");
  constexpr int32_t bags = 1000;
  int64_t coins = 0;
  std::map<ItemRarity, int32_t> drawn;
  for (int32_t i = 0; i < bags; ++i) {
    const metagame::PackReward bag = Draw(*services, gold, "Tour1");
    coins += bag.SoftCurrency;
    std::map<ItemRarity, int32_t> cards;
    int32_t strings = 0, kinds = 0, count = 0;
    for (const auto& [id, quantity] : bag.Items) {
      const ItemConfig& card = Card(id);
      ASSERT_LE(card.MetagameInfo.UnlockTourNumber(), 1);
      ASSERT_GE(quantity, 1);
      if (card.IsString()) {
        strings += quantity;
        continue;
      }
      cards[card.MetagameInfo.Rarity] += quantity;
      count += quantity;
      ++kinds;
    }
    EXPECT_EQ(count, 10);
    EXPECT_EQ(kinds, 4);
    EXPECT_EQ(strings, 2);
    EXPECT_GE(cards[ItemRarity::RARE], 1);
    EXPECT_GE(cards[ItemRarity::COMMON], 8);
    for (const auto& [rarity, quantity] : cards) drawn[rarity] += quantity;
  }
  EXPECT_NEAR(double(coins) / bags, 140, 2);
  // Eight common cards and a rare one are certain. The tenth card makes up for rounding: on average, each
  // rarity comes as often as promised.
  EXPECT_NEAR(drawn[ItemRarity::UNIQUE], 0.03 * 10 * bags, 50);
  EXPECT_NEAR(drawn[ItemRarity::EPIC], 0.03 * 10 * bags, 50);
}

TEST_F(RewardsTest, SurplusWildcardsBecomeCopies) {
  const std::string common(Boosters::kWildcardCommonId);
  // A card that wildcards can upgrade.
  Grant(CardsInBags(*services, ItemRarity::COMMON, "Tour1").at(0)->Id, 1);
  const auto copies = [&] {
    const Inventory has = Has();
    return std::accumulate(has.items.begin(), has.items.end(), 0,
                           [](int32_t sum, const auto& card) { return sum + card.second.CopiesOwned; });
  };
  Grant(common, 98);
  const int32_t before = copies();
  const json::Value entry = Grant(common, 5)[0];
  // Clients first add all five, then correct the number from the report in `metadata`.
  EXPECT_EQ(entry["quantity"], 5);
  const auto report = metagame::WildcardCapResultParser::TryParse(entry["metadata"]);
  ASSERT_TRUE(report && report->HasConversion() && report->Conversion->Card);
  EXPECT_EQ(report->WalletAfter, 100);
  EXPECT_EQ(report->Conversion->Card->Qty, 3);
  EXPECT_EQ(Has().boosters.at(common).Quantity, 100);
  EXPECT_EQ(copies(), before + 3);

  // Without a card that could take them, surplus wildcards become coins.
  Grant(std::string(Boosters::kWildcardEpicId), 12);
  EXPECT_EQ(Has().boosters.at(Boosters::kWildcardEpicId).Quantity, 10);
  EXPECT_EQ(Wallet(*player).Balance("softCurrency"), 1000 + 2 * 250);
}

TEST_F(RewardsTest, RewardsReachTheirPlaces) {
  metagame::PackReward reward;
  reward.SoftCurrency = 50;
  reward.Items["rare"] = 4;
  reward.Chests["gold"] = 2;
  reward.ChestsRerolls = 1;
  const json::Value given = Wallet(*player).Grant(*services, reward, "quest");
  EXPECT_EQ(Wallet(*player).Balance("softCurrency"), 1050);
  const json::Value bags = player->data["chests"]["pendingChests"];
  ASSERT_EQ(bags.Size(), 2u);
  const auto bag = metagame::MetagameMatchBag::Read(1, bags[1]);
  EXPECT_EQ(bag.Type + bag.TourId, "goldTour1");
  EXPECT_EQ(bag.RewardOrigin, metagame::RewardOrigin::Quest);
  EXPECT_EQ(bag.Rerolls, 1);
  const auto card =
      std::ranges::find_if(given.Items(), [](const auto& entry) { return entry["quantity"] == 4; });
  ASSERT_NE(card, given.Items().end());
  EXPECT_EQ(Card((*card)["id"].Text()).MetagameInfo.Rarity, ItemRarity::RARE);

  // A new character brings five decks, the first of which is selected.
  const auto& characters =
      services->documents.Configs().ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER);
  const auto isNew = [&](const ItemConfig* character) { return !Has().items.contains(character->Id); };
  const std::string character = (*std::ranges::find_if(characters, isNew))->Id;
  const size_t decks = Has().decks.size();
  Grant(character, 1);
  Grant(character, 1);
  const Inventory has = Has();
  ASSERT_EQ(has.decks.size(), decks + 5);
  EXPECT_TRUE(has.decks[decks].selected && !has.decks[decks].locked && has.decks.back().locked);
  EXPECT_EQ(has.decks.back().character, character);
  EXPECT_EQ(has.items.at(character).CopiesOwned, 2);

  EXPECT_THROW(Grant("no such thing", 1), core::OutOfRange);
  EXPECT_THROW(Wallet(*player).Take(*services, character, 3), Refusal);
  Wallet(*player).Take(*services, character, 2);
  EXPECT_EQ(Has().items.at(character).CopiesOwned, 0);
}

TEST_F(RewardsTest, CardsPlayAtTheLevelThatTheirChampionAllows) {
  const auto& rackets =
      services->documents.Configs().ItemsConfig->GetAllItemsOfType(metagame::ItemType::RACKET);
  const ItemConfig& epic = **std::ranges::find_if(
      rackets, [](const ItemConfig* racket) { return racket->MetagameInfo.Rarity == ItemRarity::EPIC; });
  Grant(epic.Id, 1);
  Inventory has = Has();
  has.ActiveDeck()->racquet = epic.Id;
  has.ActiveDeck()->capByCharacter = true;
  const auto levelIn = [&](int32_t levelCap) {
    const auto lineup = has.Lineup(levelCap);
    return epic.GetDisplayLevel(std::ranges::find(lineup, epic.Id, &match::PlayerItem::Id)->Level);
  };
  EXPECT_EQ(epic.GetDisplayLevel(0), 5);
  EXPECT_EQ(levelIn(0), 3) << "two more than the player has";
  EXPECT_EQ(levelIn(2), 2);
  has.ActiveDeck()->capByCharacter = false;
  EXPECT_EQ(levelIn(0), 5);
}

TEST_F(RewardsTest, WinsBringBagsWhileAPlaceIsFree) {
  std::map<std::string, int32_t> won;
  const auto play = [&](int32_t number, bool wins) {
    protos::MatchEndedArg match;
    match.set_matchid(std::to_string(number));
    match.set_winnerpoints(7);
    match.set_loserpoints(3);
    protos::MatchEndedTeamPlayer& reported = wins ? *match.add_winnerteam() : *match.add_loserteam();
    reported.set_publicid(player->id);
    reported.set_tourid("Tour1");
    return RecordMatch(*services, match).payload().players().at(player->id);
  };
  const auto pointsOf = [&](size_t bag) {
    return metagame::MetagameVictoryBag::Read(25, player->data["chests"]["victoryChests"][bag]).Points;
  };
  EXPECT_FALSE(play(0, false).has_matchchest());
  EXPECT_EQ(pointsOf(0), 3);
  for (int32_t i = 1; i <= 60; ++i) {
    const protos::MatchEndedPlayer result = play(i, true);
    ASSERT_TRUE(result.has_matchchest()) << i;
    ++won[result.matchchest().subtype()];
    EXPECT_EQ(result.matchchest().position(), std::min(i - 1, 3));
    if (i < 4) continue;
    json::Value chests = player->data["chests"], places = json::Array();  // the last place is free again
    for (size_t place = 0; place < 3; ++place) places.Add(chests["matchChests"][place]);
    places.Add(json::Object({{"occupied", false}, {"todaySpeedUpCount", 0}}));
    chests.Set("matchChests", places);
    player->data.Set("chests", chests);
  }
  EXPECT_EQ(won,
            (std::map<std::string, int32_t>{{"silver", 44}, {"gold", 12}, {"king", 3}, {"platinum", 1}}));
  EXPECT_EQ(player->data["balances"]["trophies"], 200);  // the tour gives no trophies beyond these
  EXPECT_EQ(pointsOf(0), 25);                            // the bag is full, and the rest fills the next one
  EXPECT_EQ(pointsOf(1), 3 + 60 * 7 - 25);
  play(61, true);
  EXPECT_FALSE(play(62, true).has_matchchest());
}

// The tutorial's bag opens within seconds, and a changed game may never report that the tutorial is over.
TEST_F(RewardsTest, OnlyTheFirstWinBringsTheTutorialsBag) {
  player->data.Set("tutorials", json::Object());
  std::string won;
  for (const char* id : {"m1", "m2", "m3"}) {
    protos::MatchEndedArg match;
    match.set_matchid(id);
    match.add_winnerteam()->set_publicid(player->id);
    match.mutable_winnerteam(0)->set_tourid("Tour1");
    won += RecordMatch(*services, match).payload().players().at(player->id).matchchest().subtype() + " ";
  }
  EXPECT_EQ(won, "tutorial silver gold ");
}

// Players report matches that ran on their own devices, and can give the bot anybody's id.
TEST_F(RewardsTest, AnOldMatchReportedAgainIsNotTheLatestAndDisturbsNobodyElse) {
  std::set<std::string> told;
  services->push = [&](const std::string& id, const auto&, const auto&) { told.insert(id); };
  const std::string stranger = services->players.Create().player.id;
  protos::MatchEndedArg match;
  match.set_matchid("old");
  match.add_winnerteam()->set_publicid(player->id);
  match.add_loserteam()->set_publicid(stranger);
  match.mutable_loserteam(0)->set_botskill("easy");
  RecordMatch(*services, match);
  EXPECT_EQ(player->data["matchHistory"].Size(), 1u);
  player->data.Set("matchHistory", json::Array());  // later matches have pushed it out
  EXPECT_TRUE(RecordMatch(*services, match).payload().players().contains(player->id));
  EXPECT_EQ(player->data["matchHistory"].Size(), 0u);
  EXPECT_EQ(told, std::set{player->id});
}

TEST_F(RewardsTest, TrophiesOfASecondFormCountForTheFirst) {
  constexpr const char *champion = "2a86def0-0981-5f73-a9b7-d563c0398202",
                       *otherForm = "012f0b5a-6af6-56a5-ba6b-878bbe09a589";
  const json::Value deck = json::Object({{"equipped", true}, {"character", otherForm}});
  player->data.Set("inventory", json::Object({{"decks", json::Array({deck})}}));
  EXPECT_EQ(Wallet(*player).AddTrophies(12, *services), 12);
  const json::Value& characters = player->data["inventory"]["characters"];
  EXPECT_EQ(characters[champion]["trophies"], json::Value(12));
  EXPECT_FALSE(characters.Contains(otherForm));
}

TEST_F(RewardsTest, EachKindOfMatchGivesWhatItIsPlayedFor) {
  Wallet wallet(*player);
  wallet.Add("softCurrency", 1000 - wallet.Balance("softCurrency"));
  wallet.Add("hardCurrency", 100 - wallet.Balance("hardCurrency"));
  player->data.Set("blitz", json::Object({{"event", "blitz-1"}, {"league", "rookie"}}));
  const struct {
    const char* id;
    EndedMatchKind kind;
    bool wins;
    int32_t delta, coins, trophies, leaguePoints;
    bool hasBag;
  } cases[] = {{"won", EndedMatchKind::Tour, true, 100, 1050, 12, 30, true},
               {"won", EndedMatchKind::Tour, true, 0, 1050, 0, 0, false},  // reported twice
               {"lost", EndedMatchKind::Tour, false, -50, 1000, 0, 0, false},
               {"tournament", EndedMatchKind::Tournament, true, 0, 1000, 0, 60, false},
               {"blitz", EndedMatchKind::Blitz, true, 0, 1000, 0, 180, false},
               {"friend", EndedMatchKind::AmongFriends, true, 0, 1000, 0, 0, false}};
  for (const auto& [id, kind, wins, delta, coins, trophies, leaguePoints, hasBag] : cases) {
    protos::MatchEndedArg match;
    match.set_matchid(id);
    protos::MatchEndedTeamPlayer& reported = wins ? *match.add_winnerteam() : *match.add_loserteam();
    reported.set_publicid(player->id);
    reported.set_tourid("Tour1");
    const protos::MatchEndedPlayer result =
        RecordMatch(*services, match, kind).payload().players().at(player->id);
    EXPECT_EQ(result.softcurrencydelta(), delta) << id;
    EXPECT_EQ(result.softcurrency(), coins) << id;
    EXPECT_EQ(result.hardcurrency(), 100) << id;
    EXPECT_EQ(result.mu(), 1000) << id;
    EXPECT_EQ(result.trophiesdelta(), trophies) << id;
    EXPECT_EQ(result.leaguepoints(), leaguePoints) << id;
    EXPECT_EQ(result.has_matchchest(), hasBag) << id;
  }
  EXPECT_EQ(player->data["numberOfWins"], json::Value(3));
}

TEST_F(RewardsTest, AVideoPaysForTheLastMatchThatCostSomething) {
  const auto play = [&](const char* id, EndedMatchKind kind) {
    protos::MatchEndedArg match;
    match.set_matchid(id);
    match.add_winnerteam()->set_publicid(player->id);
    match.mutable_winnerteam(0)->set_tourid(kind == EndedMatchKind::Tour ? "Tour1" : "Tour4");
    match.add_loserteam()->set_publicid("other");
    RecordMatch(*services, match, kind);
  };
  const auto watch = [&](const char* id) {
    return AdVideos(*player, *services).Watch("endMatchVideoAds", id)["softCurrencyDelta"];
  };
  play("friends", EndedMatchKind::AmongFriends);
  EXPECT_THROW(watch("a"), Refusal);
  play("tour", EndedMatchKind::Tour);
  play("giant", EndedMatchKind::BossMode);
  play("party", EndedMatchKind::AmongFriends);
  EXPECT_EQ(watch("b"), 30);
  EXPECT_THROW(watch("c"), Refusal);
}

TEST_F(RewardsTest, PlayersCanFinishAllTheirQuests) {
  const metagame::ItemConfigCollection& cards = *services->documents.Configs().ItemsConfig;
  for (const ItemConfig* character : cards.GetAllItemsOfType(metagame::ItemType::CHARACTER))
    if (cards.IsSecondary(character->Id)) Grant(character->MetagameInfo.LinkedToItemId, 1);
  Inventory all = Has();
  for (auto& [id, card] : all.items)
    if (cards.HasItem(id)) card.Level = Card(id).MetagameInfo.GetMaxLevel();
  all.Save();
  for (int day = 0; day < 100; ++day) {
    services->clock.Move(86'400);
    const json::Value quests = DailyQuests(*player, *services).Answer()["activeQuests"];
    for (const json::Value& quest : quests.Items()) {
      EXPECT_NE(quest["templateId"], "UpgradeItems") << "all cards have their highest level";
      EXPECT_NE(quest["templateId"], "PlayFriendlyMatches") << "the player has no friend";
      const json::Value& champion = quest["parameters"]["playerCharacter"];
      EXPECT_FALSE(champion.IsText() && cards.IsSecondary(champion.Text()))
          << "matches count for the champion's first form";
    }
  }

  // Wins in a higher tour count, too: players who have moved on needn't go back.
  json::Value quests = player->data["quests"], quest = quests["active"][0];
  quest.Set("templateId", "WinMatchesInTour");
  quest.Set("parameters", json::Object({{"tourNumber", "2"}}));
  quest.Set("score", 0);
  quests.Set("active", json::Array({quest}));
  player->data.Set("quests", quests);
  for (const char* tour : {"1", "3"}) DailyQuests(*player, *services).Count({{"WinMatchesInTour", tour}});
  EXPECT_EQ(player->data["quests"]["active"][0]["score"], json::Value(1));
}

TEST_F(RewardsTest, ABoosterDoublesAMatchsPointsForTheClub) {
  MoveTo(NextWeek(ContestKind::Slam).start + 60);
  Wallet(*player).Add("hardCurrency", 100);
  Grant(std::string(Boosters::kDoubleSPBoosterId), 1);
  Join("club", *player);
  EXPECT_EQ(PlaySlam("first", "TourClubSlamClay", false).slampointsdelta(), 20);
  const protos::MatchEndedPlayer again = PlaySlam("again", "TourClubSlamClay", true);
  EXPECT_EQ(again.slampointsdelta(), 30);  // the only booster is used up
  EXPECT_EQ(again.slampoints(), 50);
  EXPECT_EQ(again.hardcurrencydelta(), -10);
}

TEST_F(RewardsTest, ASlamMatchCountsForTheDayOnWhichItBegan) {
  constexpr int64_t day = 86'400;
  const ContestWeek week = NextWeek(ContestKind::Slam);
  MoveTo(week.start + 60);
  Join("club", *player);
  const auto playOver = [&](const char* id, int64_t midnight) {
    MoveTo(midnight - 60);
    ClubSlamDay(*services, *player).BeginMatch();
    MoveTo(midnight + 120);
    return PlaySlam(id, "TourClubSlamClay", true);
  };
  const json::Value courts = ClubSlamDay(*services, *player).Courts();
  EXPECT_EQ(playOver("monday", week.start + day).slampoints(), 30);
  const ClubSlamDay tuesday(*services, *player);
  EXPECT_EQ(tuesday.Courts(), courts) << "all are open";
  EXPECT_EQ(tuesday.Lineups()[0]["deck_state"], "Available");

  // A match that ends after the week brings no points. So it costs no gems, although the player had lost on
  // this court before, and doesn't use up the booster that doubles points.
  Wallet(*player).Add("hardCurrency", 100);
  MoveTo(week.End() - 3600);
  ClubSlamDay(*services, *player).BeginMatch();
  PlaySlam("lost", "TourClubSlamClay", false);
  const std::string booster(Boosters::kDoubleSPBoosterId);
  Grant(booster, 1);
  const protos::MatchEndedPlayer last = playOver("sunday", week.End());
  EXPECT_EQ(Has().boosters.at(booster).Quantity, 1) << "there were no points to double";
  EXPECT_EQ(last.boosters_size(), 0);
  EXPECT_EQ(last.softcurrencydelta(), 50);
  EXPECT_EQ(last.slampointsdelta(), 0);
  EXPECT_EQ(last.hardcurrencydelta(), 0);
  const ClubContest league(*services, ContestKind::League, *Clubs(*services).Of(*player));
  EXPECT_EQ(league.PointsOf(player->id), 40);
}

TEST_F(RewardsTest, AClubKeepsItsPromotionWhoeverLooksAtItFirst) {
  const ContestWeek week = NextWeek(ContestKind::League);
  MoveTo(week.start + 60);
  Join("club", *player);
  const auto look = [&](int64_t points) {
    services->Change([&] {
      const metagame::Club page = Clubs(*services).At("club");  // both contests get this copy
      ClubContest(*services, ContestKind::League, page).Add(player->id, points);
      return ClubContest(*services, ContestKind::Slam, page).Division();
    });
    return Clubs(*services).At("club").Division;
  };
  EXPECT_EQ(look(100'000), "beginner");
  MoveTo(week.End() + 60);
  EXPECT_EQ(look(0), "rookie1");
  MoveTo(week.End() + ContestWeek::kSeconds - 60);
  EXPECT_EQ(look(0), "rookie1");
}

TEST_F(RewardsTest, EachClubKeepsItsRankInTheLastTableOfAWeek) {
  const ContestWeek week = NextWeek(ContestKind::League);
  MoveTo(week.start + 60);
  const auto look = [&](const std::string& club) {
    return services->Change(
        [&] { return ClubContest(*services, ContestKind::League, Clubs(*services).At(club)); });
  };
  // Each has one member, who wins less than the computed clubs in the same group.
  std::map<std::string, std::string> members;
  for (const auto& [club, points] : {std::pair("ending", 0), {"sleeping", 400}, {"playing", 500}}) {
    const std::string& id = members[club] = services->players.Create().player.id;
    Join(club, *services->players.Find(id));
    services->Change([&] {
      look(club).Add(id, points);
      return true;
    });
  }
  MoveTo(week.End() - 60);
  EXPECT_EQ(look("ending").RowOf("ending").rank, 20);
  MoveTo(week.End() + 60);
  services->Change([&] {
    Clubs(*services).Leave(*services->players.Find(members["ending"]));
    return true;
  });
  EXPECT_EQ(look("playing").LastResult()->rank, 18);
  for (int weeks = 1; weeks <= 4; ++weeks) {
    MoveTo(week.End() + weeks * ContestWeek::kSeconds + 60);
    look("playing");
  }
  EXPECT_EQ(look("sleeping").LastResult()->rank, 19);
}

TEST_F(RewardsTest, RemovedMembersKeepTheBagOfTheClubsLastWeek) {
  const std::string id = player->id, leader = services->players.Create().player.id;
  const auto find = [&](const std::string& who) -> Player& { return *services->players.Find(who); };
  const auto leave = [&] {
    services->Change([&] {
      Clubs(*services).Leave(find(id), &find(leader));
      return true;
    });
    return find(id).data["chests"]["pendingChests"].Size();
  };
  Join("club", find(leader));
  for (const auto& [kind, bags] : {std::pair(ContestKind::League, 1u), {ContestKind::Slam, 2u}}) {
    const ContestWeek week = NextWeek(kind);
    MoveTo(week.start + 60);
    Join("club", find(id));
    services->Change([&] {
      ClubContest(*services, kind, *Clubs(*services).Of(find(id))).Add(id, 1000);
      return true;
    });
    MoveTo(week.End() + 60);
    EXPECT_EQ(leave(), bags);
    Join("club", find(id));
    EXPECT_EQ(leave(), bags) << "once";
  }
}

TEST_F(RewardsTest, TrophiesGoToTheChampionWhoHasPlayed) {
  const metagame::ItemConfigCollection& cards = *services->documents.Configs().ItemsConfig;
  std::vector<std::string> others;
  const std::string active(cards.ResolvePrimary(Has().ActiveDeck()->character));
  for (const ItemConfig* character : cards.GetAllItemsOfType(metagame::ItemType::CHARACTER))
    if (!cards.IsSecondary(character->Id) && character->Id != active) others.push_back(character->Id);
  Grant(others.at(0), 1);
  const auto trophiesOf = [&](const std::string& id) {
    const json::Value& character = player->data["inventory"]["characters"][id];
    return character.IsNull() ? -1 : character["trophies"].Int();
  };
  const int64_t before = trophiesOf(active);
  for (const std::string& reported : {others[0], others[1]}) {
    protos::MatchEndedArg match;
    match.set_matchid(reported);
    match.add_winnerteam()->set_publicid(player->id);
    match.mutable_winnerteam(0)->set_tourid("Tour1");
    match.mutable_winnerteam(0)->add_items()->set_id(reported);
    RecordMatch(*services, match);
  }
  EXPECT_EQ(trophiesOf(others[0]), 12);
  EXPECT_EQ(trophiesOf(others[1]), -1) << "nobody wins with what they haven't got";
  EXPECT_EQ(trophiesOf(active), before + 12);
}

TEST_F(RewardsTest, ATourMatchBringsWhatWasPromisedThoughItsTourBeginsLater) {
  const metagame::TourConfig& tour = services->documents.Configs().TourConfig->GetTourById("Tour3");
  const auto win = [&](const char* id) {
    protos::MatchEndedArg match;
    match.set_matchid(id);
    match.add_winnerteam()->set_publicid(player->id);
    match.mutable_winnerteam(0)->set_tourid("Tour3");
    return RecordMatch(*services, match).payload().players().at(player->id).softcurrencydelta();
  };
  KeepTerms(*player, "promised", TermsOf(tour));
  EXPECT_EQ(win("promised"), tour.Prize);
  EXPECT_LT(win("claimed"), tour.Prize);
}

TEST_F(RewardsTest, GivingUpAtOnceIsNoMatchPlayed) {
  DailyQuests(*player, *services).Answer();
  json::Value quests = player->data["quests"], quest = quests["active"][0];
  quest.Set("templateId", "PlayMatches");
  quest.Set("parameters", json::Object());
  quest.Set("targetScore", 100);
  quest.Set("score", 0);
  quests.Set("active", json::Array({quest}));
  player->data.Set("quests", quests);
  for (const int32_t points : {0, 3}) {
    protos::MatchEndedArg match;
    match.set_matchid(std::to_string(points));
    match.set_loserpoints(points);
    match.add_loserteam()->set_publicid(player->id);
    match.mutable_loserteam(0)->set_tourid("Tour1");
    match.add_forfeiterpublicids(player->id);
    RecordMatch(*services, match);
  }
  EXPECT_EQ(player->data["quests"]["active"][0]["score"], json::Value(1));
}

TEST_F(RewardsTest, CoinsSpentDuringAMatchDontEscapeItsFee) {
  Wallet wallet(*player);
  wallet.Add("maxTrophies", 310);
  const auto lose = [&](const char* id, const char* tour) {
    protos::MatchEndedArg match;
    match.set_matchid(id);
    match.add_loserteam()->set_publicid(player->id);
    match.mutable_loserteam(0)->set_tourid(tour);
    return RecordMatch(*services, match).payload().players().at(player->id).softcurrencydelta();
  };
  wallet.Add("softCurrency", 100 - wallet.Balance("softCurrency"));  // Tour3 costs 400
  EXPECT_EQ(lose("m1", "Tour3"), -100);
  EXPECT_EQ(wallet.Add("softCurrency", 250), 0);
  EXPECT_EQ(wallet.Add("softCurrency", 250), 200);
  wallet.Pay("softCurrency", 200);
  EXPECT_EQ(lose("m2", "Tour1"), 0);  // players with too few coins for the first tour pay what they have
  EXPECT_EQ(wallet.Add("softCurrency", 10), 10);
}

// The game doesn't go on with the first lessons once the player has played a match without them.
TEST_F(RewardsTest, PlayersWhoSkipLessonsGetTheirRewardsAtTheNextLogin) {
  Routes routes;
  AddPlayerHandler(routes, *services);
  const auto login = [&](Player& who) {
    Session session;
    return (*routes.Find("metagame.playerHandler.getPlayer"))(
        {session, &who, Parameters(json::Object())})["player"];
  };
  Player& newcomer = services->players.Create().player;
  BagPlaces places(newcomer, services->clock);
  places.Put(0, nullptr);
  places.Save();
  const json::Value before = login(newcomer);
  newcomer.data.Set("numberOfLosses", 1);
  EXPECT_EQ(login(newcomer)["tutorials"], json::Object()) << "the player has skipped nothing";

  newcomer.data.Set("tutorials", json::Parse(R"({"v2_gameplay_startup_tutorial": {"step": 3},
                                                 "v2_metagame_upgrade_tutorial": {"step": 1}})"));
  for (int logins = 2; logins > 0; --logins) {
    const json::Value now = login(newcomer);
    EXPECT_EQ(now["tutorials"]["v2_metagame_wrapup_tutorial"]["step"], json::Value(2));
    EXPECT_EQ(now["softCurrency"].Int(), before["softCurrency"].Int() + 500);
    EXPECT_EQ(now["trophies"].Int(), before["trophies"].Int() + 10);
    EXPECT_EQ(BagPlaces(newcomer, services->clock).At(0).Type, "tutorial");
  }
}

TEST_F(RewardsTest, ABagWhoseKindIsGoneOpensAsASilverOne) {
  const auto renamed = [](json::Value bag) {
    bag.Set("subType", "bronze");
    return bag;
  };
  AddWonBag(*player, *services, "Tour2");
  Grant("match::gold::Tour3", 2);
  BagList places(*player, "matchChests"), pending(*player, "pendingChests");
  places[0] = renamed(places[0]);
  places.Save();
  pending[1] = renamed(pending[1]);
  pending.Save();

  ExchangeUnknownBags(*player, *services);
  const json::Value opening = OpenMatchBag(*player, *services, 0, true);
  EXPECT_EQ(opening["contentType"].Text() + opening["tour"].Text(), "silverTour2");
  const json::Value waiting = player->data["chests"]["pendingChests"];
  EXPECT_EQ(waiting[0]["subType"], "gold");
  EXPECT_EQ(waiting[1]["subType"].Text() + waiting[1]["tour"].Text(), "silverTour3");
}

// Operators may take a tour out of all documents, whatever players have of it.
TEST_F(RewardsTest, BagsOfARemovedTourMoveToThePlayersTour) {
  Wallet(*player).Add("trophies", 150);
  player->data.Set("numberOfWins", 10);
  AddWonBag(*player, *services, "Tour2");
  Grant("match::gold::Tour3", 1);
  ChampionBadges(*services, *player).Fill(1);
  std::string document = json::Write(player->data);
  for (size_t tour = 0; (tour = document.find(R"("Tour)", tour)) != std::string::npos; ++tour)
    document[tour + 5] = '9';
  player->data = json::Parse(document);

  const std::string own = Wallet(*player).HighestTour(*services).TourId;
  ExchangeUnknownBags(*player, *services);
  for (const char* list : {"freeChests", "victoryChests", "pendingChests"})
    for (const json::Value& bag : BagList(*player, list)) EXPECT_EQ(bag["tour"], json::Value(own)) << list;
  EXPECT_EQ(OpenMatchBag(*player, *services, 0, true)["tour"], json::Value(own));
  EXPECT_EQ(FillPiggyBank(*services, *player, "gold")["tourID"], json::Value(own));
  ChampionBadges(*services, *player).Fill(1);
  EXPECT_EQ(ChampionBadges(*services, *player).Answer()["tourID"], json::Value(own));
}

TEST_F(RewardsTest, TitlesLookAsOperatorsHaveMadeThemSince) {
  const json::Value own = WornTitle(*player, *services);
  json::Value document = services->documents.Content("titles"), titles = document["titlesConfig"],
              title = titles[own["id"].Text()];
  title.Set("localizationKey", "player_title_new");
  titles.Set(own["id"].Text(), title);
  document.Set("titlesConfig", titles);
  const Documents::Reading changed(services->documents, json::Object({{"titles", document}}));
  title.Set("id", own["id"]);
  title.Set("isEquipped", true);
  EXPECT_EQ(WornTitle(*player, *services), title);
}

TEST_F(RewardsTest, CardsThatAreSavedLateChangeNoTrophies) {
  Inventory inventory = Has();
  const std::string champion = inventory.ActiveDeck()->character;
  Wallet(*player).Add("trophies", 30);
  inventory.Save();
  EXPECT_EQ(Characters(*player)[champion]["trophies"], 30);
}

// The game says beforehand how many gems will replace missing coins.
TEST_F(RewardsTest, GemsReplaceCoinsAtTheRateThatTheShopShows) {
  Wallet wallet(*player);
  wallet.Add("maxTrophies", 310);
  wallet.Add("hardCurrency", 1000);
  const int64_t coins = wallet.Balance("softCurrency"), gems = wallet.Balance("hardCurrency");
  const metagame::BuyInfo price{.SoftCurrency = static_cast<int32_t>(coins) + 1000};
  const double shown = StoreFor(*services, *player)["goldPerGem"].Real();
  wallet.Pay(price, /*useGems=*/true, *services);
  EXPECT_EQ(wallet.Balance("softCurrency"), 0);
  EXPECT_EQ(gems - wallet.Balance("hardCurrency"), std::ceil(1000 / shown));
}

TEST_F(RewardsTest, ATitleThatThePlayerHasIsNoReward) {
  const std::string title = player->data["inventory"]["titles"][0]["id"].Text();
  EXPECT_EQ(Grant(title, 1), json::Array());
  EXPECT_EQ(Grant("b3b7fadf-a0db-5964-bc26-55394fdbc8de", 1).Size(), 1u);
}

// Players who lack the coins for their own tour play in an earlier one.
TEST_F(RewardsTest, TheOfferAfterDefeatsBringsTheCoinsOfThePlayersOwnTour) {
  Wallet(*player).Add("maxTrophies", 310);
  protos::PurchasePack offer;
  for (const char* id : {"m1", "m2"}) {
    protos::MatchEndedArg match;
    match.set_matchid(id);
    match.add_loserteam()->set_publicid(player->id);
    match.mutable_loserteam(0)->set_tourid("Tour1");
    offer = RecordMatch(*services, match).payload().players().at(player->id).doubledefeatpack();
  }
  const double inShop = offer.buyinfo().hardcurrency() * CoinsPerGem(*services, ShopTour(*services, *player));
  EXPECT_EQ(offer.reward().softcurrency(), 1.25 * inShop);
}

// The time must lie in the future: once it is over, games ask for new cards again and again.
TEST_F(RewardsTest, TheShopSaysUntilWhenItsCardsHold) {
  json::Value store = services->documents.Content("store");
  store.Set("itemPacksValidUntil", "2026-01-01T00:00:00Z");
  const Documents::Reading changed(services->documents, json::Object({{"store", store}}));
  const int64_t midnight = (services->clock.Now() / 86'400 + 1) * 86'400;
  EXPECT_EQ(StoreFor(*services, *player)["itemPacksValidUntil"], json::Value(Clock::ToText(midnight)));
}

TEST_F(RewardsTest, OpeningABagEarlyCostsGemsForTheTimeLeft) {
  player->data.Set("numberOfWins", 1);  // makes the next won bag a silver one
  auto bag = AddWonBag(*player, *services, "Tour1").value();
  bag.UnlockAt = services->clock.Now() + 3 * 3600;
  BagPlaces places(*player, services->clock);
  places.SetTimes(bag);
  places.Save();
  services->clock.Move(2 * 3600);
  EXPECT_THROW(OpenMatchBag(*player, *services, 0, false), Refusal);
  const int64_t gems = Wallet(*player).Balance("hardCurrency");
  OpenMatchBag(*player, *services, 0, true);
  EXPECT_EQ(Wallet(*player).Balance("hardCurrency"), gems - 10);
}

TEST_F(RewardsTest, PlayersHearWhenTheirChampionsMoveCanBecomeBetter) {
  const auto& moves = services->documents.Configs().SignatureMovesConfig->SignatureMoveCollection();
  const auto owns = [&](const auto& move) { return Has().items.contains(move.second.CharacterItemId); };
  const auto own = std::ranges::find_if(moves, owns), foreign = std::ranges::find_if_not(moves, owns);
  std::vector<json::Value> told;
  services->push = [&](const auto&, const auto&, const json::Value& payload) { told.push_back(payload); };
  const int32_t price = own->second.RequiredShards[0];
  Grant(foreign->second.ShardId, price);
  Grant(own->second.ShardId, price - 1);
  EXPECT_TRUE(told.empty());
  Grant(own->second.ShardId, 1);
  EXPECT_EQ(told, std::vector{json::Object({{"signatureMoveIDs", json::Array({own->first})}})});
}

TEST_F(RewardsTest, MovesGetNoBetterThanTheirHighestLevel) {
  const auto& [id, move] =
      *services->documents.Configs().SignatureMovesConfig->SignatureMoveCollection().begin();
  for (const int32_t levels : {1, 100}) Grant(id, levels);
  EXPECT_EQ(player->data["signatureMoves"]["signatureMoves"][id]["level"].Int(), move.GetMaxLevel());
  player->data.Set("signatureMoves",
                   json::Object({{"signatureMoves", json::Object({{id, json::Object({{"level", 101}})}})}}));
  EXPECT_EQ(Has().SignatureMoveLevel(id), move.GetMaxLevel()) << "of a file that had more";
}

TEST_F(RewardsTest, ADealBoughtAtMidnightBringsTheCardThatWasOnShow) {
  Grant("hardCurrency", 1000);
  for (const int64_t late : {4, 6}) {
    StoreFor(*services, *player);
    const json::Value deals = player->data["deals"];
    const int64_t midnight = deals["until"].Int();
    MoveTo(midnight + late);
    Purchase(*services, *player).BuyPack("common");
    EXPECT_EQ(player->data["deals"] == deals, late < 5);
    StoreFor(*services, *player);
    EXPECT_EQ(player->data["deals"]["until"].Int(), midnight + 86'400);
  }
}

TEST_F(RewardsTest, OperatorsCanGiveMoreLineupsToChampionsThatPlayersHave) {
  Grant("769722e0-5795-4a8e-8ae3-0ef6a259a185", 1);
  Inventory inventory = Has();
  std::map<std::string, int32_t> counts;
  std::erase_if(inventory.decks, [&](const auto& deck) { return ++counts[deck.character] > 3; });
  for (int32_t position = 0; metagame::DeckRecord & deck : inventory.decks) deck.position = position++;
  const std::vector<metagame::DeckRecord> before = inventory.decks;
  inventory.Save();
  Has().Save();
  const std::vector<metagame::DeckRecord> decks = Has().decks;
  counts.clear();
  for (size_t i = 0; i < decks.size(); ++i) {
    const bool isNew = i >= before.size();
    EXPECT_EQ(decks[i].position, i);
    EXPECT_EQ(decks[i].selected, !isNew && before[i].selected);
    EXPECT_TRUE(isNew || decks[i].character == before[i].character);
    ++counts[decks[i].character];
  }
  EXPECT_GE(counts.size(), 2u);
  for (const auto& [champion, count] : counts) EXPECT_EQ(count, 5) << champion;
}

TEST_F(RewardsTest, ChampionsAreDrawnOnlyOnceTheyAreReleased) {
  const std::string champion = CardsInBags(*services, ItemRarity::UNIQUE, "Tour4").at(0)->Id;
  const auto content = _folder / "content";
  std::filesystem::copy(core::Folders::Content() / "metagame", content);
  json::Value document = json::ParseFile(content / "characters.json"), card = document[champion],
              metagame = card["metagame"];
  const auto isDrawn = [&](int64_t secondsFromNow) {
    metagame.Set("earlyAccessUntil", services->clock.TimestampIn(secondsFromNow));
    card.Set("metagame", metagame);
    document.Set(champion, card);
    core::ReplaceFile(content / "characters.json", json::Write(document));
    const Services changed(_folder / "changed", content, "test");
    return std::ranges::count(CardsInBags(changed, ItemRarity::UNIQUE, "Tour4"), champion,
                              [](const ItemConfig* drawn) { return drawn->Id; }) > 0;
  };
  EXPECT_FALSE(isDrawn(3600));
  EXPECT_TRUE(isDrawn(-3600));
}

TEST_F(RewardsTest, AChainOfOffersComesWithItsStart) {
  json::Value store = services->documents.Content("store"), chain = store["rollingOffers"][0];
  const int64_t day = 86'400, start = services->clock.Now() + 30 * day;
  chain.Set("start", Clock::ToText(start));
  chain.Set("end", "<+3d>");
  store.Set("rollingOffers", json::Array({chain}));
  const Documents::Reading changed(services->documents, json::Object({{"store", store}}));
  EXPECT_EQ(RollingOffersFor(*services, *player).Size(), 0u);
  MoveTo(start);
  EXPECT_EQ(RollingOffersFor(*services, *player)[0]["end"], json::Value(Clock::ToText(start + 3 * day)));
}

TEST_F(RewardsTest, CoinsInOffersDontDependOnTheOrderOfTheRates) {
  json::Value store = services->documents.Content("store"), rates = store["goldPerGem"];
  const json::Value first = rates["Tour1"];
  rates.Remove("Tour1");
  rates.Set("Tour1", first);
  store.Set("goldPerGem", rates);
  const Documents::Reading changed(services->documents, json::Object({{"store", store}}));
  const json::Value pack = json::Object({{"reward", json::Object({{"softCurrency", 100}})}});
  EXPECT_EQ(WithCoinsOfTour(*services, "Tour1", pack)["reward"]["softCurrency"], 100);
  EXPECT_EQ(WithCoinsOfTour(*services, "Tour3", pack)["reward"]["softCurrency"], 400);
}

TEST_F(RewardsTest, DealsSellCardsOfTheHighestLevelOnlyWhereThereAreNoOthers) {
  const auto cards = CardsInBags(*services, ItemRarity::COMMON, ShopTour(*services, *player));
  Inventory inventory = Has();
  for (const ItemConfig* card : cards) {
    inventory.Earn(card->Id, 1);
    inventory.items.at(card->Id).Level = card == cards.back() ? 0 : card->GetMaxLevel();
  }
  inventory.Save();
  StoreFor(*services, *player);
  const json::Value sold = player->data["deals"]["cards"];
  EXPECT_EQ(sold["common"], json::Value(cards.back()->Id));
  EXPECT_TRUE(sold.Contains("common2"));
}

}  // namespace backend
